import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { concatBytes } from "#player/base";
import { flvHeader, flvTag } from "#player/testing/flv-writer";
import { buildFlvLiveUrl } from "../net/flv-live-url.ts";
import { FlvKeyDetector, type FlvKeyFrame } from "./flv-key-detector.ts";
import { SliceUnpacker } from "./slice-unpacker.ts";

const picture = (key: boolean, time: number) => flvTag(9, time, [key ? 0x17 : 0x27, 1, 0, 0, 0, 7]);
const tags = [
  flvTag(9, 0, [0x17, 0, 0, 0, 0]), // The decoder's configuration is no picture.
  picture(true, 40),
  flvTag(8, 41, [0xaf, 1, 5]),
  picture(false, 80),
  picture(true, 0x81_000_028),
];
const stream = concatBytes([flvHeader, ...tags]);
const starts = tags.map((_, i) => concatBytes([flvHeader, ...tags.slice(0, i)]).length);

function* pieces(bytes: Uint8Array, size: number) {
  for (let at = 0; at < bytes.length; at += size) yield { at, part: bytes.slice(at, at + size) };
}

test.each([1, 2, 5, 13, 20, 1000])("key pictures are found in pieces of %i bytes", (size) => {
  const detector = new FlvKeyDetector(DefaultLogger);
  const found: Pick<FlvKeyFrame, "timestamp" | "pos">[] = [];
  for (const { at, part } of pieces(stream, size))
    for (const { timestamp, pos } of detector.append(part))
      found.push({ timestamp, pos: pos === 0 ? 0 : at + pos });
  expect(found.map(({ timestamp }) => timestamp)).toEqual([40, 0x81_000_028]);
  if (size === 1000) expect(found.map(({ pos }) => pos)).toEqual([starts[1], starts[4]]);
  expect(detector.header).toEqual(flvHeader);
});

test("the header is still there for who goes to the start, and on before anything has come", () => {
  const detector = new FlvKeyDetector(DefaultLogger);
  detector.append(stream);
  detector.jump(0);
  detector.jump(starts[4] ?? 0);
  const [found] = detector.append(stream.slice(starts[4]));
  expect([found?.timestamp, detector.header]).toEqual([0x81_000_028, flvHeader]);
  expect(found?.start).toBe(starts[4]);
  detector.jump(0);
  expect(detector.append(stream)).toHaveLength(2);
});

test("key pictures are found whether their codec has a number or a name", () => {
  const heads = [[0x1c, 1], [0x2c, 1], [0x1c, 0], [0x91], [0xa1], [0x90], [0x93]];
  const pictures = heads.map((head, i) => flvTag(9, i, [...head, 0x68, 0x76, 0x63, 0x31]));
  const found = new FlvKeyDetector(DefaultLogger).append(concatBytes([flvHeader, ...pictures]));
  expect(found.map(({ timestamp }) => timestamp)).toEqual([0, 3, 6]);
});

test("what is no FLV has no key pictures, and no header to lend", () => {
  const detector = new FlvKeyDetector(DefaultLogger);
  expect(detector.append(new Uint8Array(100))).toEqual([]);
  expect([detector.isFlv, detector.header]).toEqual([false, undefined]);
});

/** One slice, possibly with an extension of three bytes in front of its payload. */
function slice(payload: Uint8Array, isExtended = false): Uint8Array {
  const header = new Uint8Array(15);
  const body = isExtended ? concatBytes([Uint8Array.of(0, 3, 9), payload]) : payload;
  const length = header.length + body.length;
  header.set([length >> 4, (length & 15) << 4]);
  header[14] = isExtended ? 1 : 0;
  return concatBytes([header, body]);
}

test.each([1, 16, 1000])("slices in pieces of %i bytes are one FLV stream", (size) => {
  const [first, second, ...rest] = tags.map((tag) => Uint8Array.from(tag));
  if (!first || !second) throw new Error("no tags");
  const slices = concatBytes([
    slice(concatBytes([flvHeader, first])),
    slice(concatBytes([flvHeader, second])),
    ...rest.map((tag, index) => slice(tag, index === 0)),
  ]);
  const unpacker = new SliceUnpacker(DefaultLogger);
  const parts = [...pieces(slices, size)].flatMap(({ part }) => unpacker.append(part) ?? []);
  expect(concatBytes(parts)).toEqual(stream);
});

test("a slice without a body is refused", () => {
  const unpacker = new SliceUnpacker(DefaultLogger);
  expect(() => unpacker.append(new Uint8Array(15))).toThrow("vesk-slice slice body len: -15");
});

test.each([
  [-5000, false, "a.flv?k=1&glenor_spts=-5000"],
  [1234.9, true, "a.flv?k=1&glenor_spts=1234&onlyaudio=yes"],
  [undefined, false, "a.flv?k=1"],
])("a live stream that begins at %s ms, sound alone: %s", (start, isAudioOnly, address) => {
  expect(buildFlvLiveUrl("a.flv?k=1", start, isAudioOnly)).toBe(address);
  expect(buildFlvLiveUrl("a.flv?glenor_spts=7", start)).toBe("a.flv?glenor_spts=7");
});
