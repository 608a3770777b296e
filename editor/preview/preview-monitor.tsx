import type { Ref } from "react";
import type { PreviewPlayerHandle } from "./preview-player-handle.ts";

export interface PreviewMonitorProps {
  playerRef: Ref<PreviewPlayerHandle>;
  /** Called once, when the first frame is drawn. */
  onMonitorReady?: () => void;
}

/** The edited film, above the timeline. */
export function PreviewMonitor(_props: PreviewMonitorProps) {
  return <div className="size-full" />;
}
