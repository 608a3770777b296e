/*
 * Checks in a real browser that the features used elsewhere are there, and that a picture of the
 * test film can be told by its colour.
 */
import { expect, test } from "vitest";
import { mediaAddress, secondOfColour, showPictureAt } from "./browser.ts";

test("the browser offers what the application builds on", () => {
  expect(crossOriginIsolated).toBe(true);
  expect(MediaSource.isTypeSupported('video/mp4; codecs="avc1.4d4015,mp4a.40.2"')).toBe(true);
  expect(document.createElement("canvas").getContext("webgl2")).not.toBeNull();
});

test("the test film shows another colour each second", async () => {
  const video = document.createElement("video");
  video.crossOrigin = "anonymous";
  video.src = mediaAddress("film.mp4");
  const canvas = new OffscreenCanvas(640, 360);
  const context = canvas.getContext("2d");
  const seen: number[] = [];
  // The last step goes back, so seeking backwards is tried too, and the added half second aims at
  // 3.5, 8.5 and 0.5, far from a change of colour.
  for (const second of [3, 8, 0]) {
    await showPictureAt(video, second + 0.5);
    context?.drawImage(video, 0, 0);
    const [red = 0, green = 0, blue = 0] = context?.getImageData(40, 40, 1, 1).data ?? [];
    seen.push(secondOfColour(red, green, blue));
  }
  expect(seen).toEqual([3, 8, 0]);
});
