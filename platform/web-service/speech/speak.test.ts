import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { probe } from "../media/probe.ts";
import { speak } from "./speak.ts";

test("Chinese takes a syllable for each sign, and isn't spelled out in Latin letters", async () => {
  const folder = mkdtempSync(join(tmpdir(), "speak-"));
  try {
    const path = join(folder, "voice.wav");
    const { signal } = new AbortController();
    await speak("我们拍了一部短片", "zh", path, signal);
    const { duration } = await probe(path, signal);
    expect(duration).toBeGreaterThan(1.2);
    expect(duration).toBeLessThan(2.6);
  } finally {
    rmSync(folder, { recursive: true });
  }
});
