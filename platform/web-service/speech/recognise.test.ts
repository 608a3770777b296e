import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { runProgram } from "../jobs/start-program.ts";
import { recogniseSpeech, soundsLikeEnglish } from "./recognise.ts";
import { speak } from "./speak.ts";

/** What is said, when it begins in seconds, and how loud. */
const phrases = [
  ["We have made a short film", 0, "0dB"],
  ["or not", 4.5, "-26dB"],
  ["Tomorrow", 8, "0dB"],
] as const;

test("soft words between two pauses are heard, and a word at the very end of the film", async () => {
  const folder = mkdtempSync(join(tmpdir(), "speech-"));
  try {
    const path = join(folder, "film.wav");
    const voices = phrases.map(([text, start, volume], index) =>
      [
        `flite=text=${text}:voice=rms`,
        "silenceremove=start_periods=1:start_threshold=-40dB",
        `volume=${volume}`,
        `adelay=${1000 * start}[${index}]`,
      ].join(),
    );
    const mix = `${voices.join(";")};[0][1][2]amix=inputs=3:normalize=0,atrim=end=8.5`;
    const { signal } = new AbortController();
    await runProgram("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", mix, path], signal);
    const film = { path, start: 0, firstPicture: 0 };
    const words = await recogniseSpeech(film, { signal, folder, report() {} });
    const text = words.map((word) => word.text.toLowerCase().replace(/\W/g, "")).join(" ");
    expect(text).toBe("we have made a short film or not tomorrow");
    // With digital silence between its words, too.
    expect(soundsLikeEnglish(words)).toBe(true);
  } finally {
    rmSync(folder, { recursive: true });
  }
});

test("an advertisement full of names is English", async () => {
  const folder = mkdtempSync(join(tmpdir(), "speech-"));
  try {
    const path = join(folder, "film.wav");
    const text =
      "This is Kaffolo, the coffee from Hoslo. Kaffolo is roasted every morning. Order Kaffolo online, and your first Kaffolo box is free. Try Kaffolo today.";
    const { signal } = new AbortController();
    await speak(text, "en", path, signal);
    const film = { path, start: 0, firstPicture: 0 };
    const words = await recogniseSpeech(film, { signal, folder, report() {} });
    expect(words.filter(({ isUnknown }) => isUnknown).length).toBeGreaterThan(words.length / 6);
    expect(soundsLikeEnglish(words)).toBe(true);
  } finally {
    rmSync(folder, { recursive: true });
  }
});

/** As people were heard. Programs speak less clearly. */
test.each([
  ["English by an actor, over music", -37, 0, true],
  ["English with a third of names, over music", -24, 7, true],
  ["Spanish, which is written as it sounds", -32, 7, false],
  ["French, of which English words are heard", -50, 0, false],
])("%s", (_, fit, unknown, isEnglish) => {
  const words = Array.from({ length: 21 }, (_, index) => ({
    text: "modo",
    begin_time: 0,
    end_time: 1,
    fit,
    isUnknown: index < unknown,
  }));
  expect(soundsLikeEnglish(words)).toBe(isEnglish);
});
