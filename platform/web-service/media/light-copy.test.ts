/*
 * Asks canPagePlay about real files, with the facts read from the same file. Each film departs
 * from a playable clip in one trait: the count of descriptions in a track, the time at which its
 * sound begins, or the time at which the whole begins. Patched films lie in a temporary folder
 * that goes after the last test.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { makeClip, makeMedia } from "#testing";
import { canPagePlay } from "./light-copy.ts";
import { readMediaFacts } from "./media-facts.ts";

const folder = mkdtempSync(join(tmpdir(), "light-copy-"));
afterAll(() => rmSync(folder, { recursive: true }));

/** Says of one of its tracks, in the order of the file, that it has two descriptions. */
async function withTwoDescriptions(track: number): Promise<string> {
  const film = readFileSync(await makeClip("film.mp4"));
  let at = -1;
  // Tracks are told apart by the order of their "stsd" boxes, so each search begins one byte after
  // the last find; for track 1 it runs twice.
  for (let i = 0; i <= track; i++) at = film.indexOf("stsd", at + 1);
  // Four bytes of name, then four of version and flags, come before the count. Only this number is
  // overwritten: the file keeps its length, and every offset in it still holds.
  film.writeUInt32BE(2, at + 8);
  const path = join(folder, `${track}.mp4`);
  writeFileSync(path, film);
  return path;
}

const isPlayed = async (film: string) => canPagePlay(film, await readMediaFacts(film));

test("pages play films whose pictures have one description", async () => {
  expect(await isPlayed(await makeClip("film.mp4"))).toBe(true);
  expect(await isPlayed(await makeClip("film-vp9.mp4"))).toBe(true);
  expect(await isPlayed(await withTwoDescriptions(0))).toBe(false);
  // Track 1 is the sound. The count matters only in a track with a "vmhd" box, which pictures
  // have.
  expect(await isPlayed(await withTwoDescriptions(1))).toBe(true);
});

test("pages leave out what H.264 in Matroska shows before its sound", async () => {
  const film = ["-i", await makeClip("film.mp4")];
  // Pictures come from the first input and sound from the second, the same film put 7 seconds
  // later.
  const tracks = ["-map", "0:v", "-map", "1:a", "-c", "copy"];
  // Later than what is read of a film at first.
  const late = await makeMedia("late-sound.mkv", [...film, "-itsoffset", "7", ...film, ...tracks]);
  expect(await isPlayed(late)).toBe(false);
  const other = await makeMedia("late-sound.mp4", [...film, "-itsoffset", "7", ...film, ...tracks]);
  expect(await isPlayed(other)).toBe(true);
});

test.each([
  { name: "whole", options: [] },
  { name: "in fragments", options: ["-movflags", "+frag_keyframe+empty_moov+delay_moov"] },
])(
  "a part of a live stream counts its times from its own start, and pages don't play it, $name",
  async ({ name, options }) => {
    const shifted = ["-i", await makeClip("film.mp4"), "-c", "copy", "-output_ts_offset", "20"];
    const part = await makeMedia(`late ${name}.mp4`, [...shifted, ...options]);
    expect((await readMediaFacts(part)).duration).toBeCloseTo(10, 1);
    // The duration stays at 10 seconds, but canPagePlay demands a start of exactly 0.
    expect(await isPlayed(part)).toBe(false);
  },
);
