import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { concatBytes } from "#player/base";
import { flvHeader, flvTag } from "#player/testing/flv-writer";
import { FlvKeyDetector } from "./flv-key-detector.ts";
import { FlvSplice } from "./flv-splice.ts";

const picture = (time: number) => {
  const isKey = time % 160 === 0;
  return flvTag(9, time, [isKey ? 0x17 : 0x27, 1, 0, 0, 0], Array(3 + (time % 7)).fill(time));
};
const descriptions = [flvTag(9, 0, [0x17, 0, 0, 0, 0]), flvTag(8, 0, [0xaf, 0, 1, 2])];

/** What a server sends from a key picture on: a picture every 40 ms, and a sound soon after. */
const streamFrom = (start: number, offset = 0) =>
  concatBytes([
    ...[flvHeader, flvTag(18, 0, [2, 0, 0])],
    ...descriptions,
    ...Array.from({ length: (640 - start) / 40 }, (_, i) => start + 40 * i).flatMap((time) => [
      picture(time + offset),
      flvTag(8, time + offset + 5, [0xaf, 1, time]),
    ]),
  ]);

/** The stream breaks off after so many bytes; another one comes, in pieces. */
function goOn(received: Uint8Array, next: Uint8Array, size: number) {
  const detector = new FlvKeyDetector(DefaultLogger);
  detector.append(received);
  const { end } = detector;
  if (!end) return undefined;
  const splice = new FlvSplice(DefaultLogger, end);
  for (let at = 0; at < next.length; at += size) {
    const found = splice.append(next.slice(at, at + size));
    if (found) return { ...found, rest: next.slice(at + size) };
  }
  return undefined;
}

test.each([1, 9, 50, 10_000])("a stream goes on with the next byte (pieces of %i)", (size) => {
  const stream = streamFrom(0);
  const firstPicture = concatBytes([flvHeader, flvTag(18, 0, [2, 0, 0]), ...descriptions]).length;
  const wrong: number[] = [];
  for (let length = firstPicture + 20; length < stream.length - 60; length++) {
    const received = stream.slice(0, length);
    const lastKey = new FlvKeyDetector(DefaultLogger).append(received).at(-1)?.timestamp ?? 0;
    const found = goOn(received, streamFrom(lastKey), size);
    const whole = found ? concatBytes([received, found.bytes, found.rest]) : received;
    if (!found?.isSeamless || Buffer.compare(whole, stream) !== 0) wrong.push(length);
  }
  expect(wrong).toEqual([]);
});

test("a stream that begins after the break is one of its own", () => {
  const received = streamFrom(0).slice(0, 200);
  const next = streamFrom(480);
  const { bytes = received, rest = received, isSeamless } = goOn(received, next, 70) ?? {};
  expect(isSeamless).toBe(false);
  expect(concatBytes([bytes, rest])).toEqual(next);
});

test.each([-100_000, 100_000])("a stream whose clock is %i ms off doesn't go on", (offset) => {
  const received = streamFrom(0, 200_000).slice(0, 300);
  expect(goOn(received, streamFrom(0, 200_000 + offset), 50)).toBeUndefined();
});
