import { expect, test } from "vitest";
import { phraseWords } from "./phrasing.ts";

/** A number is a silence of so many milliseconds after the word before it. */
function linesOf(text: string, mostWords: number): string {
  const words: { text: string; silence: number }[] = [];
  for (const part of text.split(" ")) {
    const last = words.at(-1);
    if (last && Number(part)) last.silence = Number(part);
    else words.push({ text: part, silence: 60 });
  }
  const lines = phraseWords(words, mostWords).map((size) => words.splice(0, size));
  return lines.map((line) => line.map((word) => word.text).join(" ")).join(" | ");
}

test.each([
  [5, "the old teacher writes | a long letter | to her friend | in the house"],
  [5, "And there was a boat | with room for four people | and a dog."],
  [6, "This is one | of the most important things | that I have learned."],
  [6, "It takes a few minutes | to walk from the station | to the hotel"],
  [
    8,
    "My brother opens the window | because it is late | and the old teacher writes a long letter",
  ],
  // Some of those words end a thought, too.
  [4, "He gave up | and went home."],
  [5, "She had never | seen it before | and she told him so."],
  [6, "He knew what to look for | and where to find it."],
  // Somebody who looks for the next word pauses after them.
  [5, "They found it | in the 900 garden"],
  // Where each word leads on, the line has to end somewhere.
  [4, "of the in my | for an if our"],
])("at %i words a line, %j is broken between its phrases", (most, lines) => {
  expect(linesOf(lines.replaceAll(" | ", " "), most)).toBe(lines.replace(/ \d+/g, ""));
});
