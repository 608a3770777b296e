/*
 * Runs the media helpers on real files in a browser, since decoding, seeking and drawing are the
 * browser's work. Readable files must give their measures; unreadable ones must end in the way
 * each helper has for it: a rejection, an error flag, nothing or an empty text.
 */
import { expect, test } from "vitest";
import { mediaAddress, SECOND_COLOURS } from "#testing/browser";
import { calcVideoFileDuration, getImageInfo, getSafeImageUrl, getVideoInfo } from "./media.ts";

const fileAt = async (name: string) => (await fetch(mediaAddress(name))).blob();

test("a video tells its length, its size and an early frame", async () => {
  // An address and a blob take different ways into the element; the blob gets a local address
  // first.
  for (const source of [mediaAddress("film.mp4"), await fileAt("film.mp4")]) {
    const info = await getVideoInfo(source);
    expect(info).toMatchObject({ width: 640, height: 360 });
    expect(info.duration).toBeCloseTo(SECOND_COLOURS.length, 0);
    const thumbnail = await fetch(info.thumbnail).then((answer) => answer.blob());
    // The longest side is just the 640 that a thumbnail may have, so nothing is scaled.
    expect(await getImageInfo(thumbnail)).toMatchObject({ width: 640, height: 360 });
  }
  const { duration, videoElement, error } = await calcVideoFileDuration(await fileAt("film.mp4"));
  expect([Math.round(duration), error]).toEqual([SECOND_COLOURS.length, false]);
  expect(videoElement?.videoWidth).toBe(640);
});

test("what can't be read is told apart", async () => {
  const noise = new Blob(["not a film"], { type: "video/mp4" });
  await expect(getVideoInfo(noise)).rejects.toThrow();
  // Sound alone loads without an error, and only its width of 0 gives it away.
  await expect(getVideoInfo(mediaAddress("tone.m4a"))).rejects.toThrow("no picture");
  expect(await calcVideoFileDuration(noise)).toEqual({ duration: 0, error: true });
  expect(await getImageInfo(noise)).toBeUndefined();
  // Refused by its header, before any decoding.
  expect(await getImageInfo(await fileAt("moving.webp"))).toBeUndefined();
  expect(await getSafeImageUrl(noise)).toBe("");
  expect(await getSafeImageUrl(await fileAt("picture.png"))).toMatch(/^blob:/);
});
