import { expect, test } from "vitest";
import { mediaAddress, secondOfColour } from "#testing/browser";
import { cornerColourAt, feedWorker, showSegments } from "../testing/worker-player.ts";
import { KEvents } from "../vocab/events.ts";

async function play(name: string, pieceSize?: number) {
  const answer = await fetch(mediaAddress(name));
  const feeder = await feedWorker(new Uint8Array(await answer.arrayBuffer()), { pieceSize });
  expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
  return showSegments(feeder);
}

test.each([
  ["film.mp4", undefined],
  ["film.mp4", 65536],
  ["film.ts", 65536],
  ["film.flv", 65536],
  ["film.h264", 65536],
  ["film.ivf", 65536],
])("%s in pieces of %s bytes shows the right picture at each second", async (name, pieceSize) => {
  const video = await play(name, pieceSize);
  expect(video.duration).toBeCloseTo(10, 0);
  const seen: number[] = [];
  for (const second of [0, 3, 9, 5]) {
    seen.push(secondOfColour(...(await cornerColourAt(video, second + 0.5))));
  }
  expect(seen).toEqual([0, 3, 9, 5]);
  video.currentTime = 9.5;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
});
