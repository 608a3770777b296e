import { execFileSync } from "node:child_process";
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";

it("finds the draft's message classes as draft.proto has them", () => {
  const folder = mkdtempSync(join(tmpdir(), "draft-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // The page's settings of the message library would change what it writes.
  execFileSync(process.execPath, ["scripts/generate-draft.mjs", folder]);
  const names = readdirSync(folder);
  expect(names).toHaveLength(2);
  for (const name of names) {
    const [stored, text] = ["draft", folder].map((from) => readFileSync(join(from, name), "utf8"));
    expect(stored === text, `${name} is up to date: node scripts/generate-draft.mjs`).toBe(true);
  }
});
