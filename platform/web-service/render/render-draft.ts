import type { BMVideoProjectModel } from "#draft";
import type { JobTools } from "../jobs/jobs.ts";

export interface FilmFormat {
  /** In pixels; made even, as codecs need it. */
  width: number;
  height: number;
  /** Frames for each second. */
  frameRate: number;
  vcodec: "h264" | "h265";
  /** Also the file's extension. */
  format: "mp4" | "mov";
}

export interface RenderTools extends Pick<JobTools, "signal" | "report" | "folder"> {
  /**
   * The path of the file that an address of the draft means (of a light copy, the original), or
   * nothing when this job may not have it.
   */
  fileOf: (address: string) => string | undefined;
}

/** Renders a draft to a film. Answers its path, which lies in the given folder. */
export async function renderDraft(
  _draft: BMVideoProjectModel,
  _film: FilmFormat,
  _tools: RenderTools,
): Promise<string> {
  throw new Error("Films can't be rendered yet");
}
