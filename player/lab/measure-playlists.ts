// How players get along with difficult playlists. The benchmark runs it inside of the page.
import type { NetworkLine } from "#player/testing/network-line";
import type { LineState } from "#testing";
import { createPlayer, nextPicture, openFilm, type Player, wait } from "./measure.ts";
import { openLine, type Result, watchStandstill } from "./measure-networks.ts";

const TICK_MS = 50;

/** How a line is for so many seconds; the last state stays. */
export type Phase = LineState & { sec?: number };

async function runThrough(line: NetworkLine, phases: Phase[]): Promise<void> {
  for (const { sec = 0, ...state } of phases) {
    await line.change(state);
    await wait(1000 * sec);
  }
}

/**
 * How long a whole film stands still over a changing line, its first picture included. What our player
 * remembers is a bitrate, in kbit/s, or nothing at all.
 */
export async function measureLadder(
  player: Player,
  name: string,
  phases: Phase[],
  remembered?: number,
): Promise<Result> {
  const time = Date.now();
  const multipart = remembered && { index: 0, bitrate: remembered, speed: 0, time };
  const value = { version: 3, time, ...(multipart && { multipart }) };
  localStorage.setItem("vesk-abr", JSON.stringify({ value, time }));
  const line = await openLine(phases[0] ?? {});
  const { video, load, end } = createPlayer(player, line.address(name));
  video.style.width = "24%";
  const begin = performance.now();
  const shown = nextPicture(video);
  load();
  video.play().catch(() => undefined);
  const changes = runThrough(line, phases);
  await shown;
  const first = (performance.now() - begin) / 1000;
  const standstill = watchStandstill(video);
  const heights: number[] = [];
  while (!video.ended && performance.now() - begin < 120_000) {
    const { currentTime } = video;
    await wait(TICK_MS);
    if (video.currentTime !== currentTime) heights.push(video.videoHeight);
  }
  const still = standstill.stop();
  await changes;
  end();
  const beside = heights.reduce((sum, height) => sum + height, 0) / heights.length;
  return { sec: first + still, first, beside };
}

/** A second picture this near is the one that was asked for. */
const SAME_PICTURE_SEC = 0.05;

/** Seconds from a seek until the picture of that time shows; nothing if another one stays. */
export async function measureExactSeek(
  player: Player,
  name: string,
  sec: number,
): Promise<number | undefined> {
  // What is sought must not be there yet.
  const line = await openLine({ rate: 30_000 });
  const { video, end } = await openFilm(player, line.address(name));
  await line.change({ rate: 200_000 });
  const begin = performance.now();
  const isExact = new Promise<true>((resolve) => {
    const look = (_: number, { mediaTime }: VideoFrameCallbackMetadata) => {
      if (Math.abs(mediaTime - sec) < SAME_PICTURE_SEC) resolve(true);
      else video.requestVideoFrameCallback(look);
    };
    video.requestVideoFrameCallback(look);
  });
  video.currentTime = sec;
  const isRight = await Promise.race([isExact, wait(15_000)]);
  const cost = (performance.now() - begin) / 1000;
  end();
  return isRight ? cost : undefined;
}
