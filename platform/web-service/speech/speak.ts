import { writeFile } from "node:fs/promises";
import { ProgramFailure, runProgram } from "../jobs/start-program.ts";

/** Voices of the speaking program, by the codes of `LanguageOptions`. Any other code is its own voice. */
const voices = new Map([
  ["en", "en-us"],
  ["pt", "pt-br"],
  ["zh", "cmn-latn-pinyin"],
]);

/** How "&" is said where the voice would say "ampersand". */
const ampersands = new Map([
  ["en", "and"],
  ["es", "y"],
  ["ja", "アンド"],
  ["ko", "앤"],
]);

/** Writes the text, as it is spoken, into a WAV file. Of Japanese only kana are read. */
export async function speak(
  text: string,
  language: string,
  path: string,
  signal: AbortSignal,
): Promise<void> {
  const textFile = `${path}.txt`;
  const and = ampersands.get(language);
  await writeFile(textFile, and ? text.replace(/\s*&\s*/g, ` ${and} `) : text);
  if (language === "en") {
    const source = `flite=textfile=${escapeOption(textFile)}:voice=rms`;
    const args = ["-v", "error", "-nostdin", "-y", "-f", "lavfi", "-i", source, path];
    const isSpoken = await runProgram("ffmpeg", args, signal).then(
      () => true,
      (error) => {
        // Some builds of ffmpeg come without this voice, the best one for English.
        if (error instanceof ProgramFailure && /flite/.test(error.message)) return false;
        throw error;
      },
    );
    if (isSpoken) return;
  }
  const voice = voices.get(language) ?? language;
  await runProgram("espeak-ng", ["-v", voice, "-f", textFile, "-w", path], signal);
}

/** ffmpeg reads a source twice: first as a list of filters, then each as a list of options. */
function escapeOption(value: string): string {
  return value.replace(/[\\':]/g, "\\$&").replace(/[\\'[\],;]/g, "\\$&");
}
