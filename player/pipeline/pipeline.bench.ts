/**
 * Remuxes a film to fragmented MP4 in the pieces that a loader delivers, next to ffmpeg on the same
 * files. The time for each byte and the memory should not grow with the film. Processor time is
 * what counts: the clock also runs while others use the machine.
 */

import { spawnSync } from "node:child_process";
import { closeSync, openSync, readSync, statSync } from "node:fs";
import { KEvents } from "#player/base";
import { createInlineFeeder } from "#player/testing/feeder";
import { makeMedia } from "#testing";

const PIECE_SIZE = 64 * 1024;
const MEGABYTE = 1_000_000;

/** 16 Mbit/s: 2 MB a second. */
const film = await makeMedia("film-250mb.mp4", [
  "-f",
  "lavfi",
  "-i",
  "testsrc2=s=1280x720:r=25:d=125,noise=alls=24:allf=t",
  "-f",
  "lavfi",
  "-i",
  "sine=frequency=440:sample_rate=48000:duration=125",
  "-c:v",
  "libx264",
  "-preset",
  "veryfast",
  "-pix_fmt",
  "yuv420p",
  "-g",
  "50",
  "-b:v",
  "16M",
  "-minrate",
  "16M",
  "-maxrate",
  "16M",
  "-bufsize",
  "16M",
  "-c:a",
  "aac",
  "-b:a",
  "128k",
  "-movflags",
  "+faststart",
]);
const copyOf = (name: string, seconds: number) =>
  makeMedia(name, ["-t", String(seconds), "-i", film, "-c", "copy", "-movflags", "+faststart"]);

interface Time {
  /** Of the processor. */
  seconds: number;
  /** By the clock. */
  wait: number;
}

interface Run extends Time {
  /** Of buffers and objects, in MB. */
  peakMemory: number;
  written: number;
}

/** Received data doesn't come in cleared memory either. */
function createPiece(length: number): Uint8Array<ArrayBuffer> {
  const { buffer } = Buffer.allocUnsafeSlow(length);
  return new Uint8Array(buffer);
}

function remux(file: string): Run {
  const feeder = createInlineFeeder();
  const size = statSync(file).size;
  const input = openSync(file, "r");
  let peakMemory = 0;
  let written = 0;
  const start = performance.now();
  const startOfWork = process.cpuUsage();
  for (let at = 0; at < size; at += PIECE_SIZE) {
    const piece = createPiece(Math.min(PIECE_SIZE, size - at));
    readSync(input, piece);
    feeder.pushPiece(piece, {
      trackSwitch: at === 0,
      contiguous: at > 0,
      discontinuity: false,
      fragEnd: at + PIECE_SIZE >= size,
      transmuxData: { progress: true },
    });
    for (const { segments } of feeder.payloads(KEvents.PARSING_DATA)) {
      for (const { payload } of segments) written += payload.length;
    }
    feeder.replies.length = 0;
    if (at % (8 * MEGABYTE) < PIECE_SIZE) {
      const { heapUsed, arrayBuffers } = process.memoryUsage();
      peakMemory = Math.max(peakMemory, (heapUsed + arrayBuffers) / MEGABYTE);
    }
  }
  closeSync(input);
  const wait = (performance.now() - start) / 1000;
  const { user, system } = process.cpuUsage(startOfWork);
  return { seconds: (user + system) / MEGABYTE, wait, peakMemory, written };
}

function remuxWithFfmpeg(file: string): Time {
  const start = performance.now();
  // The shell tells the processor time of what it ran: two times of its own, then two of that.
  const { stdout } = spawnSync("sh", [
    "-c",
    '"$@"; times',
    "sh",
    "ffmpeg",
    "-v",
    "error",
    "-y",
    "-i",
    file,
    "-c",
    "copy",
    "-bsf:a",
    "aac_adtstoasc",
    "-f",
    "mp4",
    "-movflags",
    "frag_keyframe+empty_moov+default_base_moof",
    "/dev/null",
  ]);
  const wait = (performance.now() - start) / 1000;
  const times = Array.from(stdout.toString().matchAll(/(\d+)m([\d.]+)s/g));
  const [user, system] = times.slice(2).map(([, min, sec]) => 60 * Number(min) + Number(sec));
  return { seconds: user + system, wait };
}

/** The fastest of some runs: the first ones compile the code, and others use the machine. */
function best<Result extends Time>(run: () => Result): Result {
  const runs = Array.from({ length: 12 }, run);
  return runs.reduce((fastest, next) => (next.seconds < fastest.seconds ? next : fastest));
}

for (const container of ["ts", "mp4"]) {
  const files = [
    await copyOf(`film-250mb.${container}`, 125),
    await copyOf(`film-25mb.${container}`, 12.5),
  ];
  // Ours first: memory is slow for a while after another program was started.
  const ours = files.map((file) => best(() => remux(file)));
  files.forEach((file, i) => {
    const { seconds, wait, peakMemory, written } = ours[i];
    const ffmpeg = best(() => remuxWithFfmpeg(file));
    const size = statSync(file).size / MEGABYTE;
    console.log(
      `${container.padEnd(4)}${size.toFixed(0).padStart(4)} MB: ${seconds.toFixed(2)} s of work,`,
      `${((seconds / size) * 1000).toFixed(2)} ms a MB, ${(seconds / ffmpeg.seconds).toFixed(2)}`,
      `times ffmpeg's ${ffmpeg.seconds.toFixed(2)} s; by the clock ${wait.toFixed(2)} s and`,
      `${ffmpeg.wait.toFixed(2)} s; peak memory ${peakMemory.toFixed(0)} MB,`,
      `${(written / MEGABYTE).toFixed(0)} MB written`,
    );
  });
}
