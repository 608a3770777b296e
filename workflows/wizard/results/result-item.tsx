import { type MouseEvent, type ReactNode, useState } from "react";
import type { PlayStatus } from "#app";
import { useTranslation } from "#i18n";
import { Checkbox, cn, ScrollArea } from "#ui";
import { InlineVideoPreview } from "../../preview/inline-video-preview.tsx";

/** What clips and films of scripts have in common. */
interface PlayableResult {
  url: string;
  title: string;
  /** In seconds. */
  duration: number;
  cover_url?: string;
  description?: string;
}

interface ResultItemProps {
  result: PlayableResult;
  selected: boolean;
  onSelectedChanged: () => void;
  /** Called for each click that starts the film. */
  onPlay: () => void;
  /** Below the texts. */
  actions?: ReactNode;
  className?: string;
}

export function ResultCard({ actions, className, ...item }: ResultItemProps) {
  const [isHovered, setHovered] = useState(false);
  const { title, description } = item.result;
  return (
    <article
      className={cn("flex flex-col overflow-hidden rounded-xl border bg-neutral-1", className)}
      onPointerEnter={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
    >
      <SelectablePreview {...item} isHovered={isHovered} className="w-full" />
      <div className="flex min-h-0 flex-1 flex-col gap-1 p-3">
        <h3 className="truncate font-medium" title={title}>
          {title}
        </h3>
        <p className="line-clamp-3 text-foreground-secondary text-sm">{description}</p>
        {actions && <div className="mt-auto">{actions}</div>}
      </div>
    </article>
  );
}

interface ResultRowProps extends ResultItemProps {
  /** Whether a click beside the texts selects the result, as its checkbox does. */
  isSelectedByText?: boolean;
}

export function ResultRow({
  actions,
  className,
  isSelectedByText = false,
  ...item
}: ResultRowProps) {
  const [isHovered, setHovered] = useState(false);
  const { title, description } = item.result;
  /** Texts can be marked, and buttons pressed, without selecting. */
  const selectByText = ({ target }: MouseEvent) => {
    const isBeside = target instanceof Element && !target.closest("h3, p, button");
    if (isSelectedByText && isBeside) item.onSelectedChanged();
  };
  return (
    <article
      className={cn(
        "flex h-70 w-200 overflow-hidden rounded-xl border",
        isHovered && "bg-neutral-1",
        className,
      )}
      onPointerEnter={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
    >
      <SelectablePreview {...item} isHovered={isHovered} className="h-full" />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the checkbox does the same. */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: see above. */}
      <div className="flex min-w-0 flex-1 flex-col gap-3 p-5" onClick={selectByText}>
        <ScrollArea
          showGradientMask
          gradient={isHovered ? "preview" : "default"}
          className="min-h-0 flex-1"
        >
          <h3 className="w-fit font-medium text-lg wrap-anywhere">{title}</h3>
          <p className="mt-2 w-fit whitespace-pre-line text-foreground-secondary text-sm wrap-anywhere">
            {description}
          </p>
        </ScrollArea>
        {actions}
      </div>
    </article>
  );
}

interface SelectablePreviewProps extends Omit<ResultItemProps, "actions"> {
  isHovered: boolean;
}

function SelectablePreview({
  result,
  selected,
  onSelectedChanged,
  onPlay,
  isHovered,
  className,
}: SelectablePreviewProps) {
  const { t } = useTranslation();
  const { url, title, duration, cover_url: coverUrl } = result;
  const report = (before: PlayStatus) => before === "paused" && onPlay();
  return (
    <div className={cn("relative aspect-square shrink-0", className)}>
      <InlineVideoPreview
        src={url}
        title={title}
        duration={duration}
        coverUrl={coverUrl}
        isHovered={isHovered}
        onPlayStatus={report}
      />
      <Checkbox
        checked={selected}
        onCheckedChange={onSelectedChanged}
        aria-label={`${t("Select")} ${title}`}
        className="absolute top-3 left-3 size-5"
      />
    </div>
  );
}
