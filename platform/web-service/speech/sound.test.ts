import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { TaskErrorCode } from "#app/contract";
import { ProgramFailure } from "../jobs/start-program.ts";
import { readSound } from "./sound.ts";

test.each([
  ["av_interleaved_write_frame(): No space left on device", expect.any(ProgramFailure)],
  ["Invalid data found", expect.objectContaining({ code: TaskErrorCode.MEDIA_UNREADABLE })],
])("only what is wrong with the film is told of it: %s", async (words, failure) => {
  const folder = mkdtempSync(join(tmpdir(), "sound-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  writeFileSync(join(folder, "ffmpeg"), `#!/bin/sh\necho "${words}" >&2\nexit 1\n`, {
    mode: 0o755,
  });
  vi.stubEnv("PATH", folder);
  onTestFinished(() => void vi.unstubAllEnvs());
  const film = { path: join(folder, "film.mp4"), start: 0, firstPicture: 0 };
  await expect(readSound(film, folder, new AbortController().signal)).rejects.toEqual(failure);
});
