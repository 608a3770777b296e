/**
 * Decodes a film of 1280 by 720 on one core, and says how many pictures a second it comes to. The film
 * needs 25. Processor time is what counts: the clock also runs while others use the machine.
 */

import { readFileSync } from "node:fs";
import { DefaultLogger, LogLevel } from "#logging";
import { EngineEmitter, KEvents } from "#player/base";
import { readLibrary } from "#player/testing/decoder-libraries";
import { createInlineFeeder } from "#player/testing/feeder";
import { makeMedia } from "#testing";
import type { DecoderAdapter, DecoderEvents } from "./contracts.ts";
import { De265Wrapper } from "./decoder/adapters/de265-wrapper.ts";
import { Vq265Wrapper } from "./decoder/adapters/vq265-wrapper.ts";
import { copyPlanes } from "./decoder/plane-copy.ts";

const NEEDED = 25;
const SECONDS = 10;

DefaultLogger.setLevel(LogLevel.NONE);

const makeFilm = (name: string, pixels: string) =>
  makeMedia(name, [
    "-f",
    "lavfi",
    "-i",
    `mandelbrot=s=1280x720:r=25,noise=alls=12:allf=t`,
    "-t",
    `${SECONDS}`,
    "-pix_fmt",
    pixels,
    "-c:v",
    "libx265",
    "-preset",
    "fast",
    "-b:v",
    "5M",
    "-x265-params",
    "log-level=error",
    "-tag:v",
    "hvc1",
  ]);

/**
 * Runs the whole film through one adapter and returns pictures per second of processor time.
 * Reading the film and starting the library come before the first reading of `cpuUsage`, so
 * neither counts.
 */
async function measure(kind: "tz265" | "h265", film: string, isSimd: boolean): Promise<number> {
  const feeder = createInlineFeeder({ typeSupported: { hevc: false } });
  feeder.load(new Uint8Array(readFileSync(film))).end();
  const payloads = feeder.payloads(KEvents.RAW_DATA);
  const emitter = new EngineEmitter<DecoderEvents>();
  let pictures = 0;
  emitter.on(KEvents.DECODER_FRAME, ({ frame }) => {
    // The copy is part of the measured cost, as `VideoDecInline` makes one for each picture too.
    copyPlanes(frame);
    pictures++;
  });
  const Adapter = kind === "tz265" ? Vq265Wrapper : De265Wrapper;
  const adapter: DecoderAdapter = new Adapter(DefaultLogger, emitter);
  await adapter.init(readLibrary(kind, isSimd), isSimd, 1);
  const start = process.cpuUsage();
  for (const { units, pts } of payloads.flatMap(({ samples }) => samples)) {
    adapter.pushNalus(units, pts * 1000);
    // One access unit may bring no picture or several, so this asks until a call leaves the count
    // unchanged. Starting at -1 ensures at least one call: with 7 pictures out, a call that brings
    // the eighth leads to another, and if that brings none the loop ends.
    for (let before = -1; before !== pictures; ) {
      before = pictures;
      adapter.nextFrame();
    }
  }
  const { user, system } = process.cpuUsage(start);
  adapter.free();
  // `cpuUsage` counts in microseconds: 250 pictures in 4,000,000 of them make 62.5 a second.
  return pictures / ((user + system) / 1_000_000);
}

const film = await makeFilm("bench-hevc.mp4", "yuv420p");
const deepFilm = await makeFilm("bench-hevc-10bit.mp4", "yuv420p10le");
/**
 * The runs are awaited one after another, because processor time is that of the whole process and
 * overlapping runs would be charged for each other.
 */
const results = [
  { film: "8 bits", build: "plain", rate: await measure("tz265", film, false) },
  { film: "8 bits", build: "SIMD", rate: await measure("tz265", film, true) },
  { film: "10 bits", build: "plain", rate: await measure("h265", deepFilm, false) },
  { film: "10 bits", build: "SIMD", rate: await measure("h265", deepFilm, true) },
];
console.table(
  results.map(({ rate, ...run }) => ({ ...run, "pictures a second": Math.round(rate) })),
);
// Compares the unrounded rate, so 24.6 fails although the table shows 25. The 10-bit runs are only
// reported.
if (results.some(({ film, rate }) => film === "8 bits" && rate < NEEDED)) {
  console.error(`A film needs ${NEEDED} pictures a second.`);
  process.exitCode = 1;
}
