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
  } finally {
    rmSync(folder, { recursive: true });
  }
});

test.each([
  [
    "English full of names",
    "en",
    "This is Kaffolo, the coffee from Hoslo. Kaffolo is roasted every morning. Order Kaffolo online, and your first Kaffolo box is free. Try Kaffolo today.",
  ],
  [
    "English with digital silence between its words",
    "en-us",
    "Welcome back to my channel. Today we will look at five simple recipes that you can cook in less than twenty minutes. First we need two onions, some garlic, and a little olive oil. Do not forget to subscribe.",
  ],
  [
    "Spanish",
    "es",
    "Bienvenidos a mi canal. Hoy vamos a preparar cinco recetas que se pueden cocinar en menos de veinte minutos. Primero necesitamos dos cebollas y un poco de aceite.",
  ],
])("%s is recognised as what it is", async (_, language, text) => {
  const folder = mkdtempSync(join(tmpdir(), "speech-"));
  try {
    const path = join(folder, "film.wav");
    const { signal } = new AbortController();
    await speak(text, language, path, signal);
    const film = { path, start: 0, firstPicture: 0 };
    const words = await recogniseSpeech(film, { signal, folder, report() {} });
    expect(words.length).toBeGreaterThan(5);
    expect(soundsLikeEnglish(words)).toBe(language !== "es");
  } finally {
    rmSync(folder, { recursive: true });
  }
});
