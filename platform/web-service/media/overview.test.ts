import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { makeMedia } from "#testing";
import { type MediaFacts, readMediaFacts } from "./media-facts.ts";
import { makeOverview } from "./overview.ts";
import { probe } from "./probe.ts";

async function waveformOf(film: string, facts: MediaFacts) {
  const folder = mkdtempSync(join(tmpdir(), "overview-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const { signal } = new AbortController();
  return (await makeOverview(film, facts, { signal, folder })).waveform;
}

test("the waveform of a sound that begins after its film lies under what is heard", async () => {
  const film = await makeMedia("late-sound.mp4", [
    "-f",
    "lavfi",
    "-i",
    "color=red:s=64x64:r=25:d=4",
    "-itsoffset",
    "2",
    "-f",
    "lavfi",
    "-i",
    "sine=duration=1",
  ]);
  const { left, duration } = await waveformOf(film, await readMediaFacts(film));
  expect((left.findIndex((loudness) => loudness > 0.05) * duration) / left.length).toBeCloseTo(
    2,
    1,
  );
});

test("a sound with a hole of hours is no longer than its film", async () => {
  const film = await makeMedia("hole.mkv", [
    "-f",
    "lavfi",
    "-i",
    "color=red:s=64x64:r=25:d=1",
    "-f",
    "lavfi",
    "-i",
    "sine=duration=1",
    "-bsf:a",
    "setts=ts=TS+100000000*floor(N/30)",
  ]);
  await expect(readMediaFacts(film)).rejects.toThrow("can't be read");
  // The file may also tell less than it holds.
  const { picture, channels, ...file } = await probe(film);
  if (!picture) throw new Error("The film has no pictures");
  const facts = { ...file, ...picture, duration: 1, hasSound: channels > 0 };
  const { duration } = await waveformOf(film, facts);
  expect(duration).toBeLessThan(1.1);
});
