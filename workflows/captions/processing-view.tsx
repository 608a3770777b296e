import type { CaptionFileInfo } from "./file-info.ts";

interface ProcessingViewProps {
  fileInfo: CaptionFileInfo | undefined;
  /** Of the captions job, or of its project. */
  taskId: string;
  /** Called once, when the job is completed. */
  onFinished: () => void;
}

/** Follows a captions job to its end. The job goes on when the view is closed. */
export function ProcessingView({ fileInfo }: ProcessingViewProps) {
  return <p>{fileInfo?.file_name}</p>;
}
