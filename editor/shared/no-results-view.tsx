import { useTranslation } from "#i18n";
import { cn } from "#ui";

/** Stands in a list that found nothing. */
export function NoResultsView({ className }: { className?: string }) {
  const { t } = useTranslation();
  return (
    <div
      className={cn(
        "flex flex-col items-center gap-3 pt-14 text-center text-foreground-tertiary text-sm",
        className,
      )}
    >
      <NoResultsIllustration />
      {t("Search no results")}
    </div>
  );
}

function NoResultsIllustration() {
  return (
    <svg
      aria-hidden="true"
      width="68"
      height="68"
      viewBox="0 0 68 68"
      fill="none"
      strokeWidth="2.5"
      strokeLinecap="round"
      className="stroke-neutral-7"
    >
      <rect x="9" y="15" width="42" height="38" rx="6" className="fill-neutral-3" />
      <path d="M17 26h18M17 34h11" />
      <circle cx="43" cy="41" r="11" className="fill-neutral-2" />
      <path d="m51 49 8 8M39 37l8 8M47 37l-8 8" />
    </svg>
  );
}
