import { type SourceText, useTranslation } from "#i18n";
import { cn, type IconName, QIconComponent } from "#ui";

interface ProcessStepProps {
  title: SourceText;
  /** 0 to 100. */
  progress: number;
  isActive: boolean;
  isCompleted: boolean;
  icon: IconName;
}

/** One step of a job. */
export function ProcessStep({ title, progress, isActive, isCompleted, icon }: ProcessStepProps) {
  const { t } = useTranslation();
  return (
    <div className="flex h-12 items-center gap-4">
      <span
        className={cn(
          "flex size-7 shrink-0 items-center justify-center rounded-full bg-neutral-4 transition-transform",
          isActive && "scale-150 bg-brand-gradient text-brand-foreground",
        )}
      >
        <QIconComponent name={icon} size={14} />
      </span>
      <span
        className={cn(
          "min-w-0 flex-1 transition-all",
          isCompleted && "text-foreground-tertiary text-sm",
        )}
      >
        {t(title)}
      </span>
      {isActive && (
        <span className="flex items-center gap-1.5 text-sm tabular-nums">
          <QIconComponent name="lumora_common_system_loading" size={14} className="animate-spin" />
          {progress.toFixed(0)}%
        </span>
      )}
      {isCompleted && (
        <QIconComponent
          name="lumora_common_system_tick_surface"
          size={16}
          className="text-positive"
        />
      )}
    </div>
  );
}
