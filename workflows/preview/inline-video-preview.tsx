import { useRef, useState } from "react";
import { type PlayStatus, SimpleControl, SimpleTimeline, secondToTime } from "#app";
import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent } from "#ui";
import { FilmPicture } from "./film-picture.tsx";
import { keepKey } from "./keep-keys.ts";
import { MiniControlBar } from "./mini-control-bar.tsx";
import { useManagedPlayer } from "./player-manager.tsx";
import { PreviewSeekBar } from "./preview-seek-bar.tsx";
import { useEnlarged } from "./use-enlarged.ts";
import { useFilmCover } from "./use-film-cover.ts";
import { usePlayer } from "./use-player.ts";
import { viewerPanel, viewerStage } from "./viewer-look.ts";

interface InlineVideoPreviewProps {
  src: string;
  /** Heads the enlarged view. */
  title?: string;
  /** In seconds. */
  duration?: number;
  /** Without it a picture of the film is taken. */
  coverUrl?: string;
  /** Whether the card around it is pointed at. */
  isHovered?: boolean;
  /** A small one has its controls over the picture, a big one below it. */
  style?: "small" | "big";
  className?: string;
  /** Gets the status before each click: "paused" for the one that starts the film. */
  onPlayStatus?: (status: PlayStatus) => void;
}

/**
 * A film that plays in its card and can be enlarged. It stands within a `PlayerManagerProvider`, in
 * which one film plays at a time.
 */
export function InlineVideoPreview({
  src,
  title = "",
  duration = 0,
  coverUrl,
  isHovered = false,
  style = "small",
  className,
  onPlayStatus,
}: InlineVideoPreviewProps) {
  const { t } = useTranslation();
  const { currentTime, status, play, pause, seek, setVolume, viewProps } = usePlayer(src);
  const [volume, storeVolume] = useState(1);
  const poster = useFilmCover(src, coverUrl);
  const pauseAllOthers = useManagedPlayer({ status, play, pause });
  const [isEnlarged, setEnlarged] = useState(false);
  const overlay = useRef<HTMLDivElement>(null);
  const enlargeButton = useRef<HTMLButtonElement>(null);
  const reduce = () => setEnlarged(false);
  useEnlarged({ overlay, isEnlarged, opener: enlargeButton, onClose: reduce });

  const toggle = () => {
    if (status === "playing") {
      pause();
    } else {
      pauseAllOthers();
      play();
    }
    onPlayStatus?.(status);
  };
  const controls = {
    status,
    currentTime,
    duration,
    onPlayPause: toggle,
    onVolumeChange(next: number) {
      storeVolume(next);
      setVolume(next);
    },
  };
  const hasControlsBelow = isEnlarged || style === "big";
  const isBadgeShown = duration > 0 && !hasControlsBelow && !isHovered && status === "paused";

  // The same elements in both sizes, so that the film plays on.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape and the close button do the same.
    <div
      ref={overlay}
      className={
        isEnlarged
          ? "fixed inset-0 z-50 flex cursor-default items-center justify-center bg-black/60"
          : "contents"
      }
      onKeyDown={isEnlarged ? keepKey : undefined}
      onClick={(event) => {
        event.stopPropagation();
        if (event.target === event.currentTarget) reduce();
      }}
    >
      <div
        {...(isEnlarged && { role: "dialog", "aria-modal": true, "aria-label": title })}
        className={cn(
          "relative flex size-full flex-col",
          hasControlsBelow && "gap-2 p-4",
          isEnlarged && `${viewerPanel} rounded-xl border bg-neutral-1 p-6 shadow-lg`,
          !isEnlarged && className,
        )}
      >
        {isEnlarged && (
          <div className="flex items-center gap-4 pb-2">
            <h2 className="min-w-0 flex-1 truncate font-semibold text-lg/6">{title}</h2>
            <Button
              type="button"
              variant="close"
              size="close"
              aria-label={t("Close")}
              autoFocus
              onClick={reduce}
            >
              <QIconComponent name="lumora_common_system_close" size={24} />
            </Button>
          </div>
        )}
        <div className={cn(hasControlsBelow ? viewerStage : "relative min-h-0 flex-1 bg-black")}>
          {/* biome-ignore lint/a11y/noStaticElementInteractions: the play button does the same. */}
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: see above. */}
          <div className="size-full cursor-pointer" onClick={toggle}>
            <FilmPicture
              {...viewProps}
              poster={poster}
              preload="none"
              disableHotkey={style !== "big"}
            />
          </div>
          {isBadgeShown && (
            <span className="pointer-events-none absolute right-2 bottom-2 rounded-sm bg-black/60 px-1.5 text-white text-xs/5 tabular-nums">
              {secondToTime(duration, false)}
            </span>
          )}
          {!hasControlsBelow && (
            <div
              className={cn(
                "dark absolute inset-x-0 bottom-0 bg-linear-to-t from-black/80 to-transparent px-2 pt-8 pb-1 text-white opacity-0 transition-opacity has-focus-visible:opacity-100",
                isHovered ? "opacity-100" : "pointer-events-none",
              )}
            >
              <MiniControlBar
                {...controls}
                volume={volume}
                enlargeButton={enlargeButton}
                onEnlarge={() => setEnlarged(true)}
              />
              <PreviewSeekBar currentTime={currentTime} duration={duration} onSeek={seek} />
            </div>
          )}
        </div>
        {hasControlsBelow && (
          <div>
            <SimpleControl {...controls} defaultVolume={volume} />
            <SimpleTimeline currentTime={currentTime} duration={duration} onSeek={seek} />
          </div>
        )}
      </div>
    </div>
  );
}
