import { useNavigate } from "react-router";
import { assetsPath } from "#app";
import { type SourceText, useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";

interface WaitNoticeProps {
  /** Until the job is expected to end. */
  minutes: number;
  /** What becomes of the job when the page is left. */
  text: SourceText;
}

/** Tells how long a job will take, and where its results will be found. */
export function WaitNotice({ minutes, text }: WaitNoticeProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const waiting =
    minutes === 1
      ? t("Expected wait time is 1 minute.")
      : t({ text: "Expected wait time is {minutes} minutes.", params: { minutes } });
  return (
    <div className="flex gap-2 rounded-lg border p-4 text-foreground-secondary text-sm">
      <QIconComponent name="lumora_common_system_warning" size={16} className="mt-0.5 shrink-0" />
      <div>
        <p>{waiting}</p>
        <p>
          {t(text)}{" "}
          <Button
            variant="link"
            size="none"
            className="inline"
            onClick={() => void navigate(assetsPath)}
          >
            {`${t("Home")} > ${t("Assets")}`}
          </Button>
        </p>
      </div>
    </div>
  );
}
