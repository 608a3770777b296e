import type { ClipResult, ResultImage, ScriptVideoResult } from "#app/contract";
import type { ResultFilm, ResultPicture } from "../jobs/job.ts";

type AddressOf = (key: string) => string;

export function describeFilm(
  film: ResultFilm,
  addressOf: AddressOf,
): ClipResult & ScriptVideoResult {
  const { cover, segments, ...facts } = film;
  return {
    ...facts,
    url: addressOf(film.key),
    cover_url: addressOf(cover),
    draft_segments: segments,
  };
}

export function describePicture(picture: ResultPicture, addressOf: AddressOf): ResultImage {
  return {
    image_url_small: addressOf(picture.small),
    image_url_medium: addressOf(picture.medium),
    image_url_big: addressOf(picture.big),
  };
}
