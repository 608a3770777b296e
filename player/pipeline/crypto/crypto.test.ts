import { createCipheriv } from "node:crypto";
import { expect, test, vi } from "vitest";
import { Logger } from "#logging";
import { withEmulationPrevention } from "#player/testing/bit-writer";
import type { AudioSample, VideoSample } from "../records/samples.ts";
import { Decrypter } from "./decrypter.ts";
import { SampleAesDecrypter } from "./sample-aes.ts";

const key = Uint8Array.from({ length: 16 }, (_, i) => 7 * i);
const iv = key.toReversed();
const settings = () => ({
  enableSoftwareAES: false,
  maxAudioFramesDrift: 5,
  maxRemuxBufferSec: 30,
});
const counting = (length: number) => Uint8Array.from({ length }, (_, i) => i);

function encrypt(plain: Uint8Array, padding: boolean): Uint8Array {
  const cipher = createCipheriv("aes-128-cbc", key, iv).setAutoPadding(padding);
  return new Uint8Array(Buffer.concat([cipher.update(plain), cipher.final()]));
}

test("uses WebCrypto, with the key imported once, until it fails", async () => {
  const importKey = vi.spyOn(crypto.subtle, "importKey");
  const config = settings();
  const decrypter = new Decrypter(new Logger(), config);
  const cipher = encrypt(counting(100), true);
  const decrypt = (bytes: Uint8Array) =>
    new Promise((resolve) => decrypter.decrypt(bytes, key, iv, resolve));
  expect(await decrypt(cipher)).toEqual(counting(100));
  expect(await decrypt(cipher)).toEqual(counting(100));
  expect([importKey.mock.calls.length, decrypter.isSync]).toEqual([1, false]);

  const cut = cipher.subarray(0, 84);
  expect(await decrypt(cut)).toEqual(counting(80));
  expect([config.enableSoftwareAES, decrypter.isSync]).toEqual([true, true]);
});

test.each([
  ["4 bytes of padding", 4, 28],
  ["a last byte of 0", 0, 32],
  ["a last byte that is no padding", 17, 32],
])("%s", (_, lastByte, length) => {
  const plain = counting(32).fill(lastByte, 31);
  const decrypter = new Decrypter(new Logger(), settings());
  expect(decrypter.softwareDecrypt(encrypt(plain, false), key, iv, true)).toEqual(
    plain.subarray(0, length),
  );
});

/** The ranges that are encrypted, as one run. */
function encryptRanges(plain: Uint8Array, starts: number[], length = 16): Uint8Array {
  const encrypted = plain.slice();
  const blocks = starts.flatMap((start) => [...plain.subarray(start, start + length)]);
  const cipher = encrypt(Uint8Array.from(blocks), false);
  starts.forEach((start, i) => {
    encrypted.set(cipher.subarray(i * length, (i + 1) * length), start);
  });
  return encrypted;
}

const createSampleDecrypter = () => new SampleAesDecrypter(new Logger(), settings(), { key, iv });
const times = { dts: 0, pts: 0, originDTS: 0, originPTS: 0 };

test("decrypts whole blocks of AAC frames behind their start", () => {
  const frames = [counting(31), counting(40), counting(300)];
  const encrypted = [
    frames[0],
    encryptRanges(frames[1], [16]),
    encryptRanges(frames[2], [16], 272),
  ];
  const samples: AudioSample[] = encrypted.map((unit) => ({ unit: unit.slice(), ...times }));
  createSampleDecrypter().decryptAacSamples(samples);
  expect(samples.map(({ unit }) => unit)).toEqual(frames);
});

test("decrypts one block in ten of H.264 slices, beneath the emulation prevention", () => {
  // Runs of zeros need emulation prevention in the clear slice, and the cipher elsewhere.
  const slice = (type: number, length: number) => {
    const bytes = Uint8Array.from({ length }, (_, i) => (i % 11 < 3 ? 0 : i));
    bytes[0] = type;
    return bytes;
  };
  const cases: [type: number, length: number, encryptedBlocks: number[]][] = [
    [5, 48, []],
    [5, 49, [32]],
    [1, 208, [32]],
    [1, 209, [32, 192]],
    [1, 5000, Array.from({ length: 32 }, (_, i) => 32 + 160 * i).filter((at) => at < 4984)],
    [6, 209, []],
  ];
  const clear = cases.map(([type, length]) => withEmulationPrevention(slice(type, length)));
  const units = cases.map(([type, length, starts]) => ({
    type,
    data: withEmulationPrevention(encryptRanges(slice(type, length), starts)),
  }));
  const size = units.reduce((sum, { data }) => sum + data.length, 0);
  const sample: VideoSample = { ...times, units, size, cts: 0, key: true };
  createSampleDecrypter().decryptAvcSamples([sample]);
  expect(units.map(({ data }) => data)).toEqual(clear);
  expect(sample.size).toBe(clear.reduce((sum, { length }) => sum + length, 0));
});
