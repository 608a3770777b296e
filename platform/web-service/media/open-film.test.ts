import { expect, test } from "vitest";
import { makeClip, makeMedia, secondOfColour } from "#testing";
import { FilmReader } from "../render/film-reader.ts";
import { SAMPLE_RATE, SoundReader } from "../render/sound-reader.ts";
import { probe } from "./probe.ts";

test.each(["mp4", "mkv"])(
  "what a page shows and plays late of an %s film is late in exports too",
  async (format) => {
    const shifted = ["-i", await makeClip("film.mp4"), "-c", "copy", "-output_ts_offset", "0.15"];
    const path = await makeMedia(`late.${format}`, shifted);
    const { picture, start } = await probe(path);
    if (!picture) throw new Error("The film has no pictures");
    const { signal } = new AbortController();

    const source = { ...picture, path, start, size: { width: 1, height: 1 } };
    const seen = [0, 1.1, 1.2, 5.1].map(async (time) => {
      const reader = new FilmReader(source, time, signal);
      const { data } = await reader.at(time);
      reader.stop();
      return secondOfColour(data[0] ?? 0, data[1] ?? 0, data[2] ?? 0);
    });
    expect(await Promise.all(seen)).toEqual([0, 0, 1, 4]);

    const sound = new SoundReader({ path, start, channels: 1, speed: 1 }, 0, signal);
    const samples = await sound.read(0, SAMPLE_RATE);
    sound.stop();
    const first = samples.findIndex((sample) => Math.abs(sample) > 0.05);
    expect(first / SAMPLE_RATE).toBeCloseTo(0.15, 1);
  },
);
