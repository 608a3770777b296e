import { expect, test } from "vitest";
import type { Size } from "#draft";
import { spellHotWords } from "./hot-words.ts";
import { buildTranscript } from "./transcript.ts";

const word = (text: string, begin_time: number, end_time: number) => ({
  text,
  begin_time,
  end_time,
});

const wide = { width: 1920, height: 1080 };

/** Each segment as its words, with a silence as its length. */
function linesOf({ segments }: ReturnType<typeof buildTranscript>) {
  return segments.map(({ words }) =>
    words.map(({ text, punctuation = "", begin_time, end_time }) =>
      text ? text + punctuation : end_time - begin_time,
    ),
  );
}

test("words and silences tile the film, in segments of what is said together", () => {
  const quick = Array.from({ length: 13 }, (_, index) =>
    word("go", 5000 + 200 * index, 5190 + 200 * index),
  );
  const transcript = buildTranscript(
    [
      word("“Well,", 300, 700),
      word("it's", 740, 900),
      word("2", 1100, 1300),
      word("late.”", 1300, 1700),
      ...quick,
      word("Late", 9900, 10_200),
      word("lost", 10_200, 10_400),
    ],
    { ...wide, duration: 10 },
  );
  expect(linesOf(transcript)).toEqual([
    [300, "“Well,", "it's", 200, "2", "late.”", 3300],
    Array(7).fill("go"),
    [...Array(6).fill("go"), 2310],
    ["Late"],
  ]);
  const words = transcript.segments.flatMap((segment) => segment.words);
  const ends = words.map(({ end_time }) => end_time);
  expect(words.map(({ begin_time }) => begin_time)).toEqual([0, ...ends.slice(0, -1)]);
  expect(ends.at(-1)).toBe(10_000);
  expect(words[1]).toMatchObject({ end_time: 720, word_type: "WORD", state: "NORMAL" });
  expect(buildTranscript([], { ...wide, duration: 0.5 }).segments).toMatchObject([
    { begin_time: 0, end_time: 500 },
  ]);
});

test("captions fit their frame: on one line where it is wide, else on two", () => {
  const captionsOf = (said: string, frame: Size) => {
    const words = said.split(" ").map((text, index) => word(text, 400 * index, 400 * index + 390));
    const film = { ...frame, duration: 0.4 * words.length };
    return linesOf(buildTranscript(words, film)).map((line) => line.join(" "));
  };
  const upright = { width: 1080, height: 1920 };
  const short = "It is up to us if we go on or not";
  expect(captionsOf(short, wide)).toEqual([short]);
  expect(captionsOf(short, upright)).toEqual([short]);
  expect(captionsOf("Unfortunately many beginners underestimate equipment", wide)).toHaveLength(2);
  const long = "Extraordinary misunderstandings unquestionably";
  expect(captionsOf(long, wide)).toEqual([long]);
  expect(captionsOf(long, upright)).toHaveLength(2);
});

test("the user's own words are written as the user does, however they were heard", () => {
  const heard = [
    word("In", 0, 100),
    word("lu", 100, 200),
    word("Mora,", 200, 300),
    word("GIFs", 300, 400),
  ];
  expect(spellHotWords(heard, ["Lumora", "gifs", " "])).toEqual([
    word("In", 0, 100),
    word("Lumora,", 100, 300),
    word("gifs", 300, 400),
  ]);
});
