import { openAsBlob } from "node:fs";
import { expect, test } from "vitest";
import { makeClip, makeMedia } from "#testing";
import { readFilmLength } from "./film-length.ts";

const film = await makeClip("film-silent.mp4");
const wrapped = (name: string, ...options: string[]) =>
  makeMedia(name, ["-i", film, "-c", "copy", ...options]);
const late = ["-output_ts_offset", "20"];
const inFragments = ["-movflags", "+frag_keyframe+empty_moov+delay_moov"];

test("the length of a film stands in its file, however that is put together", async () => {
  const films = [
    film,
    await makeClip("film-hevc.mp4"),
    await wrapped("film.mov"),
    await wrapped("fragments.mp4", ...inFragments),
    await makeClip("film-late.mp4"),
    await wrapped("late-fragments.mp4", ...late, ...inFragments),
  ];
  for (const path of films) {
    expect(await readFilmLength(await openAsBlob(path)), path).toBeCloseTo(10, 1);
  }
});

test("sound that is there before the first picture counts", async () => {
  // As a film is cut without encoding: its pictures begin with the next key picture, after five seconds.
  const cut = ["-i", await makeClip("film-sparse.mp4"), "-ss", "0.5", "-c", "copy"];
  const path = await makeMedia("cut.mp4", cut);
  expect(await readFilmLength(await openAsBlob(path))).toBeCloseTo(9.5, 1);
});

test("what shows no pictures is refused", async () => {
  const sound = await openAsBlob(await makeClip("tone.m4a"));
  const others = [new Blob(), new Blob(["not a film"]), new Blob([new Uint8Array(100)])];
  for (const file of [sound, ...others]) await expect(readFilmLength(file)).rejects.toThrow();
});
