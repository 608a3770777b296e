import { SimpleControl, SimpleTimeline } from "#app";
import { FilmPicture } from "./film-picture.tsx";
import { usePlayer } from "./use-player.ts";
import { ViewerDialog } from "./viewer-dialog.tsx";
import { viewerStage } from "./viewer-look.ts";

interface VideoPreviewModalProps {
  src: string;
  title: string;
  onClose: () => void;
  className?: string;
}

/** Plays a film over the whole window. */
export function VideoPreviewModal({ src, ...frame }: VideoPreviewModalProps) {
  const { status, currentTime, duration, play, pause, seek, setVolume, viewProps } = usePlayer(src);
  const toggle = status === "paused" ? play : pause;
  return (
    <ViewerDialog {...frame}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the play button does the same. */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: see above. */}
      <div className={viewerStage} onClick={toggle}>
        <FilmPicture {...viewProps} preload="auto" className="bg-hover" />
      </div>
      <div>
        <SimpleControl
          status={status}
          currentTime={currentTime}
          duration={duration}
          defaultVolume={1}
          onVolumeChange={setVolume}
          onPlayPause={toggle}
        />
        <SimpleTimeline currentTime={currentTime} duration={duration} onSeek={seek} />
      </div>
    </ViewerDialog>
  );
}
