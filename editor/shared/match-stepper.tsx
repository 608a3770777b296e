import { useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";

interface MatchStepperProps {
  /** From 0. */
  current: number;
  total: number;
  onChange: (current: number) => void;
}

/** Leads from match to match, and from the last one to the first. */
export function MatchStepper({ current, total, onChange }: MatchStepperProps) {
  const { t } = useTranslation();
  const step = (by: 1 | -1) => {
    if (total > 0) onChange((current + by + total) % total);
  };
  return (
    <div className="flex items-center gap-1 text-foreground-secondary text-sm tabular-nums">
      <Button
        variant="icon"
        size="chevron"
        aria-label={t("Previous match")}
        onClick={() => step(-1)}
      >
        <QIconComponent name="lumora_common_system_arrowup_caretup" size={14} />
      </Button>
      {total === 0 ? 0 : current + 1} / {total}
      <Button variant="icon" size="chevron" aria-label={t("Next match")} onClick={() => step(1)}>
        <QIconComponent name="lumora_common_system_arrowdown_caretdown" size={14} />
      </Button>
    </div>
  );
}
