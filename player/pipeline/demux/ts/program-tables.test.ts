import { expect, test } from "vitest";
import { Logger } from "#logging";
import { type ProgramMap, readProgramMap, readProgramMapPid } from "./program-tables.ts";

/** A section with these bytes between its fixed head and its checksum. */
const section = (table: number, ...content: number[]) =>
  Uint8Array.of(table, 0xb0, 9 + content.length, 0, 1, 0xc1, 0, 0, ...content, 1, 2, 3, 4);
const stream = (type: number, pid: number, ...descriptors: number[]) =>
  [type, 0xe1, pid, 0xf0, descriptors.length, ...descriptors] as const;
const registration = (name: string) => [5, 4, ...new TextEncoder().encode(name)];

test("the network information is no program", () => {
  const network = [0, 0, 0xe0, 16];
  expect(readProgramMapPid(section(0, ...network, 0, 1, 0xe1, 2))).toBe(0x102);
  expect(readProgramMapPid(section(0, ...network))).toBe(-1);
});

test.each<[string, (readonly number[])[], Partial<ProgramMap>]>([
  ["H.264, then HEVC", [stream(0x1b, 1), stream(0x24, 2)], { videoPid: 0x101, videoCodec: "h264" }],
  [
    "AV1 that is not supported, then H.264",
    [stream(0x06, 1, ...registration("AV01")), stream(0x1b, 2)],
    { videoPid: 0x102, videoCodec: "h264" },
  ],
  ["AV1 alone", [stream(0x80, 1, 95, 0, 0)], { videoPid: -1, hasOtherVideo: true }],
  ["MPEG-2 pictures", [stream(2, 1), stream(15, 2)], { videoPid: -1, hasOtherVideo: true }],
  ["a codec of the maker", [stream(0x06, 1, ...registration("QRX4"))], { videoCodec: "qrx4" }],
  ["MPEG audio, then AAC", [stream(3, 1), stream(15, 2)], { audioPid: 0x102, audioCodec: "aac" }],
  ["MPEG audio alone", [stream(4, 1)], { audioPid: -1, audioCodec: "mp3" }],
  ["encrypted samples without a key", [stream(0xdb, 1), stream(0xcf, 2)], { videoPid: -1 }],
  ["descriptors behind the end", [[0x1b, 0xe1, 1, 0xff, 0xff, 5]], { videoPid: 0x101 }],
])("%s", (_, streams, expected) => {
  const bytes = section(2, 0xe1, 0, 0xf0, 0, ...streams.flat());
  expect(readProgramMap(new Logger(), bytes, { sampleAes: false })).toMatchObject(expected);
});

test("encrypted samples with a key, and MPEG audio where it is supported", () => {
  const bytes = section(2, 0xe1, 0, 0xf0, 0, ...stream(0xdb, 1), ...stream(3, 2));
  expect(readProgramMap(new Logger(), bytes, { sampleAes: true, mpeg: true })).toMatchObject({
    videoPid: 0x101,
    videoCodec: "h264",
    audioPid: 0x102,
    audioCodec: "mp3",
  });
});
