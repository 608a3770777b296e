import { expect, test } from "vitest";
import { SentenceSplitter } from "#app/contract";
import { languages } from "./language.ts";
import { writeScripts } from "./write-scripts.ts";

const brief = { subject: "Tea", details: "180 g.", audience: "", manner: {}, duration: 30 };

test.each(languages)(
  "in %s a subject may be one or many, and end with its own mark",
  (language) => {
    for (const [subject, end] of [
      ["Cloud Runner shoes", /^[.。]$/],
      ["Wow!", /^$/],
      ["Lumora Inc.", /^$/],
    ] as const) {
      for (const { text } of writeScripts({ ...brief, subject, language }, 8)) {
        const named = SentenceSplitter(text).filter((sentence) => sentence.includes(subject));
        // No verb comes after it that would have to agree.
        expect(named.map((sentence) => sentence.split(subject)[1])).toEqual([
          expect.stringMatching(end),
        ]);
      }
    }
  },
);

test.each([
  ["en", "Made for students and hikers."],
  ["zh", "专为students和hikers准备。"],
  ["de", "Gemacht für students und hikers."],
] as const)("in %s the audiences are one list", (language, address) => {
  const [script] = writeScripts({ ...brief, audience: "students, hikers", language }, 1);
  expect(script?.text).toContain(address);
});
