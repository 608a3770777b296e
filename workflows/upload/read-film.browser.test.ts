import { expect, test } from "vitest";
import { mediaAddress } from "#testing/browser";
import { openFilm } from "./read-film.ts";

test.each([
  ["film.mp4", true],
  ["film-late.mp4", true],
  ["film-hevc.mp4", false],
  ["film-hevc-silent.mp4", false],
])("%s lasts ten seconds; it has a cover: %s", async (name, hasCover) => {
  const file = new File([await (await fetch(mediaAddress(name))).blob()], name);
  const film = await openFilm(file);
  expect(film.duration).toBeCloseTo(10, 0);
  expect(film.coverUrl !== "").toBe(hasCover);
});
