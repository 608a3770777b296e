import { expect, test } from "vitest";
import { LongToShortType } from "#app/contract";
import { type ClippingRequest, chooseClips } from "./choose-clips.ts";
import { describeClip } from "./clip-texts.ts";
import { cutScenes, cutSpeech } from "./moments.ts";
import { stretchOf } from "./spans.ts";

/** Each word takes 0.4 s, and a sentence is followed by 0.6 s of silence. */
const talk = [
  "Welcome to our kitchen, everybody.",
  "My neighbour brought a box of tomatoes.",
  "The problem is that they are still green.",
  "Put them beside an apple for three days.",
  "The apple makes the tomatoes red.",
  "A box of tomatoes costs nine dollars.",
  "My cat told me a funny joke about soup.",
  "Now we cook the soup for an hour.",
  "Salt is the last thing you need.",
  "Thank you for cooking with us.",
];
let time = 0;
const words = talk.flatMap((sentence) => {
  const spoken = sentence.split(" ").map((text) => {
    time += 400;
    return { text, begin_time: time - 400, end_time: time };
  });
  time += 600;
  return spoken;
});
const film = { start: 0, end: time / 1000 };
const moments = cutSpeech(words, film);

const common = { title: "Soup", file_bs_key: "", aspect_ratio: null };
const story = (more: object): ClippingRequest => ({
  type: LongToShortType.STORYLINE_REFINEMENT,
  ...common,
  ...more,
});
const raw = (more: object): ClippingRequest => ({
  type: LongToShortType.RAW_CLIPS_EXTRACTION,
  ...common,
  raw_clip_option_ids: [],
  clip_length_min: 3,
  clip_length_max: 8,
  ...more,
});
const told = (request: ClippingRequest) =>
  chooseClips(request, moments).map((spans) => describeClip(spans, 1, "").description);

test("a film is cut in its pauses", () => {
  expect(moments.map(({ text }) => text)).toEqual(talk);
  for (const { start, end } of moments) {
    const isSpoken = (at: number) =>
      words.some(({ begin_time, end_time }) => begin_time < 1000 * at && 1000 * at < end_time);
    expect([start, end].some(isSpoken)).toBe(false);
  }
  // A hasty speaker who makes none is cut between words.
  const hasty = words.map((word, index) => ({
    text: word.text.replace(".", ""),
    begin_time: index * 300,
    end_time: (index + 1) * 300,
  }));
  const cut = cutSpeech(hasty, film);
  expect(Math.max(...cut.map(({ start, end }) => end - start))).toBeLessThan(12);
  const [silence] = cutSpeech(words, { start: -20, end: film.end });
  expect(silence).toMatchObject({ start: -20, text: "" });
});

test.each([
  ["the user's words", raw({ raw_clip_option_custom: "Find the part about the cat." }), /cat/],
  [
    "a kind of clips that the user writes",
    raw({ raw_clip_option_custom: "All funny clips" }),
    /joke/,
  ],
  ["a chosen kind", raw({ raw_clip_option_ids: ["4"] }), /joke/],
  [
    "prices, where they are wanted",
    raw({ raw_clip_option_custom: "What is the price?" }),
    /dollars/,
  ],
  ["the user's words in a story", story({ story_line_custom: "Keep the salt" }), /Salt/],
  ["the words of a style", story({ story_line_id: "2" }), /problem/],
])("%s choose the sentences", (_, request, words) => {
  const clips = told(request);
  expect(clips.length).toBeGreaterThan(0);
  for (const clip of clips) expect(clip).toMatch(words);
});

test("what the user doesn't want is left out, and so are prices that nobody asked for", () => {
  const everything = { clip_length_min: 0, clip_length_max: 100 };
  const unwanted = { raw_clip_option_custom: "Remove the tomatoes, and no apples" };
  expect(told(raw({ ...everything, ...unwanted })).join()).not.toMatch(/tomato|apple|dollars/i);
  for (const keep_price_info of [true, false]) {
    const options = { keep_price_info, story_line_custom: "Keep the box" };
    expect(told(story(options)).join().includes("dollars")).toBe(keep_price_info);
  }
  expect(
    told(raw({ raw_clip_option_custom: `without ${talk.join(" ").replace(/[.,]/g, "")}` })),
  ).toEqual([]);
});

test("a story comes from several places in the order of its style; clips are whole pieces of one length", () => {
  const [parts = []] = chooseClips(story({ story_line_id: "4" }), moments);
  const starts = parts.map((span) => stretchOf(span).start);
  expect(starts.length).toBeGreaterThan(1);
  expect(starts).toEqual([...starts].sort((a, b) => a - b));
  const lengths = (spans: typeof parts) =>
    spans.map(stretchOf).reduce((sum, { start, end }) => sum + end - start, 0);
  expect(lengths(parts)).toBeLessThan(0.6 * film.end);

  const clips = chooseClips(raw({}), moments);
  expect(clips.length).toBeGreaterThan(1);
  for (const spans of clips) {
    expect(spans).toHaveLength(1);
    expect(lengths(spans)).toBeGreaterThanOrEqual(3);
    expect(lengths(spans)).toBeLessThanOrEqual(8);
  }
});

test("clips begin and end with a sentence, also where the speaker pauses within it", () => {
  const lines = ["I think,", "if you ask me,", "that soup is best.", "Well,", "that's it.", "Bye."];
  const paused = lines.flatMap((line, index) => {
    const begin_time = 4000 * index;
    return [{ text: line, begin_time, end_time: begin_time + 3000 }];
  });
  const moments = cutSpeech(paused, { start: 0, end: 24 });
  expect(moments.map(({ text }) => text)).toEqual(lines);
  const textsOf = (most: number) =>
    chooseClips(raw({ clip_length_min: 3, clip_length_max: most }), moments)
      .flat()
      .map((span) => span.map(({ text }) => text).join(" "));
  for (const text of textsOf(13)) expect(text).toMatch(/^[A-Z].*\.$/);
  // A sentence that is too long for a clip is in several.
  expect(textsOf(7).some((text) => /,$|^[a-z]/.test(text))).toBe(true);
});

test("a silent film is cut where its scenes change", () => {
  const changes = Array.from({ length: 300 }, (_, frame) => ({
    time: frame / 10,
    change: frame % 60 === 0 ? 0.9 : 0.01,
  }));
  const scenes = cutScenes(changes, { start: 0, end: 30 });
  expect(scenes.map(({ start }) => start)).toEqual([0, 6, 12, 18, 24]);
  const clips = chooseClips(raw({}), scenes);
  expect(clips.length).toBeGreaterThan(1);
  expect(describeClip(clips[0] ?? [], 1, "Garden")).toEqual({ title: "Garden 1", description: "" });

  const oneScene = cutScenes([], { start: 0, end: 6 });
  expect(chooseClips(raw({ clip_length_max: 3 }), oneScene)).toMatchObject([[oneScene]]);
});

test.each([
  ["we cook, and then we eat together with all of our friends in the garden", "We cook"],
  ["What do you need? Salt and a lot of patience for the next two hours.", "What do you need?"],
  [
    "the old bridge over the river near our house was built by my grandfather",
    /^The old .* was built$/,
  ],
])("%j gives a title", (text, title) => {
  const spans = chooseClips(
    raw({}),
    cutSpeech([{ text, begin_time: 0, end_time: 5000 }], { start: 0, end: 6 }),
  );
  expect(describeClip(spans[0] ?? [], 1, "").title).toEqual(expect.stringMatching(title));
});
