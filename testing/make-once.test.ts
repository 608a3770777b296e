import { spawnSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { makeOnce } from "./make-once.ts";

function emptyPlace(): string {
  const folder = mkdtempSync(join(tmpdir(), "make-once-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return join(folder, "file");
}

test("what another process is making is waited for", async () => {
  const path = emptyPlace();
  writeFileSync(`${path}.lock`, String(process.pid));
  const waiting = makeOnce(path, async () => writeFileSync(path, "mine"));
  setTimeout(() => writeFileSync(path, "theirs"), 200);
  await waiting;
  expect(readFileSync(path, "utf8")).toBe("theirs");
});

test("what a process was making that is gone is made anew", async () => {
  const path = emptyPlace();
  writeFileSync(`${path}.lock`, String(spawnSync("true").pid));
  await makeOnce(path, async () => writeFileSync(path, "mine"));
  expect(readFileSync(path, "utf8")).toBe("mine");
});
