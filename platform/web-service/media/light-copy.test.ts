import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { makeClip } from "#testing";
import { canPagePlay } from "./light-copy.ts";

const folder = mkdtempSync(join(tmpdir(), "light-copy-"));
afterAll(() => rmSync(folder, { recursive: true }));

/** Says of one of its tracks, in the order of the file, that it has two descriptions. */
async function withTwoDescriptions(track: number): Promise<string> {
  const film = readFileSync(await makeClip("film.mp4"));
  let at = -1;
  for (let i = 0; i <= track; i++) at = film.indexOf("stsd", at + 1);
  film.writeUInt32BE(2, at + 8);
  const path = join(folder, `${track}.mp4`);
  writeFileSync(path, film);
  return path;
}

test("pages play films whose pictures have one description", async () => {
  expect(await canPagePlay(await makeClip("film.mp4"))).toBe(true);
  expect(await canPagePlay(await makeClip("film-vp9.mp4"))).toBe(true);
  expect(await canPagePlay(await withTwoDescriptions(0))).toBe(false);
  expect(await canPagePlay(await withTwoDescriptions(1))).toBe(true);
});
