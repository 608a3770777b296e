import { openAsBlob } from "node:fs";
import { expect, test } from "vitest";
import { makeClip, makeMedia } from "#testing";
import { readPictureLength } from "./picture-track.ts";

const film = await makeClip("film-silent.mp4");
const wrapped = (name: string, ...options: string[]) =>
  makeMedia(name, ["-i", film, "-c", "copy", ...options]);
const late = ["-output_ts_offset", "20"];
const inFragments = ["-movflags", "+frag_keyframe+empty_moov+delay_moov"];

test("the length of a film's pictures stands in its file, however that is put together", async () => {
  const films = [
    film,
    await makeClip("film-hevc.mp4"),
    await wrapped("film.mov"),
    await wrapped("fragments.mp4", ...inFragments),
    await makeClip("film-late.mp4"),
    await wrapped("late-fragments.mp4", ...late, ...inFragments),
  ];
  for (const path of films) {
    expect(await readPictureLength(await openAsBlob(path)), path).toBeCloseTo(10, 1);
  }
});

test("what shows no pictures is refused", async () => {
  const sound = await openAsBlob(await makeClip("tone.m4a"));
  const others = [new Blob(), new Blob(["not a film"]), new Blob([new Uint8Array(100)])];
  for (const file of [sound, ...others]) await expect(readPictureLength(file)).rejects.toThrow();
});
