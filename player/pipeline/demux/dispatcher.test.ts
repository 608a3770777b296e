import { createCipheriv } from "node:crypto";
import { beforeEach, expect, test } from "vitest";
import { Logger, LogLevel } from "#logging";
import { concatBytes, DemuxerType, EngineEmitter, KEvents } from "#player/base";
import type { Demuxer } from "../contracts.ts";
import type { PipelineEvents } from "../records/payloads.ts";
import type { MuxPush } from "../records/settings.ts";
import { DemuxerInline } from "./dispatcher.ts";

/** What the demuxer was told, in order: resets by name, appended data by its length and flags. */
let calls: string[];
let received: Uint8Array[];
let events: { event: string }[];

/** Takes sources that begin with 1. */
class RecordingDemuxer implements Demuxer {
  static readonly probeSize = 752;
  static probe = (bytes: Uint8Array) => bytes[0] === 1;
  readonly minChunkSize = 188;
  append(data: Uint8Array, _: number, contiguous: boolean, __: boolean, fragEnd: boolean) {
    if (data.includes(255)) throw new Error("broken data");
    calls.push(`${data.length}${contiguous ? " contiguous" : ""}${fragEnd ? " end" : ""}`);
    received.push(data);
  }
  resetInitSegment = () => calls.push("reset");
  resetTimeStamp = () => calls.push("reset time");
  flush = () => calls.push("flush");
  updateConfig() {}
  destroy() {}
}

function createDispatcher(enableSoftwareAES = true) {
  const emitter = new EngineEmitter<PipelineEvents>();
  for (const event of [KEvents.ERROR, KEvents.DEMUXER_DETECTED, KEvents.LOAD_END] as const) {
    emitter.on(event, (payload) => events.push({ event, ...payload }));
  }
  const logger = new Logger().setLevel(LogLevel.NONE);
  const config = { enableSoftwareAES, maxAudioFramesDrift: 5, maxRemuxBufferSec: 30 };
  const dispatcher = new DemuxerInline(emitter, {}, config, "", logger, [
    { type: DemuxerType.TS, demuxer: RecordingDemuxer },
  ]);
  const push = (data: Uint8Array | number, options: Partial<MuxPush> = {}) =>
    dispatcher.pushMuxData(
      typeof data === "number" ? new Uint8Array(data).fill(1) : data,
      options.decryptdata ?? null,
      null,
      0,
      options.contiguous ?? true,
      options.trackSwitch ?? false,
      options.discontinuity ?? false,
      true,
      options.fragEnd ?? false,
      options.transmuxData ?? { remuxId: 1, progress: true },
    );
  return { dispatcher, push };
}

beforeEach(() => {
  calls = [];
  received = [];
  events = [];
});

test("gathers pieces until they suffice for the probe, then to whole chunks", () => {
  const { push } = createDispatcher();
  for (let i = 0; i < 10; i++) push(100);
  push(1000);
  push(0, { fragEnd: true });
  push(0, { fragEnd: true });
  push(5, { fragEnd: true });
  expect(calls).toEqual([
    "752 contiguous",
    "188 contiguous",
    "188 contiguous",
    "752 contiguous",
    "120 contiguous end",
    "0 contiguous end",
    "5 contiguous end",
  ]);
  expect(events).toEqual([{ event: "demuxerDetected", type: "ts" }]);
});

test.each([
  ["a source that comes whole", { fragEnd: false, transmuxData: { remuxId: 1 } }],
  ["the end of a fragment", { fragEnd: true }],
])("%s doesn't wait", (_, options) => {
  const source = Uint8Array.of(1, 2, 3);
  createDispatcher().push(source, options);
  expect(received[0]).toBe(source);
});

test("bytes held back keep the flags of the first push among them", () => {
  const { push } = createDispatcher();
  push(100, { contiguous: false, discontinuity: true });
  push(600);
  push(100);
  expect(calls).toEqual(["reset", "reset time", "752"]);
});

test("a reset voids held bytes with their flags, but not a reset that is still due", () => {
  const { push } = createDispatcher();
  push(100, { contiguous: false, discontinuity: true });
  push(752, { trackSwitch: true });
  expect(calls).toEqual(["reset", "reset time", "752 contiguous"]);
});

test("goes on after bytes of no known kind and after a demuxer's failure", () => {
  const { dispatcher, push } = createDispatcher();
  const fatal = { event: "error", type: "muxError", fatal: true };
  push(new Uint8Array(5 * 752), { trackSwitch: true });
  push(752);
  push(new Uint8Array(188).fill(255));
  push(188);
  dispatcher.end();
  expect(calls).toEqual(["reset", "752 contiguous", "188 contiguous"]);
  expect(events).toMatchObject([
    { ...fatal, details: 305, reason: "no demux matching with content found" },
    { event: "demuxerDetected" },
    { ...fatal, details: 302, reason: "broken data" },
    { event: "loadEnd" },
  ]);
});

/** A fragment of this length, and the same encrypted with padding. */
function encryptedFragment(length: number) {
  const plain = Uint8Array.from({ length }, (_, i) => (i === 0 ? 1 : i % 16));
  const key = Uint8Array.from({ length: 16 }, (_, i) => length + i);
  const iv = key.toReversed();
  const cipher = createCipheriv("aes-128-cbc", key, iv);
  const encrypted = new Uint8Array(concatBytes([cipher.update(plain), cipher.final()]));
  return { plain, encrypted, decryptdata: { method: "AES-128", key, iv } };
}

test.each([true, false])(
  "decrypts fragments whole or in pieces, software: %s",
  async (software) => {
    const { dispatcher, push } = createDispatcher(software);
    const fragments = [9000, 1600, 801, 900, 5].map(encryptedFragment);
    const pieceSizes = [9008, 100, 7, 4096, 16];
    fragments.forEach(({ encrypted, decryptdata }, i) => {
      const size = pieceSizes[i];
      for (let at = 0; at < encrypted.length; at += size) {
        const isLast = at + size >= encrypted.length;
        push(encrypted.subarray(at, at + size), { decryptdata, fragEnd: isLast && size > 7 });
      }
      if (size <= 7) push(0, { decryptdata, fragEnd: true });
    });
    push(188);
    dispatcher.end();
    await expect.poll(() => events.length).toBe(2);
    const plain = [...fragments.map((fragment) => fragment.plain), new Uint8Array(188).fill(1)];
    expect(concatBytes(received)).toEqual(concatBytes(plain));
    expect(calls.filter((call) => call.endsWith("end"))).toHaveLength(fragments.length);
    expect(events.at(-1)).toEqual({ event: "loadEnd" });
  },
);

test("a key that cannot be one is reported, and the next fragment decrypted", async () => {
  const { push } = createDispatcher(false);
  const { plain, encrypted, decryptdata } = encryptedFragment(100);
  push(encrypted, { decryptdata: { ...decryptdata, key: new Uint8Array(5) }, fragEnd: true });
  push(encrypted, { decryptdata, fragEnd: true });
  await expect.poll(() => received).toEqual([plain]);
  expect(events).toMatchObject([{ event: "error", details: 302 }, { event: "demuxerDetected" }]);
});

test("an encrypted fragment that breaks off leaves nothing to the next", () => {
  const { push } = createDispatcher();
  const [broken, next] = [2000, 3000].map(encryptedFragment);
  push(broken.encrypted.subarray(0, 1001), broken);
  received = [];
  push(next.encrypted, { ...next, trackSwitch: true, fragEnd: true });
  expect(received).toEqual([next.plain]);
});
