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

/** What a server sends from a key picture on: a picture every 40 ms, each followed by a sound. */
const streamFrom = (start: number, offset = 0, soundDelay = 5) =>
  concatBytes([
    flvHeader,
    flvTag(18, 0, [2, 0, 0]),
    ...descriptions,
    ...Array.from({ length: (640 - start) / 40 }, (_, i) => start + 40 * i).flatMap((time) => [
      picture(time + offset),
      flvTag(8, Math.max(0, time + offset + soundDelay), [0xaf, 1, time]),
    ]),
  ]);

/** The stream breaks off after so many bytes; another one comes, in pieces. */
function goOn(received: Uint8Array, next: Uint8Array, size: number) {
  const detector = new FlvKeyDetector(DefaultLogger);
  const lastKey = detector.append(received).at(-1)?.timestamp ?? 0;
  const { end } = detector;
  if (!end) return undefined;
  const splice = new FlvSplice(DefaultLogger, end, lastKey);
  for (let at = 0; at < next.length; at += size) {
    const found = splice.append(next.slice(at, at + size));
    if (found) return { ...found, rest: next.slice(at + size) };
  }
  return undefined;
}

test.each([
  [1, 5],
  [9, 5],
  [50, 5],
  [10_000, 5],
  // Sound often comes a little behind the pictures.
  [50, -30],
])(
  "a stream goes on with the next byte (pieces of %i, sound of %i ms later)",
  (size, soundDelay) => {
    const stream = streamFrom(0, 0, soundDelay);
    const firstPicture = concatBytes([flvHeader, flvTag(18, 0, [2, 0, 0]), ...descriptions]).length;
    const wrong: number[] = [];
    for (let length = firstPicture + 20; length < stream.length - 60; length++) {
      const received = stream.slice(0, length);
      const lastKey = new FlvKeyDetector(DefaultLogger).append(received).at(-1)?.timestamp ?? 0;
      const found = goOn(received, streamFrom(lastKey, 0, soundDelay), size);
      const whole = found ? concatBytes([received, found.bytes, found.rest]) : received;
      if (!found?.isSeamless || Buffer.compare(whole, stream) !== 0) wrong.push(length);
    }
    expect(wrong).toEqual([]);
  },
);

test("nothing goes on behind script data, which may not come again", () => {
  const start = [flvHeader, picture(0)];
  const received = concatBytes([...start, flvTag(18, 20, [2, 0, 0])]);
  for (let length = concatBytes(start).length + 1; length <= received.length; length++)
    expect(goOn(received.slice(0, length), streamFrom(0), 50)).toBeUndefined();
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
