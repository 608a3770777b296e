import { readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { generateDraft } from "./generate-draft.mjs";

it("finds the draft's message classes as draft.proto has them", async () => {
  for (const [name, text] of Object.entries(await generateDraft())) {
    const stored = readFileSync(`draft/${name}`, "utf8");
    expect(stored === text, `${name} is up to date: node scripts/generate-draft.mjs`).toBe(true);
  }
});
