import type { RefObject } from "react";
import type { PreviewPlayerHandle } from "../preview/preview-player-handle.ts";

export interface TimelinePanelProps {
  playerRef: RefObject<PreviewPlayerHandle | null>;
  /** Pauses the preview and moves the playhead, in seconds. */
  onSeek: (time: number) => void;
}

/** Toolbar and tracks, below the preview. */
export function TimelinePanel(_props: TimelinePanelProps) {
  return <div className="size-full" />;
}
