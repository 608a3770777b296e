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
  ["en", "families w/ kids / 24/7 drivers", "Made for families w/ kids and 24/7 drivers."],
  ["en", "Students.,hikers!\n", "Made for Students and hikers."],
  ["en", "freelancers and/or owners", "Made for freelancers and owners."],
  [
    "en",
    "- students\n- hikers,\n- and AT&T customers",
    "Made for students, hikers, and AT&T customers.",
  ],
  ["zh", "学生/徒步爱好者和/或老师", "专为学生、徒步爱好者和老师准备。"],
  ["de", "Studenten, Wanderer", "Gemacht für Studenten und Wanderer."],
  [
    "en",
    "people who walk 10,000 steps,hikers",
    "Made for people who walk 10,000 steps and hikers.",
  ],
] as const)("in %s the audiences %j are one list", (language, audience, address) => {
  const [script] = writeScripts({ ...brief, audience, language }, 1);
  expect(script?.text).toContain(address);
});

test.each([
  ["en", "students, commuters, and parents"],
  ["en", "parents in Washington, D.C."],
  ["en", "women, 25-40"],
  ["en", "students, especially new ones"],
  ["en", "mums & dads, hikers"],
  ["en", "students, hikers, etc."],
  ["pt", "estudantes, pais e mães"],
  ["es", "estudiantes, padres e hijos"],
  ["fr", "étudiants, parents et randonneurs"],
  ["de", "Kinder von 1,5 bis 3 Jahren, Eltern oder Großeltern"],
  ["zh", "学生、家长和老师"],
  ["zh", "students, commuters, and parents"],
  ["ja", "がくせい、または、おや"],
  ["ko", "학생, 부모 및 교사"],
] as const)("in %s the audience %j stays as it was typed", (language, audience) => {
  const [script] = writeScripts({ ...brief, audience, language }, 1);
  expect(script?.text).toContain(audience);
});

test("an audience that is too long for the film loses whole parts, not its end", () => {
  const audience = "students, people who walk more than 10,000 steps on each day of the week";
  const [script] = writeScripts({ ...brief, audience, duration: 12 }, 1);
  expect(script?.text).toContain("Made for students. ");
});

test.each([
  [
    "Use it anywhere, e.g. at home. it is free for a whole month and needs neither a card nor a sign-up",
    "Use it anywhere, e.g. at home.",
  ],
  [
    "Max. two halls by the lake have room for approx. eighty guests who dance and sing tonight, tomorrow and all summer",
    "Max. two halls by the lake have room for approx. eighty guests who dance and sing tonight.",
  ],
])("%j is too long for the film, and ends where it can", (details, told) => {
  const [script] = writeScripts({ ...brief, details, duration: 12 }, 1);
  expect(script?.description).toBe(told);
});

test.each([
  [
    "en",
    "Made in Washington, D.C. by hand.\n-20 °C is no. 1,\n1.) Light",
    ["Made in Washington, D.C. by hand.", "-20 °C is no. 1.", "Light."],
  ],
  [
    "en",
    "Includes:\n* knife\n* fork\nsoft; light. iPhone holder",
    ["Includes: knife.", "Fork.", "Soft.", "Light.", "iPhone holder."],
  ],
  ["en", 'Tests say "the best." Why?! It works.', ['Tests say "the best."', "Why?!", "It works."]],
  [
    "de",
    "Hält ca. 12 Stunden. Kostet 1.299,50 € inkl. Kabel. Seit dem 3. Mai da.",
    ["Hält ca. 12 Stunden.", "Kostet 1.299,50 € inkl. Kabel.", "Seit dem 3. Mai da."],
  ],
] as const)(
  "in %s the details %j are told sentence by sentence",
  (language, details, sentences) => {
    const scripts = writeScripts({ ...brief, details, language }, sentences.length);
    expect(scripts.map(({ description }) => description)).toEqual(sentences);
  },
);
