import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { expect, onTestFinished, test } from "vitest";
import { runApart } from "./run-apart.ts";

function run(program: string): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), "run-apart-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const path = join(folder, "program.mjs");
  writeFileSync(path, program);
  return runApart(path, {}, new AbortController().signal, () => {});
}

test.each([
  ["throw new Error('No space left on device')", "No space left on device"],
  // As the system does when its memory is full.
  ["process.kill(process.pid, 'SIGKILL')", "SIGKILL"],
])("work that ends with %j tells why", async (program, reason) => {
  await expect(run(program)).rejects.toThrow(reason);
});

test("a process that can't be started fails its work, and nothing else", async () => {
  const { execPath } = process;
  process.execPath = join(tmpdir(), "no-such-program");
  const running = run("");
  process.execPath = execPath;
  await expect(running).rejects.toThrow("ENOENT");
  // An error that nobody catches would fail the test run.
  await pause(50);
});
