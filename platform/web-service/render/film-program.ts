import { once } from "node:events";
import { JobFailure } from "../jobs/job.ts";
import { workApart } from "../jobs/work-apart.ts";
import { type Film, type FilmNews, makeFilm } from "./make-film.ts";

workApart<Film, FilmNews>(async (film, signal, tell) => {
  const fileOf = async (address: string): Promise<string | undefined> => {
    const answer = once(process, "message", { signal });
    await tell({ wanted: address });
    const [{ path }] = await answer;
    return path;
  };
  try {
    await makeFilm(film, { fileOf, signal, report: (share) => void tell({ share }) });
  } catch (error) {
    if (error instanceof JobFailure) await tell({ failure: error.code, reason: error.message });
    throw error;
  }
});
