import { expect, test } from "vitest";
import { makeMedia } from "#testing";
import { readMediaFacts } from "./media-facts.ts";
import { makeWaveform } from "./overview.ts";

test("the waveform of a sound that begins after its film lies under what is heard", async () => {
  const film = await makeMedia("late-sound.mp4", [
    ...["-f", "lavfi", "-i", "color=red:s=64x64:r=25:d=4"],
    ...["-itsoffset", "2", "-f", "lavfi", "-i", "sine=duration=1"],
  ]);
  const signal = new AbortController().signal;
  const { left, duration } = await makeWaveform(film, await readMediaFacts(film), signal);
  expect((left.findIndex((loudness) => loudness > 0.05) * duration) / left.length).toBeCloseTo(
    2,
    1,
  );
});

test("a sound with a hole of hours is no longer than its film", async () => {
  const film = await makeMedia("hole.mkv", [
    ...["-f", "lavfi", "-i", "color=red:s=64x64:r=25:d=1", "-f", "lavfi", "-i", "sine=duration=1"],
    ...["-bsf:a", "setts=ts=TS+100000000*floor(N/30)"],
  ]);
  await expect(readMediaFacts(film)).rejects.toThrow("can't be read");
  // The file may also tell less than it holds.
  const facts = { width: 64, height: 64, duration: 1, frameRate: 25, hasSound: true };
  const { duration } = await makeWaveform(film, facts, new AbortController().signal);
  expect(duration).toBeLessThan(1.1);
});
