import { readFile } from "node:fs/promises";
import { expect, test } from "vitest";
import { findStartCode, readAscii } from "#player/base";
import { withEmulationPrevention } from "#player/testing/bit-writer";
import { damagedCopies } from "#player/testing/damage";
import { makeMedia } from "#testing";
import { PrivNal } from "./private-nal.ts";
import { SeiParser } from "./sei.ts";

const latin1 = (text: string) => [...Buffer.from(text, "latin1")];

function privateUnit(magic: number[], ...items: number[][]): Uint8Array {
  return withEmulationPrevention([...magic, 0, 0, ...items.flat()]);
}

function item(type: number, key: string, value: number[], length = 6 + key.length + value.length) {
  return [0, type, length >> 8, length & 0xff, 0, key.length, ...latin1(key), ...value];
}

test("reads the values of a private unit", () => {
  const unit = privateUnit(
    [0x1f, 0x56, 0x51, 0x1f],
    item(1, "none", []),
    item(2, "name", latin1("caf\xe9")),
    item(3, "id", [9, 9, 9, 9]),
    item(4, "time", [0, 0, 0, 1, 0, 0, 0, 2]),
    item(5, "gain", [0xbf, 0x80, 0, 0]),
    item(6, "rate", [0x40, 0x39, 0, 0, 0, 0, 0, 0]),
    item(3, "id", [0, 0, 1, 0], 0),
    item(3, "behind the end", [1, 1, 1, 1]),
  );
  const values = { name: "caf\xe9", id: 256, time: 2 * 2 ** 32 + 1, gain: -1, rate: 25 };
  expect(PrivNal.parse(unit, true)).toEqual(values);
});

test("reads the other byte order behind any other magic", () => {
  const littleEndian = [3, 0, 12, 0, 2, 0, ...latin1("id"), 0, 1, 0, 0];
  const unit = privateUnit([0x1f, 0x51, 0x56, 0x1f], littleEndian);
  expect(PrivNal.parse(unit, true)).toEqual({ id: 256 });
  const hevc = privateUnit([0x7e, 1, 1, 0x7e], item(3, "id", [0, 0, 1, 0]));
  expect(PrivNal.parse(hevc, false)).toEqual({ id: 256 });
});

test("refuses private units that reach out of their buffer", () => {
  const long = Array.from({ length: 100 }, () => item(3, "id", [0, 0, 0, 1]));
  const magic = [0x1f, 0x56, 0x51, 0x1f];
  expect(() => PrivNal.parse(privateUnit(magic, ...long), true)).toThrow(RangeError);
  const ended = [item(3, "id", [0, 0, 0, 7], 0), ...long];
  expect(PrivNal.parse(privateUnit(magic, ...ended), true)).toEqual({ id: 7 });
});

test("reads SEI messages, also the framed ones and those cut short", () => {
  const long = Array.from({ length: 256 }, (_, i) => i);
  const unit = withEmulationPrevention([
    0xff,
    5,
    0xff,
    1,
    ...long,
    251,
    5,
    0xaa,
    0,
    2,
    0,
    0,
    251,
    4,
    0xaa,
    0,
    200,
    7,
    0x80,
  ]);
  expect(SeiParser.parse(unit)).toEqual([
    { type: 260, data: Uint8Array.from(long) },
    { type: 251, data: Uint8Array.of(0, 0) },
    { type: 251, data: Uint8Array.of(7, 0x80) },
  ]);
  for (const copy of damagedCopies(unit, 2000)) SeiParser.parse(copy);
  expect(SeiParser.parse(new Uint8Array(9).fill(0xff))).toEqual([]);
});

test("finds the encoder's message in a real stream", async () => {
  const source = ["-f", "lavfi", "-i", "testsrc=s=320x180", "-frames:v", "1", "-c:v", "libx264"];
  const bytes = await readFile(await makeMedia("coded.h264", source));
  const start = findStartCode(bytes, bytes.indexOf(Buffer.of(0, 0, 1, 6))) + 4;
  const [message] = SeiParser.parse(bytes.subarray(start, findStartCode(bytes, start)));
  expect(message.type).toBe(5);
  expect(readAscii(message.data, 16, 11)).toBe("x264 - core");
});
