export interface TranscriptPanelProps {
  /** Pauses the preview and moves the playhead, in seconds. */
  onSeek: (time: number) => void;
}

/** The side panel in which the film is cut by its words. */
export function TranscriptPanel(_props: TranscriptPanelProps) {
  return <div className="size-full" />;
}
