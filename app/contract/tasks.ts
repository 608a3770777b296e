export const TaskStatus = {
  SUBMITTED: "SUBMITTED",
  PROGRESSING: "PROGRESSING",
  COMPLETE: "COMPLETE",
  ERROR: "ERROR",
  /** The service does not know the task. */
  NOT_EXIST: "NOT_EXIST",
} as const;
export type TaskStatus = (typeof TaskStatus)[keyof typeof TaskStatus];

/** How far a task is. */
export interface TaskProgress<Status extends string = string> {
  status: Status;
  /** The first estimate of the remaining time, in milliseconds. */
  eta_init: number;
  /** The current estimate, in milliseconds. */
  eta: number;
  /** On failure; see `TaskErrorCode`. */
  error_code?: number;
}

/** States of a job that makes videos: captions, scripts to video, long to short. */
export type JobStatus =
  "PENDING" | "ANALYZING" | "PROCESSING" | "VIDEO_TRANSCODING" | "COMPLETED" | "FAILED";

export interface TaskAnswer {
  task_id: string;
}
