import { getErrorInfoWithCode } from "#app";
import { useTranslation } from "#i18n";
import { cn } from "#ui";

interface ProcessErrorProps {
  /** 0 when the service gives none. */
  errorCode: number;
  className?: string;
}

/** Says why a job failed. */
export function ProcessError({ errorCode, className }: ProcessErrorProps) {
  const { t } = useTranslation();
  const { text, image } = getErrorInfoWithCode(errorCode);
  return (
    <div className={cn("flex flex-col items-center gap-4 text-center", className)}>
      {image && <img src={image} alt="" className="size-35" />}
      <p role="alert">{t(text ?? "Processing error, please try again later")}</p>
    </div>
  );
}
