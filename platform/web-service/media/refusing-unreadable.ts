import { TaskErrorCode } from "#app/contract";
import { JobFailure } from "../jobs/job.ts";
import { ProgramFailure } from "../jobs/start-program.ts";
import { isDiskFull } from "../records/disk-full.ts";

/** With this code ffmpeg ends when somebody has ended it. */
const ENDED_BY_SIGNAL = 255;

/** Gives the work of programs that read a film. Where that itself is at fault, the job fails and says so. */
export async function refusingUnreadable<Result>(work: Promise<Result>): Promise<Result> {
  try {
    return await work;
  } catch (error) {
    if (!isAboutTheFilm(error)) throw error;
    throw new JobFailure(TaskErrorCode.MEDIA_UNREADABLE, error.message);
  }
}

/** A program that was ended, or had no room, may manage it next time. */
function isAboutTheFilm(error: unknown): error is ProgramFailure {
  if (!(error instanceof ProgramFailure) || isDiskFull(error)) return false;
  return error.exitCode !== null && error.exitCode !== ENDED_BY_SIGNAL;
}
