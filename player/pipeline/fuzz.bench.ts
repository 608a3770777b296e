/**
 * Feeds thousands of damaged copies of test media to the pipeline, and reports exceptions, hangs
 * and excessive memory with the seed of the copy. `npm run bench -- fuzz film.ts 17` repeats one.
 */

import { fork } from "node:child_process";
import { once } from "node:events";
import { readFileSync } from "node:fs";
import { basename, extname } from "node:path";
import { fileURLToPath } from "node:url";
import { ErrorDetails, KEvents } from "#player/base";
import { damagedCopy } from "#player/testing/damage";
import { createInlineFeeder } from "#player/testing/feeder";
import { makeMedia } from "#testing";

const COPIES = 2000;
const HANG_MS = 5000;

const video = ["-f", "lavfi", "-i", "testsrc2=s=160x90:r=25:d=2"];
const audio = ["-f", "lavfi", "-i", "sine=frequency=440:sample_rate=48000:duration=2"];
const h264 = ["-c:v", "libx264", "-g", "25", "-pix_fmt", "yuv420p"];
const hevc = ["-c:v", "libx265", "-x265-params", "log-level=none"];
const av1 = ["-c:v", "libaom-av1", "-cpu-used", "8"];
const aac = ["-c:a", "aac"];
const indexFirst = ["-movflags", "+faststart"];
const fragmented = ["-movflags", "frag_keyframe+empty_moov+default_base_moof"];

const media: Record<string, string[]> = {
  "film.mp4": [...video, ...audio, ...h264, ...aac, ...indexFirst],
  "film-index-last.mp4": [...video, ...audio, ...h264, ...aac],
  "film-fragmented.mp4": [...video, ...audio, ...h264, ...aac, ...fragmented],
  "film-hevc.mp4": [...video, ...audio, ...hevc, ...aac, ...indexFirst],
  "film-av1-opus.mp4": [...video, ...audio, ...av1, "-c:a", "libopus", ...indexFirst],
  "tone.mp4": [...audio, "-c:a", "libmp3lame", ...indexFirst],
  "film.ts": [...video, ...audio, ...h264, ...aac],
  "film-hevc-mp3.ts": [...video, ...audio, ...hevc, "-c:a", "libmp3lame"],
  "film.flv": [...video, ...audio, ...h264, ...aac],
  "film.ivf": [...video, ...av1],
  "film.h264": [...video, ...h264],
  "film.h265": [...video, ...hevc],
};

/** What one damaged copy led to. */
interface Outcome {
  seed: number;
  ms: number;
  memory: number;
  /** An exception that left the pipeline. */
  thrown?: string;
  /** Exceptions that were caught at its border. */
  caught: string[];
}

function feedDamaged(file: Uint8Array, name: string, seed: number): Outcome {
  const copy = damagedCopy(file, seed);
  const pieceSize = [undefined, 100, 4096, 65536][seed % 4];
  const typeSupported = { hevc: seed % 3 > 0, mp3: true };
  const memoryBefore = memoryInUse();
  const start = performance.now();
  let thrown: string | undefined;
  const feeder = createInlineFeeder({ typeSupported, config: { logLevel: "none" } });
  try {
    feeder.load(copy, { pieceSize, transmuxData: { suffix: extname(name) } }).end();
  } catch (failure) {
    thrown = failure instanceof Error ? failure.stack : String(failure);
  }
  const errors = feeder.payloads(KEvents.ERROR);
  const caught = errors.filter(({ details }) => details === ErrorDetails.REMUX_ERROR);
  return {
    seed,
    ms: performance.now() - start,
    memory: memoryInUse() - memoryBefore,
    thrown,
    caught: caught.map(({ reason }) => reason),
  };
}

function memoryInUse(): number {
  const { heapUsed, arrayBuffers } = process.memoryUsage();
  return heapUsed + arrayBuffers;
}

/** Runs in a process of its own, which can be ended when a copy hangs. */
function feedAll(path: string, first: number): void {
  const file = readFileSync(path);
  for (let seed = first; seed < COPIES; seed++) {
    process.send?.(feedDamaged(file, basename(path), seed));
  }
  process.disconnect();
}

async function fuzz(path: string): Promise<void> {
  const faults = new Map<string, { count: number; seed: number }>();
  const addFault = (text: string, seed: number) => {
    const known = faults.get(text);
    if (known) known.count++;
    else faults.set(text, { count: 1, seed });
  };
  let slowest = { ms: 0, seed: 0 };
  let largest = { memory: 0, seed: 0 };
  for (let next = 0; next < COPIES; ) {
    const child = fork(fileURLToPath(import.meta.url), [path, String(next)]);
    let watch = setTimeout(() => child.kill("SIGKILL"), 4 * HANG_MS);
    child.on("message", (outcome: Outcome) => {
      clearTimeout(watch);
      watch = setTimeout(() => child.kill("SIGKILL"), HANG_MS);
      const { seed, thrown, caught } = outcome;
      next = seed + 1;
      if (outcome.ms > slowest.ms) slowest = outcome;
      if (outcome.memory > largest.memory) largest = outcome;
      if (thrown) addFault(`thrown: ${thrown}`, seed);
      for (const reason of caught) addFault(`caught: ${reason.replaceAll(/\d+/g, "N")}`, seed);
    });
    const [code] = await once(child, "exit");
    clearTimeout(watch);
    if (code !== 0) addFault("hung or out of memory", next++);
  }
  console.log(
    `${basename(path)}: ${COPIES} copies, the slowest ${slowest.ms.toFixed(0)} ms (seed`,
    `${slowest.seed}), the largest ${(largest.memory / 1e6).toFixed(0)} MB (seed ${largest.seed})`,
  );
  for (const [text, { count, seed }] of faults) {
    console.log(`  ${count} times, first with seed ${seed}: ${text}`);
  }
}

const [name = "", seed] = process.argv.slice(2);
if (process.send) {
  feedAll(name, Number(seed));
} else {
  for (const [file, recipe] of Object.entries(media)) {
    if (!file.startsWith(name)) continue;
    const path = await makeMedia(file, recipe);
    if (seed) console.log(feedDamaged(readFileSync(path), file, Number(seed)));
    else await fuzz(path);
  }
}
