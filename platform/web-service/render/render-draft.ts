import { mkdtemp, rename, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { bundleProgram } from "../jobs/bundle-program.ts";
import { JobFailure } from "../jobs/job.ts";
import type { JobTools } from "../jobs/jobs.ts";
import { runApart } from "../jobs/run-apart.ts";
import { type FileOf, findSource } from "./draft-files.ts";
import type { FilmFormat } from "./film-format.ts";
import type { Film, FilmNews } from "./make-film.ts";

interface RenderTools extends Pick<JobTools, "signal" | "report" | "folder"> {
  fileOf: FileOf;
}

const program = new URL("film-program.ts", import.meta.url);

/**
 * Renders an encoded draft to a film that looks and sounds like its preview. Answers the film's path, which
 * lies in the given folder. When it fails or is stopped, nothing of it runs or is left any more.
 */
export async function renderDraft(
  draft: Uint8Array,
  format: FilmFormat,
  { fileOf, signal, report, folder }: RenderTools,
): Promise<string> {
  const parts = await mkdtemp(join(folder, "film-"));
  const film: Film = { draft: join(parts, "draft"), format, folder: parts };
  try {
    await writeFile(film.draft, draft);
    const script = await bundleProgram(program);
    await runApart<FilmNews>(script, { ...film }, signal, async (news, reply) => {
      if ("share" in news) report(news.share);
      else if ("failure" in news) throw new JobFailure(news.failure, news.reason);
      else reply({ source: await findSource(news.wanted, fileOf, signal) });
    });
    const path = `${parts}.${format.format}`;
    await rename(join(parts, `film.${format.format}`), path);
    return path;
  } finally {
    await rm(parts, { recursive: true });
  }
}
