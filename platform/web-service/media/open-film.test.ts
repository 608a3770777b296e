/*
 * Builds films whose sound and pictures begin at different moments and checks that they are shown
 * and heard at the right second. Pictures are judged by colour, which tells the second of the test
 * film, and sound by the first sample above a threshold. Each check probes the film first, since
 * the readers need its start and first picture to place a time. The sound is compared across
 * captions, light copy and export, so that none of them drifts from the others.
 */
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { makeClip, makeMedia, readSamples, secondOfColour } from "#testing";
import { FilmReader } from "../render/film-reader.ts";
import { SAMPLE_RATE, SoundReader } from "../render/sound-reader.ts";
import { readSound, SAMPLE_RATE as SPEECH_RATE } from "../speech/sound.ts";
import { makeLightCopy } from "./light-copy.ts";
import { readMediaFacts } from "./media-facts.ts";
import { probe } from "./probe.ts";

const { signal } = new AbortController();

/** The seconds of the test film that an export shows at these times. */
async function secondsShown(path: string, times: number[]): Promise<number[]> {
  const { picture, start, firstPicture } = await probe(path);
  if (!picture) throw new Error("The film has no pictures");
  // A single pixel is enough, because the colour of the whole picture tells its second.
  const source = { ...picture, path, start, firstPicture, size: { width: 1, height: 1 } };
  // Every time gets a reader of its own that begins there, so each answer tests opening the film
  // at that second, not reading on from an earlier one.
  const seen = times.map(async (time) => {
    const reader = new FilmReader(source, time, signal);
    const { data } = await reader.at(time);
    reader.stop();
    return secondOfColour(data[0] ?? 0, data[1] ?? 0, data[2] ?? 0);
  });
  // The readers run side by side, yet the results keep the order of `times`.
  return Promise.all(seen);
}

/** When a sound is first heard, in seconds. */
const onset = (samples: ArrayLike<number>, rate: number, loud = 0.05) =>
  Array.from(samples).findIndex((sample) => Math.abs(sample) > loud) / rate;

/**
 * The first sample returned belongs to the second `from`, so an onset found in it counts from
 * there and not from the start of the film.
 */
async function exportedSound(path: string, from: number): Promise<Float32Array> {
  const { start, firstPicture } = await probe(path);
  const reader = new SoundReader(
    { path, start, firstPicture, channels: 1, speed: 1 },
    from,
    signal,
  );
  const samples = await reader.read(from, 4 * SAMPLE_RATE);
  reader.stop();
  return samples;
}

test.each(["mp4", "mkv"])(
  "what a page shows and plays late of an %s film is late in exports too",
  async (format) => {
    const shifted = ["-i", await makeClip("film.mp4"), "-c", "copy", "-output_ts_offset", "0.15"];
    const path = await makeMedia(`late.${format}`, shifted);
    // Everything is moved by 0.15 s, which is below the wait that `probe` ignores, so times still
    // count from 0. Second 1 therefore begins at 1.15: 1.1 shows second 0 and 1.2 shows second 1.
    // At 0 nothing has begun, and the first picture stands in.
    expect(await secondsShown(path, [0, 1.1, 1.2, 5.1])).toEqual([0, 0, 1, 4]);
    // One digit allows 0.05 s either way, so sound that begins at once would fail.
    expect(onset(await exportedSound(path, 0), SAMPLE_RATE)).toBeCloseTo(0.15, 1);
  },
);

test.each(
  ["mp4", "mkv", "ts", "flv"].flatMap((format) => [
    // As a film is cut without encoding: its pictures begin with the next key picture.
    { format, which: "begins before", shift: -0.3, options: ["-ss", "0.3"] },
    { format, which: "begins after", shift: 2, options: ["-map", "0:v", "-map", "1:a"] },
  ]),
)(
  "all sound of a film in $format is there and in step where it $which the pictures",
  async ({ format, which, shift, options }) => {
    const spoken = await makeClip("spoken.mp4");
    // The offset holds only for the input behind it: the second copy of the film runs 2 s late,
    // the first one is unmoved.
    const twice = ["-i", spoken, "-itsoffset", "2", "-i", spoken];
    const path = await makeMedia(`${which}.${format}`, [
      ...twice,
      ...options,
      "-t",
      "4",
      "-c",
      "copy",
    ]);
    const folder = mkdtempSync(join(tmpdir(), "open-film-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));

    const facts = await readMediaFacts(path);
    const { path: speech } = await readSound({ path, ...facts }, folder, signal);
    const copy = join(folder, "copy.mp4");
    await makeLightCopy(path, copy, facts, { signal, report() {} });
    const bytes = readFileSync(speech);
    // Two bytes make one sample, so the view has half as many elements as the file has bytes.
    const forWords = new Int16Array(bytes.buffer, bytes.byteOffset, bytes.length / 2);
    // These samples are whole numbers of 16 bits, so the threshold of 0.05 is scaled to about
    // 1638. The cut export begins at 0.1 s, which is added back to compare it with the others.
    const heard = {
      captions: onset(forWords, SPEECH_RATE, 0.05 * 2 ** 15),
      "light copy": onset(await readSamples(copy), SAMPLE_RATE),
      export: onset(await exportedSound(path, 0), SAMPLE_RATE),
      "cut export": 0.1 + onset(await exportedSound(path, 0.1), SAMPLE_RATE),
    };

    // The uncut clip gives the onset, and `shift` moves it: cutting 0.3 s off the front makes it
    // earlier, taking the sound from the late input makes it 2 s later.
    const expected = shift + onset(await readSamples(spoken), SAMPLE_RATE);
    for (const [name, time] of Object.entries(heard)) {
      // The time of a stream begins with its first whole packet.
      expect(Math.abs(time - expected), `${name}: ${time}`).toBeLessThan(0.025);
    }
  },
);

test.each(["ts", "flv"])(
  "a stream in %s shows the right pictures as it was recorded",
  async (format) => {
    const film = await makeClip("film-sparse.mp4");
    const stream = await makeMedia(`sparse.${format}`, ["-i", film, "-c", "copy"]);
    // For these containers `probe` takes the start that the file tells, whatever it is, so 0 is
    // still the first picture and each time shows its own whole second.
    expect(await secondsShown(stream, [0, 0.5, 3.5, 7.5, 9.5])).toEqual([0, 0, 3, 7, 9]);
  },
);
