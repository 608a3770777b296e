// How players get over bad networks. The benchmark runs it inside of the page.
import { NetworkLine } from "#player/testing/network-line";
import type { LineState } from "#testing";
import { openFilm, type Player, wait } from "./measure.ts";

/** Three times what the films need. */
const USUAL_RATE = 400_000;

/** For a player to go on in when its line is back. */
const PATIENCE_MS = 40_000;
const TICK_MS = 50;

/** A way to the test media of its own for each player. */
export async function openLine(state: LineState): Promise<NetworkLine> {
  const { url } = await fetch("/test-media/clock");
  const line = new NetworkLine(url);
  await line.change(state);
  return line;
}

/** Counts the seconds that a film stands still until it is stopped. */
export function watchStandstill(video: HTMLVideoElement) {
  let still = 0;
  let last = { time: video.currentTime, at: performance.now() };
  const timer = setInterval(() => {
    const now = { time: video.currentTime, at: performance.now() };
    // A clock that is read twice between two pictures may seem to stand.
    if (now.time === last.time && !video.ended) still += (now.at - last.at) / 1000;
    last = now;
  }, TICK_MS);
  return {
    stop() {
      clearInterval(timer);
      return still;
    },
  };
}

const loadedUntil = ({ buffered }: HTMLVideoElement) =>
  buffered.length > 0 ? buffered.end(buffered.length - 1) : 0;

/** When a break begins: as soon as a little is buffered or played, or after much has been played. */
type Moment = "early" | "late";
const EARLY_SEC = 5;
const LATE_PLAYED_SEC = 20;

const isReached = (moment: Moment, video: HTMLVideoElement, start: number) =>
  moment === "early"
    ? Math.max(loadedUntil(video) - video.currentTime, video.currentTime - start) >= EARLY_SEC
    : video.currentTime - start >= LATE_PLAYED_SEC;

/** How a player did, in seconds. */
export interface Result {
  /** Nothing when the film doesn't go on. */
  sec: number | undefined;
  /** What of it went by before the first picture. */
  first?: number;
  /** Shown beside it: seconds in the buffer when the line broke, or lines of the picture on average. */
  beside?: number;
}

/** How a film gets over a time in which its line is in this state. */
async function playThrough(
  player: Player,
  name: string,
  moment: Moment,
  breakSec: number,
  broken: LineState,
) {
  const line = await openLine({ rate: USUAL_RATE });
  const { video, end } = await openFilm(player, line.address(name));
  // All of them are in sight.
  video.style.width = "24%";
  await video.play();
  const start = video.currentTime;
  while (!isReached(moment, video, start)) await wait(TICK_MS);
  const standstill = watchStandstill(video);
  const beginning = { time: video.currentTime, at: performance.now() };
  await line.change(broken);
  const ahead = loadedUntil(video) - video.currentTime;
  await wait(1000 * breakSec);
  await line.change({ rate: USUAL_RATE });
  const before = loadedUntil(video);
  const hasMore = () => loadedUntil(video) > before || loadedUntil(video) > video.duration - 0.2;
  const giveUpAt = performance.now() + PATIENCE_MS;
  let goesOn = false;
  while (!goesOn && performance.now() < giveUpAt) {
    const time = video.currentTime;
    await wait(500);
    goesOn = video.ended || (hasMore() && video.currentTime > time);
  }
  const still = standstill.stop();
  const played = (performance.now() - beginning.at) / 1000 - still;
  const skipped = Math.max(0, video.currentTime - beginning.time - played);
  end();
  return { ahead, goesOn, still, skipped };
}

/** How long a film stands still for a break of its line. */
export async function measureBreak(
  player: Player,
  name: string,
  moment: Moment,
  breakSec: number,
): Promise<Result> {
  const { ahead, goesOn, still } = await playThrough(player, name, moment, breakSec, {
    isDown: true,
  });
  return { beside: ahead, sec: goesOn ? still : undefined };
}

/** How much of a film stands still or is left out while its server says that nothing is there. */
export async function measureRefusal(
  player: Player,
  name: string,
  moment: Moment,
  breakSec: number,
): Promise<Result> {
  const { ahead, goesOn, still, skipped } = await playThrough(player, name, moment, breakSec, {
    status: 404,
  });
  return { beside: ahead, sec: goesOn ? still + skipped : undefined };
}

/** How long a film takes to its first picture. */
export async function measureStart(player: Player, name: string): Promise<Result> {
  const begin = performance.now();
  const { end } = await openFilm(player, name);
  const sec = (performance.now() - begin) / 1000;
  end();
  return { sec };
}

/** How far a live stream is behind its edge when it has played for so many seconds. */
export async function measureDelay(
  player: Player,
  name: string,
  playedSec: number,
): Promise<Result> {
  const { video, end, playingDate } = await openFilm(player, name);
  await video.play();
  await wait(1000 * playedSec);
  const sec = (Date.now() - playingDate()) / 1000;
  end();
  return { sec };
}
