import { useAtom, useAtomValue } from "jotai";
import type { RefObject } from "react";
import { SimpleTimeline } from "#app";
import type { PreviewPlayerHandle } from "../preview/preview-player-handle.ts";
import { layoutStateAtom } from "../state/layout.ts";
import { currentTimeAtom, durationAtom } from "../state/playback.ts";
import { TimelineBody } from "./timeline-body.tsx";
import { TimelineToolbar } from "./timeline-toolbar.tsx";

interface TimelinePanelProps {
  playerRef: RefObject<PreviewPlayerHandle | null>;
  /** Pauses the preview and moves the playhead, in seconds. */
  onSeek: (time: number) => void;
}

/** Toolbar and tracks, below the preview. */
export function TimelinePanel({ playerRef, onSeek }: TimelinePanelProps) {
  const [{ isTimelineCollapse }, setLayout] = useAtom(layoutStateAtom);
  const collapse = (isCollapse: boolean) =>
    setLayout((layout) => {
      layout.isTimelineCollapse = isCollapse;
    });
  return (
    <div className="flex size-full flex-col">
      <TimelineToolbar
        playerRef={playerRef}
        isCollapse={isTimelineCollapse}
        onCollapse={collapse}
      />
      {isTimelineCollapse && <SeekBar onSeek={onSeek} />}
      <TimelineBody visible={!isTimelineCollapse} onSeek={onSeek} />
    </div>
  );
}

/** In place of the folded timeline. */
function SeekBar({ onSeek }: Pick<TimelinePanelProps, "onSeek">) {
  const currentTime = useAtomValue(currentTimeAtom);
  const duration = useAtomValue(durationAtom);
  return (
    <SimpleTimeline
      currentTime={currentTime}
      duration={duration}
      onSeek={onSeek}
      className="px-6"
    />
  );
}
