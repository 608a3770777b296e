import { useTranslation } from "#i18n";
import { type IconName, QIconComponent } from "#ui";

interface ProcessStepProps {
  /** A source text of the catalogue. */
  title: string;
  /** 0 to 100. */
  progress: number;
  isActive: boolean;
  isCompleted: boolean;
  icon: IconName;
}

/** One step of a job. */
export function ProcessStep({ title, progress, icon }: ProcessStepProps) {
  const { t } = useTranslation();
  return (
    <div className="flex items-center gap-2">
      <QIconComponent name={icon} size={14} />
      {t(title)} {progress.toFixed(0)}%
    </div>
  );
}
