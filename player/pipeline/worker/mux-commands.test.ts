import { readFile } from "node:fs/promises";
import { afterEach, expect, test, vi } from "vitest";
import { KEvents } from "#player/base";
import { createInlineFeeder } from "#player/testing/feeder";
import { makeMedia } from "#testing";

afterEach(() => {
  vi.restoreAllMocks();
});

test.each(["raw.ts", "raw.mp4"])(
  "raw pictures of %s leave whole, and are not copied",
  async (name) => {
    const source = await makeMedia(name, [
      "-f",
      "lavfi",
      "-i",
      "testsrc2=s=160x90:r=25:d=2",
      "-f",
      "lavfi",
      "-i",
      "sine=frequency=440:duration=2",
      "-c:a",
      "aac",
      "-c:v",
      "libx265",
      "-x265-params",
      "log-level=none",
      "-movflags",
      "+faststart",
    ]);
    const stream = await readFile(await makeMedia("raw.h265", ["-i", source, "-c", "copy"]));
    const post = vi.spyOn(globalThis, "structuredClone");
    const feeder = createInlineFeeder({ typeSupported: { hevc: false } });
    feeder.push(await readFile(source), { pieceSize: 4096 }).end();

    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
    // A reply that can't hand over its buffers is posted a second time.
    expect(post).toHaveBeenCalledTimes(feeder.replies.length);
    const payloads = feeder.payloads(KEvents.RAW_DATA);
    const units = payloads.flatMap(({ samples }) => samples.flatMap((sample) => sample.units));
    const pictures = units.filter(({ type }) => type < 32);
    expect(pictures).toHaveLength(50);
    expect(pictures.every(({ data }) => stream.includes(Buffer.from(data)))).toBe(true);
  },
);
