import { stat } from "node:fs/promises";
import type { ResultFilm } from "../jobs/job.ts";
import { readMediaFacts, takeCover } from "../media/media-facts.ts";
import type { Objects } from "../object-storage/objects.ts";
import type { FilmFormat } from "./film-format.ts";

interface RenderedFilm extends Pick<FilmFormat, "format"> {
  path: string;
  title: string;
  /** Tells its files from those of the job's other films. */
  name?: string;
}

/** Keeps a film that a job has made, with a picture of it. */
export async function storeFilm(
  objects: Objects,
  job: { id: string; account: string },
  { path, title, format, name = "film" }: RenderedFilm,
): Promise<ResultFilm> {
  const facts = await readMediaFacts(path);
  const { width, height, duration } = facts;
  const cover = await takeCover(path, facts);
  const { size } = await stat(path);
  const add = async (fileName: string, content: Buffer | string) =>
    (await objects.add(job.account, job.id, fileName, content)).key;
  return {
    key: await add(`${name}.${format}`, path),
    cover: await add(`${name}-cover.jpg`, cover),
    title,
    format,
    duration,
    width,
    height,
    size,
  };
}
