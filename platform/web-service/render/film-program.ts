import { once } from "node:events";
import { fileURLToPath } from "node:url";
import { JobFailure } from "../jobs/job.ts";
import { workApart } from "../jobs/work-apart.ts";
import type { SourceFile } from "./draft-files.ts";
import { drawStretch, type Stretch } from "./draw-stretch.ts";
import { type Film, type FilmNews, makeFilm } from "./make-film.ts";

/** Makes a film, or draws one stretch of it for the process that does. */
workApart<Film | Stretch, FilmNews | number>(async (told, signal, tell) => {
  if ("first" in told) return drawStretch(told, signal, (frames) => void tell(frames));
  // The service has looked into most of its files already.
  const sourceOf = async (address: string): Promise<SourceFile | undefined> => {
    const answer = once(process, "message", { signal });
    await tell({ wanted: address });
    const [{ source }] = await answer;
    return source;
  };
  const program = fileURLToPath(import.meta.url);
  try {
    await makeFilm(told, { sourceOf, signal, program, report: (share) => void tell({ share }) });
  } catch (error) {
    if (error instanceof JobFailure) await tell({ failure: error.code, reason: error.message });
    throw error;
  }
});
