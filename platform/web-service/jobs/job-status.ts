import type { JobStatus, TaskProgress } from "#app/contract";
import type { JobProgress } from "./jobs.ts";

/** The progress in the words of those jobs that make videos. */
export function inJobStatus(progress: JobProgress): TaskProgress<JobStatus> {
  const { eta_init, eta, error_code } = progress;
  return { status: jobStatusOf(progress), eta_init, eta, error_code };
}

function jobStatusOf({ status, step = "PROCESSING" }: JobProgress): JobStatus {
  switch (status) {
    case "SUBMITTED":
      return "PENDING";
    case "PROGRESSING":
      return step;
    case "COMPLETE":
      return "COMPLETED";
    default:
      return "FAILED";
  }
}
