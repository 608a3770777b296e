/** Live programmes for tests that follow them. */

import { expect } from "vitest";
import type { LevelTimeInfo } from "../kernel/source/level.ts";
import type { TestPlayer } from "./kernel-player.ts";
import { secondAt } from "./worker-player.ts";

/** A programme that is over as soon as the test says so. */
export function createProgramme(since: number) {
  let over = {};
  return {
    preprocessUrl: {
      manifest: (url: string) => withQuery(url, { now: `${Date.now()}`, ...over }),
    },
    /** Answers its length in seconds. */
    stop() {
      const end = Date.now() - since;
      over = { end: `${end}` };
      return 6 + end / 1000;
    },
  };
}

function withQuery(address: string, values: Record<string, string>): string {
  const url = new URL(address);
  for (const [name, value] of Object.entries(values)) url.searchParams.set(name, value);
  return url.href;
}

/** Answers what fails when a film has come further since than it can have played. */
export function watchForJumps(video: { readonly currentTime: number }): () => void {
  const [position, since] = [video.currentTime, performance.now()];
  return () => {
    const passed = (performance.now() - since) / 1000;
    expect(video.currentTime).toBeLessThan(position + passed + 1);
  };
}

/** The timeline of a live stream begins with the first playlist: the film is somewhere by then. */
export async function expectPictureAt(
  { video, heard }: TestPlayer,
  time: number,
  fragmentSec: number,
) {
  const info = heard("levelUpdated").find(Boolean) as LevelTimeInfo;
  const begin = info.startSn * fragmentSec - (info.times[0] ?? 0);
  expect(await secondAt(video, time)).toBe(Math.floor(begin + time) % 10);
}
