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
  ["en", "students, hikers", "Made for students and hikers."],
  ["en", "students / 24/7 drivers", "Made for students and 24/7 drivers."],
  ["en", "students\nhikers\n", "Made for students and hikers."],
  ["zh", "学生/徒步爱好者", "专为学生和徒步爱好者准备。"],
  ["de", "Studenten; Wanderer", "Gemacht für Studenten und Wanderer."],
] as const)("in %s the audiences %j are one list", (language, audience, address) => {
  const [script] = writeScripts({ ...brief, audience, language }, 1);
  expect(script?.text).toContain(address);
});
