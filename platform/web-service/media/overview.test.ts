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
