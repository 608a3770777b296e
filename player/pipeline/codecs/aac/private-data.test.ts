import { readFile } from "node:fs/promises";
import { beforeAll, describe, expect, test } from "vitest";
import { Logger } from "#logging";
import { concatBytes } from "#player/base";
import { makeMedia } from "#testing";
import { createAudioTrack } from "../../records/tracks.ts";
import { AacParser } from "./aac-parser.ts";
import { fletcher16 } from "./private-trailer.ts";

const logger = new Logger();
const END = "111";
const FILL = "110";

function trailer(data: number[], id = 0): Uint8Array {
  const body = Uint8Array.of(id, data.length, ...data, data.length + 2, 0x56, 0x51);
  const sum = fletcher16(body);
  return concatBytes([body, Uint8Array.of(sum >> 8, sum)]);
}

const toBits = (bytes: Uint8Array) =>
  Array.from(bytes, (byte) => byte.toString(2).padStart(8, "0")).join("");

const toBytes = (bits: string) =>
  Uint8Array.from(bits.match(/.{1,8}/g) ?? [], (byte) => Number.parseInt(byte.padEnd(8, "0"), 2));

/** Puts fill elements in front of the end mark; empty ones bring their payloads to whole bytes. */
function withFills(frame: Uint8Array, ...payloads: Uint8Array[]): Uint8Array {
  const bits = toBits(frame);
  let filled = bits.slice(0, bits.lastIndexOf("1") + 1 - END.length);
  for (const payload of payloads) {
    while ((filled.length + 7) % 8 !== 0) filled += `${FILL}0000`;
    filled += FILL + payload.length.toString(2).padStart(4, "0") + toBits(payload);
  }
  return toBytes(filled + END);
}

async function aacFrames(name: string, sound: string[]): Promise<Uint8Array[]> {
  const bytes = new Uint8Array(await readFile(await makeMedia(name, sound)));
  const track = createAudioTrack(0, 48000);
  track.samplerate = 48000;
  for (let at = 0; at < bytes.length; ) {
    at += AacParser.appendADTSFrame(logger, track, bytes, at, 0, 0, 0)?.length ?? bytes.length;
  }
  return track.samples.map(({ unit }) => unit);
}

// Clicks over a tone and noise make the encoder use short windows, noise bands and all codebooks.
const clicks = "sin(2500*t)*0.3+(random(0)-0.5)*0.2+0.9*lt(mod(t,0.21),0.002)";

test.each([
  ["mono", 44100, 4, "32k"],
  ["stereo", 48000, 3, "192k"],
  ["stereo", 22050, 7, "24k"],
  ["5.1", 32000, 5, "500k"],
  ["stereo", 8000, 11, "16k"],
])("finds records behind every frame of %s at %i Hz", async (layout, rate, index, bitrate) => {
  const source = `aevalsrc='${clicks}':s=${rate}:d=3,aformat=channel_layouts=${layout}`;
  const frames = await aacFrames("clicks.aac", [
    "-f",
    "lavfi",
    "-i",
    source,
    "-c:a",
    "aac",
    "-b:a",
    bitrate,
  ]);
  expect(frames.length).toBeGreaterThan(20);
  const expected = { priv: [{ id: 0, data: Uint8Array.of(7, 9) }, { data: Uint8Array.of() }] };
  for (const frame of frames) {
    const filled = withFills(frame, trailer([7, 9]), trailer([]));
    expect(AacParser.parseAacPriv(logger, filled, index, 2, true)).toMatchObject(expected);
  }
});

describe("a record", () => {
  const silence = Uint8Array.of(0x01, 0x18, 0x20, 0x07);
  const find = (frame: Uint8Array, mode: boolean | "all" = true, objectType = 2) =>
    AacParser.parseAacPriv(logger, frame, 4, objectType, mode)?.priv.length ?? 0;
  let damaged: Uint8Array;
  beforeAll(() => {
    damaged = trailer([1]);
    damaged[2] ^= 1;
  });

  test("counts by mode, checksum, tag and object type", () => {
    expect(find(withFills(silence, trailer([1])))).toBe(1);
    expect(find(withFills(silence, trailer([1], 5)))).toBe(0);
    expect(find(withFills(silence, trailer([1], 5)), "all")).toBe(1);
    expect(find(withFills(silence, trailer([1])), false)).toBe(0);
    expect(find(withFills(silence, damaged))).toBe(0);
    expect(find(withFills(silence, Uint8Array.of(1, 2, 3)))).toBe(0);
    expect(find(withFills(silence, trailer([1])), true, 29)).toBe(0);
  });

  test("inside a data stream element is only data", () => {
    const payload = trailer([1]);
    const element = `100${"0000"}1${payload.length.toString(2).padStart(8, "0")}`;
    expect(find(toBytes(element + toBits(payload) + END))).toBe(0);
  });

  test("is lost with a frame that breaks the syntax", () => {
    const filled = withFills(silence, trailer([1]));
    filled[1] |= 0x01; // the reserved bit of ics_info
    expect(find(filled)).toBe(0);
  });
});

test("the checksum reads 255 where the sum is 0", () => {
  expect(fletcher16(new TextEncoder().encode("abc"))).toBe(0x4c27);
  expect(fletcher16(new Uint8Array(10))).toBe(0xffff);
});
