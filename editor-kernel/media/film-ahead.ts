import type { VeskPlayerKernel } from "#player/kernel";
import { isHttpUrl } from "../util/addresses.ts";
import { newLoader, newVideo } from "./load-video.ts";

/** A film that is being read before a player asks for it. */
interface FilmAhead {
  address: string;
  video: HTMLVideoElement;
  loader: VeskPlayerKernel;
}

let ahead: FilmAhead | undefined;

/**
 * Begins to read the film that the next player shows first. To read the header of a long one takes as long as
 * to lay out its whole project.
 */
export function readFilmAhead(address: string): void {
  dropFilmAhead();
  if (!isHttpUrl(address)) return;
  const video = newVideo(true);
  const film = { address, video, loader: newLoader(video, address) };
  ahead = film;
  film.loader.on("error", () => {
    if (ahead === film) dropFilmAhead();
  });
  film.loader.load();
}

/** The film, if it is the one that is wanted now; nobody waits for another one any more. */
export function takeFilmAhead(address: string): FilmAhead | undefined {
  if (ahead?.address !== address) dropFilmAhead();
  const film = ahead;
  ahead = undefined;
  return film;
}

/** For a project that is left before it has a player. */
export function dropFilmAhead(): void {
  ahead?.loader.destroy();
  ahead = undefined;
}
