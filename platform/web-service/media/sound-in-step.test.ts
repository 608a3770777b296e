/*
 * Joins twelve copies of a short part without encoding and checks that the click in each is heard
 * half a second after that part's pictures begin. The same film goes through the export's reader
 * and through the light copy, and both are measured against the key pictures that ffprobe lists.
 * It also checks that such films, in three containers, aren't handed to the page as they are.
 */
import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { makeClip, makeMedia, readSamples } from "#testing";
import { SAMPLE_RATE, SoundReader } from "../render/sound-reader.ts";
import { canPagePlay, makeLightCopy } from "./light-copy.ts";
import { readMediaFacts } from "./media-facts.ts";

/** Where the parts of a film begin, which each start with its only key picture. */
function startsOf(film: string): number[] {
  const entries = [
    "-select_streams",
    "v",
    "-show_entries",
    "packet=pts_time,flags",
    "-of",
    "csv=p=0",
  ];
  // A line reads like "1.04,K__": the K marks a key picture, and parsing stops at the comma. The
  // filter also drops the empty last line.
  return execFileSync("ffprobe", ["-v", "error", ...entries, film], { encoding: "utf8" })
    .split("\n")
    .filter((line) => line.includes("K"))
    .map(Number.parseFloat);
}

test("films joined without encoding sound in step, in exports and in the preview", async () => {
  // The last samples of each part don't end with its pictures. A click lies half a second behind its start.
  const click = "if(between(t,0.5,0.505),0.8*sin(2*PI*1000*(t-0.5)),0)";
  // Sound is 0.02 s longer than the pictures, so an error that adds up from part to part would
  // show in the later ones.
  const part = await makeMedia("part.mp4", [
    "-f",
    "lavfi",
    "-i",
    "color=black:s=64x64:r=25:d=1.04",
    "-f",
    "lavfi",
    "-i",
    `aevalsrc='${click}':s=48000:d=1.06`,
    "-c:v",
    "libx264",
    "-c:a",
    "aac",
  ]);
  // Looping 11 times plays the part 12 times in all.
  const film = await makeMedia("joined.mp4", ["-stream_loop", "11", "-i", part, "-c", "copy"]);
  const matroska = await makeMedia("joined.mkv", ["-i", film, "-c", "copy"]);
  const fragments = ["-movflags", "+frag_keyframe+empty_moov+delay_moov"];
  const live = await makeMedia("joined-live.mp4", ["-i", film, "-c", "copy", ...fragments]);
  // A clip that isn't joined has to stay playable, or refusing every film would pass as well.
  const whole = await makeMedia("whole.mkv", ["-i", await makeClip("film.mp4"), "-c", "copy"]);
  // Browsers would play them without the holes in their sound.
  const arePlayed = [film, matroska, live, whole].map(async (path) =>
    canPagePlay(path, await readMediaFacts(path)),
  );
  expect(await Promise.all(arePlayed)).toEqual([false, false, false, true]);
  const folder = mkdtempSync(join(tmpdir(), "in-step-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const { signal } = new AbortController();
  const copy = join(folder, "copy.mp4");
  await makeLightCopy(film, copy, await readMediaFacts(film), { signal, report() {} });
  const reader = new SoundReader(
    { path: film, start: 0, firstPicture: 0, channels: 1, speed: 1 },
    0,
    signal,
  );
  const sounds = {
    export: await reader.read(0, 12 * SAMPLE_RATE),
    preview: await readSamples(copy),
  };

  const starts = startsOf(film);
  expect(starts).toHaveLength(12);
  for (const [name, samples] of Object.entries(sounds)) {
    // The last part is left out: it begins near 11.44 s, and the export is read for 12 s only.
    const late = starts.slice(0, 11).map((start) => {
      // The search begins 0.1 s before the click is due, well behind the click of the part before.
      // For a part at 1.04 s it starts at 1.44 and should hit at 1.54.
      const near = Math.round((start + 0.4) * SAMPLE_RATE);
      const heard = samples.subarray(near).findIndex((sample) => Math.abs(sample) > 0.15);
      // The index counts from `near`, which is added back. Where no click is found, -1 gives a
      // value near -0.1, which fails the limit below.
      return (near + heard) / SAMPLE_RATE - start - 0.5;
    });
    // Early clicks count as much as late ones, and the worst part decides.
    expect(Math.max(...late.map(Math.abs)), name).toBeLessThan(0.002);
  }
});
