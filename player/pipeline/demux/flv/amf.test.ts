import { expect, test } from "vitest";
import { Logger } from "#logging";
import { concatBytes } from "#player/base";
import { AmfParser } from "./amf.ts";
import { readMetadata } from "./metadata.ts";

const name = (text: string) => [0, text.length, ...new TextEncoder().encode(text)];
const text = (value: string) => [2, ...name(value)];
const number = (value: number) => {
  const bytes = new Uint8Array(9);
  new DataView(bytes.buffer).setFloat64(1, value);
  return [...bytes];
};
const end = [0, 0, 9];
const parse = (...parts: number[][]) =>
  AmfParser.parseMetadata(new Logger(), concatBytes(parts.map((part) => Uint8Array.from(part))));

test("reads all kinds of values", () => {
  const date = [11, ...number(0).slice(1), 0, 60];
  expect(
    parse(
      text("onMetaData"),
      [8, 0, 0, 0, 0],
      name("duration"),
      number(12.5),
      name("stereo"),
      [1, 1],
      name("encoder"),
      text("abc\0\0"),
      name("made"),
      date,
      name("long"),
      [12, 0, 0, 0, 2, 104, 105],
      name("inner"),
      [3],
      name("__proto__"),
      number(1),
      end,
      name("list"),
      [10, 0, 0, 0, 2],
      number(1),
      text(""),
      end,
    ),
  ).toEqual({
    onMetaData: {
      duration: 12.5,
      stereo: true,
      encoder: "abc",
      made: new Date(3_600_000),
      long: "hi",
      inner: Object.fromEntries([["__proto__", 1]]),
      list: [1, ""],
    },
  });
});

test("an unknown kind of value ends the metadata, a missing end does not matter", () => {
  const start = [text("onMetaData"), [8, 0, 0, 0, 9], name("a"), number(1)];
  const kept = parse(...start, name("b"), [5], name("c"), number(2), end);
  expect(kept).toEqual({ onMetaData: { a: 1, b: undefined } });
  expect(parse(text("onMetaData"), [3], name("a"), number(1))).toEqual({ onMetaData: { a: 1 } });
});

test.each([
  ["nothing", []],
  ["a text behind the end", [2, 0, 9, 1]],
  ["a list behind the end", [...text("a"), 10, 255, 255, 255, 255, 2, 0, 9]],
  ["endless objects", [...text("a"), ...new Array(300_000).fill([3, 0, 0]).flat()]],
])("%s gives no metadata", (_, bytes) => {
  expect(parse(bytes)).toEqual({});
});

test("key pictures become a list", () => {
  const keyframes = { times: [0, 2], filepositions: [13, 900] };
  const duration = "unknown";
  expect(readMetadata({ width: 640, duration, keyframes })).toEqual({
    width: 640,
    keyframes: [
      { time: 0, position: 13 },
      { time: 2, position: 900 },
    ],
  });
  expect(readMetadata({ keyframes: { times: [0], filepositions: [] } })).toEqual({});
  expect(readMetadata(undefined)).toEqual({});
});
