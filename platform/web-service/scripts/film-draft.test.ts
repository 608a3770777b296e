import { expect, test } from "vitest";
import { chooseShots, type Material } from "./shots.ts";
import { captionsOf, spokenSentences } from "./spoken-sentences.ts";

const material = (address: string, duration: number): Material => {
  return { address, duration, width: 640, height: 360 };
};

test.each([
  ["each material once in a short film", [4, 2], [0, 0, 9, 0]],
  ["films again from their beginning", [9, 3.5, 12], [2.5, 7]],
  ["a film that is shorter than a sentence", [3, 3], [1.2]],
])("shots fill the film without a gap: %s", (_, sentences, durations) => {
  const materials = durations.map((duration, index) => material(`${index}`, duration));
  const shots = chooseShots(sentences, materials);
  let end = 0;
  for (const { start, length, from, material } of shots) {
    expect(start).toBeCloseTo(end);
    expect(length).toBeLessThanOrEqual(4);
    if (material.duration > 0) expect(from + length).toBeLessThanOrEqual(material.duration + 1e-6);
    end = start + length;
  }
  expect(end).toBeCloseTo(sentences.reduce((sum, length) => sum + length));
  expect(new Set(shots.map(({ material }) => material))).toEqual(new Set(materials));
});

test("each sentence is a caption, or several where the frame has no room for it", () => {
  expect(spokenSentences("!!! Why?! It works.\n\nNo end\nLast one. 😀")).toEqual([
    "Why?!",
    "It works.",
    "No end",
    "Last one. 😀",
  ]);
  const wide = { width: 1920, height: 1080 };
  expect(captionsOf("It works.", wide, 5)).toEqual([{ text: "It works.", share: 1 }]);
  const parts = [
    "This little fan is for everybody with a hot kitchen,",
    "because it runs for ten hours and makes no noise.",
  ];
  const captions = captionsOf(parts.join(" "), wide, 5);
  expect(captions.map(({ text }) => text)).toEqual(parts);
  for (const { share } of captions) expect(share).toBeCloseTo(0.5, 1);
  const characters = captionsOf("字".repeat(100), { width: 1080, height: 1920 }, 5);
  expect(Math.max(...characters.map(({ text }) => text.length))).toBeLessThanOrEqual(36);
});
