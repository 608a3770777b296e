/*
 * Checks the WebVTT reader on small files built as strings: which blocks become cues, how a
 * timestamp map moves them, and which texts count as times.
 */
import { expect, test } from "vitest";
import { parseWebVtt, readWebVttTime } from "./webvtt.ts";

const parse = (text: string, offset = 0) =>
  parseWebVtt(new TextEncoder().encode(text), ({ local, stream }) => stream - local + offset);

test("cues have an id, a place in time and text; notes and settings are passed over", () => {
  const file = [
    "\uFEFFWEBVTT - a title",
    "",
    "STYLE",
    "::cue(b) { color: red }",
    "",
    "NOTE",
    "no cue",
    "",
    "7",
    "00:01.000 --> 1:00:03.500 line:0 align:start",
    "one",
    "two ",
    "",
    "",
    "00:05,25 --> 00:06.000",
    "three",
    "",
    "00:x --> 00:07.000",
    "broken",
  ].join("\r\n");
  // Without a map the times stay as written: 1:00:03.500 is 3600 + 3.5 seconds. The cue without an
  // id gets one from its times and text, and 00:x is no time, so its block is dropped.
  expect(parse(file)).toEqual({
    style: "::cue(b) { color: red }",
    cues: [
      { id: "7", startTime: 1, endTime: 3603.5, text: "one\ntwo" },
      { id: "5.25-6-three", startTime: 5.25, endTime: 6, text: "three" },
    ],
  });
});

test("a file that names a moment of the stream moves with it", () => {
  const file = (map: string) =>
    `WEBVTT\n${map}\n\n00:01.000 --> 00:02.000\nearly\n\n00:05.000 --> 00:06.000\nlate`;
  const map = "X-TIMESTAMP-MAP=LOCAL:00:00:02.000,MPEGTS:900000";
  // The cues move by 10 - 2 - 10 = -2 seconds: the early one would end at 0 and is left out, the
  // late one goes from 5 to 3.
  expect(parse(file(map), -10).cues).toMatchObject([{ text: "late", startTime: 3, endTime: 4 }]);
  // Without a map the offset function isn't asked, so the -10 has no effect.
  expect(parse(file(""), -10).cues).toHaveLength(2);
  expect(() => parse(file("X-TIMESTAMP-MAP=MPEGTS:1,LOCAL:soon"))).toThrow(
    "Malformed X-TIMESTAMP-MAP: Local:soon",
  );
});

test.each([
  ["100:00:00.000", 360_000],
  ["1:2", 62],
  ["12", undefined],
])("the time %s", (text, seconds) => {
  expect(readWebVttTime(text)).toBe(seconds);
});
