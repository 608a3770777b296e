import { useTranslation } from "#i18n";
import { cn, Skeleton } from "#ui";
import type { Campaign, ShownExample } from "./campaigns.ts";

interface ExampleButtonsProps {
  campaign: Campaign;
  examples: readonly ShownExample[];
  selected: number;
  isDisabled: boolean;
  onChoose: (index: number, prompt: string) => void;
}

/** The examples whose text the user can start from. */
export function ExampleButtons({
  campaign,
  examples,
  selected,
  isDisabled,
  onChoose,
}: ExampleButtonsProps) {
  const { t } = useTranslation();
  return (
    <div className={cn("grid gap-2", campaign.columns)}>
      {examples.map(({ prompt, thumbnail }, index) => (
        <button
          key={thumbnail}
          type="button"
          aria-label={t.global.getText(`event.${campaign.name}.example${index + 1}`)}
          aria-pressed={index === selected}
          disabled={isDisabled}
          className="cursor-pointer overflow-hidden rounded-md outline-2 outline-transparent outline-offset-1 disabled:cursor-not-allowed aria-pressed:outline-brand"
          onClick={() => onChoose(index, prompt)}
        >
          <Skeleton variant="image" width="100%" height="auto" className="aspect-video">
            <img src={thumbnail} alt="" />
          </Skeleton>
        </button>
      ))}
    </div>
  );
}
