/*
 * Makes short films with odd shapes or odd timing and checks the thumbnails and the waveform that
 * one run of ffmpeg gives for them. Facts are read from the film first and then handed on, except
 * where a test sets the duration itself. Positions in the waveform are turned into seconds to
 * compare them with what is heard.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { makeClip, makeMedia, readFrames, secondOfColour } from "#testing";
import { type MediaFacts, readMediaFacts } from "./media-facts.ts";
import { makeOverview } from "./overview.ts";
import { probe } from "./probe.ts";

async function overviewOf(film: string, facts: MediaFacts) {
  // The sheets are whatever the folder holds afterwards, so each overview needs an empty one,
  // apart from the film.
  const folder = mkdtempSync(join(tmpdir(), "overview-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const { signal } = new AbortController();
  return makeOverview(film, facts, { signal, folder });
}

test("the thumbnails of a strip fit onto a sheet", async () => {
  const strip = ["-f", "lavfi", "-i", "color=red:s=2000x2:r=25:d=0.2", "-pix_fmt", "yuv420p"];
  const film = await makeMedia("flat.mp4", strip);
  const { pictures } = await overviewOf(film, await readMediaFacts(film));
  // The width decides the scale: 384 / 2000 is 0.192, which would leave a height of 0.384. It has
  // to come out as 2, since a picture can't be 0 high.
  expect(pictures).toMatchObject({ unitWidth: 384, unitHeight: 2 });
});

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
  const { waveform } = await overviewOf(film, await readMediaFacts(film));
  const { left, duration } = waveform;
  // A piece lasts 160 / 8000 = 0.02 s, so a sound that begins at 2 s is first loud near piece 100.
  expect((left.findIndex((loudness) => loudness > 0.05) * duration) / left.length).toBeCloseTo(
    2,
    1,
  );
});

test("a film whose pictures begin late shows the first one until then, and its sound is whole", async () => {
  const film = ["-i", await makeClip("film.mp4")];
  // Pictures come from the input that is 5 s late, sound from the one that isn't.
  const tracks = ["-map", "1:v", "-map", "0:a", "-t", "10", "-c", "copy"];
  const late = await makeMedia("late-pictures.mp4", [
    ...film,
    "-itsoffset",
    "5",
    ...film,
    ...tracks,
  ]);
  const { pictures, waveform } = await overviewOf(late, await readMediaFacts(late));
  const [sheet = ""] = pictures.sheets;
  const [colourAt] = await readFrames(sheet, { width: pictures.column, height: 1 });
  const seconds = Array.from({ length: pictures.column }, (_, column) =>
    secondOfColour(...(colourAt?.((100 * column) / pictures.column, 0) ?? [0, 0, 0])),
  );
  const interval = pictures.intervalTime / 1000;
  // Ten seconds fill one sheet of 20 pictures, about 0.5 s apart. Column 13 lies at 6.5 s and
  // shows second 1 of the moved film; columns before 5 s are held at second 0.
  expect(seconds).toEqual(
    seconds.map((_, column) => Math.max(0, Math.floor(column * interval - 5))),
  );
  // Three pieces are 0.06 s. Sound that waited for the pictures would begin near piece 250.
  expect(waveform.left.findIndex((loudness) => loudness > 0.05)).toBeLessThan(3);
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
  // The probe below finds a picture in the same file, so it is the length that gets it refused
  // here.
  await expect(readMediaFacts(film)).rejects.toThrow("can't be read");
  // The file may also tell less than it holds.
  const { picture, channels, ...file } = await probe(film);
  if (!picture) throw new Error("The film has no pictures");
  // The duration has to stand behind the spread facts to replace the one that was read. It becomes
  // the `-t` that keeps ffmpeg from reading past the hole.
  const facts = { ...file, ...picture, duration: 1, hasSound: channels > 0 };
  const { waveform } = await overviewOf(film, facts);
  expect(waveform.duration).toBeLessThan(1.1);
});
