import { createCipheriv } from "node:crypto";
import { readFile } from "node:fs/promises";
import { expect, test } from "vitest";
import { addEmulationPrevention, findStartCode, removeEmulationPrevention } from "#player/base";
import { expectOutputOf } from "#player/testing/compare";
import { createInlineFeeder } from "#player/testing/feeder";
import { makeMedia } from "#testing";
import { AacParser } from "../codecs/aac/aac-parser.ts";

const PACKET_SIZE = 188;
const PROGRAM_MAP_PID = 0x1000;
const VIDEO_PID = 0x100;
const AUDIO_PID = 0x101;
const ADTS_HEADER_SIZE = 7;

const key = Uint8Array.from({ length: 16 }, (_, i) => 9 * i);
const iv = key.toReversed();

/** Encrypts the blocks that begin at these places, as one run. */
function encryptBlocks(bytes: Uint8Array, starts: number[]): void {
  const cipher = createCipheriv("aes-128-cbc", key, iv).setAutoPadding(false);
  for (const at of starts) bytes.set(cipher.update(bytes.subarray(at, at + 16)), at);
}

const placesFrom = (first: number, end: number, distance: number) =>
  Array.from(
    { length: Math.max(0, Math.ceil((end - first) / distance)) },
    (_, i) => first + i * distance,
  );

function encryptFrames(pes: Uint8Array): void {
  for (let at = 9 + pes[8]; at < pes.length; ) {
    const length = AacParser.readADTSFrameLength(pes, at);
    const first = at + ADTS_HEADER_SIZE + 16;
    encryptBlocks(pes, placesFrom(first, at + length - 15, 16));
    at += length;
  }
}

function encryptSlices(pes: Uint8Array): void {
  for (let start = findStartCode(pes); start >= 0; ) {
    const next = findStartCode(pes, start + 3);
    const unit = pes.subarray(start + 3, next < 0 ? pes.length : next);
    start = next;
    if (![1, 5].includes(unit[0] & 31)) continue;
    // Otherwise the stream would change its length.
    expect(removeEmulationPrevention(unit)).toBe(unit);
    encryptBlocks(unit, placesFrom(32, unit.length - 16, 160));
    expect(addEmulationPrevention(unit)).toBe(unit);
  }
}

/** Protects the samples of a transport stream as a packager for HTTP live streaming does. */
function protect(stream: Uint8Array): void {
  const gathered = new Map<number, { places: number[]; encrypt: (pes: Uint8Array) => void }>();
  const finish = (pid: number) => {
    const { places, encrypt } = gathered.get(pid) ?? {};
    if (!places || !encrypt) return;
    const pes = Uint8Array.from(places, (place) => stream[place]);
    encrypt(pes);
    places.forEach((place, i) => {
      stream[place] = pes[i];
    });
  };
  for (let at = 0; at < stream.length; at += PACKET_SIZE) {
    const pid = ((stream[at + 1] & 0x1f) << 8) | stream[at + 2];
    const payload = at + 4 + (stream[at + 3] & 0x20 ? 1 + stream[at + 4] : 0);
    if (pid === PROGRAM_MAP_PID) {
      for (const [place, type] of [...stream.subarray(payload, at + 40)].entries()) {
        if (type === 0x1b || type === 0x0f) stream[payload + place] = type | 0xc0;
      }
    }
    if (pid !== VIDEO_PID && pid !== AUDIO_PID) continue;
    if (stream[at + 1] & 0x40) {
      finish(pid);
      const encrypt = pid === VIDEO_PID ? encryptSlices : encryptFrames;
      gathered.set(pid, { places: [], encrypt });
    }
    const places = gathered.get(pid)?.places;
    for (let place = payload; place < at + PACKET_SIZE; place++) places?.push(place);
  }
  finish(VIDEO_PID);
  finish(AUDIO_PID);
}

test("plays a transport stream with protected samples, then a clear one", async () => {
  const film = await makeMedia("film.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc2=s=160x90:r=25:d=2",
    "-f",
    "lavfi",
    "-i",
    "sine=frequency=440:sample_rate=48000:duration=2",
    "-c:v",
    "libx264",
    "-pix_fmt",
    "yuv420p",
    "-c:a",
    "aac",
  ]);
  const stream = await readFile(await makeMedia("film.ts", ["-i", film, "-c", "copy"]));
  const protectedStream = new Uint8Array(stream);
  protect(protectedStream);
  expect(protectedStream).not.toEqual(new Uint8Array(stream));

  const feeder = createInlineFeeder();
  const decryptdata = { method: "SAMPLE-AES", key, iv };
  feeder.push(protectedStream, { pieceSize: 10_000, decryptdata }).end();
  await expectOutputOf(feeder, film);
  feeder.replies.length = 0;
  feeder.push(stream, { discontinuity: true });
  await expectOutputOf(feeder, film);
});
