import type { MakeFile } from "../materials/stock/stock.ts";
import { longFilms } from "./long-films.ts";
import { writeSpokenFilm } from "./spoken-film.ts";

export const nameOfLongFilm = (id: string) => `samples/${id}.mp4`;

/** What users may try the workflows with: files of the stock, by their names there. */
export const sampleFiles: ReadonlyMap<string, MakeFile> = new Map(
  longFilms.map(({ id, scenes }): [string, MakeFile] => [
    nameOfLongFilm(id),
    (path, signal) => writeSpokenFilm(path, scenes, signal),
  ]),
);
