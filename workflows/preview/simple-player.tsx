import { type PlayStatus, SimpleControl, SimpleTimeline } from "#app";
import { cn } from "#ui";
import { FilmPicture } from "./film-picture.tsx";
import { usePlayer } from "./use-player.ts";

interface SimplePlayerProps {
  src: string;
  className?: string;
  /** Lays the controls over the bottom of the picture. */
  concise?: boolean;
  /** Gets the status before each click: "paused" for the one that starts the film. */
  onPlayStatus?: (status: PlayStatus) => void;
}

/** A film with the few controls that it needs. Dark in every theme, as the film is. */
export function SimplePlayer({ src, className, concise = false, onPlayStatus }: SimplePlayerProps) {
  const { status, currentTime, duration, play, pause, seek, setVolume, viewProps } = usePlayer(src);
  const toggle = () => {
    if (status === "paused") play();
    else pause();
    onPlayStatus?.(status);
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps clicks from what lies behind.
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above.
    <div
      className={cn("dark relative flex flex-col bg-black text-foreground", className)}
      onClick={(event) => event.stopPropagation()}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the play button does the same. */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: see above. */}
      <div className="min-h-0 flex-1 cursor-pointer" onClick={toggle}>
        <FilmPicture {...viewProps} preload="auto" />
      </div>
      {concise && (
        <div className="pointer-events-none absolute inset-x-0 bottom-0 h-20 bg-linear-to-t from-black/70 to-transparent" />
      )}
      <div
        id="controller-container"
        className={cn(
          "px-4 pb-2",
          concise && "absolute inset-x-0 bottom-0 flex items-center gap-3 pb-1",
        )}
      >
        <SimpleControl
          status={status}
          currentTime={currentTime}
          duration={duration}
          defaultVolume={1}
          showVolumeSlider={concise}
          onVolumeChange={setVolume}
          onPlayPause={toggle}
        />
        <SimpleTimeline
          theme="light"
          currentTime={currentTime}
          duration={duration}
          onSeek={seek}
          className={cn(concise && "min-w-0 flex-1")}
        />
      </div>
    </div>
  );
}
