import { hostOf, StreamType } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { Level } from "../source/level.ts";
import type { Surroundings } from "./patience.ts";
import type { LoaderConfig, LoaderContext } from "./request.ts";

/** The element stops a little before the end of what it has. */
const END_SEC = 0.5;
/** So long a level gets the chance to come back before another one is taken. */
const OTHER_LEVEL_AFTER_MS = 6000;
/** The same for an address that has failed before. A silent one is given up after its time-out, which is longer. */
const OTHER_ADDRESS_AFTER_MS = 9000;
export const HTTP_NOT_FOUND = 404;

/** A live body that is silent for so long, with no more than that buffered, has lost its connection. */
const SILENT_SEC = 2.5;
/** Unless its stream was so a moment ago: then it has nothing to send. */
const PAUSE_MS = 15_000;

/** When something that the host refuses is given up, by what playback has left, in seconds. */
const refusedAt = {
  /** Playback goes on with the next one, without a stop. */
  fragment: 1,
  /** Without it playback ends. */
  other: -5,
};

type Playback = Pick<KernelContext, "currentBuffer" | "currentTime" | "lctx" | "stat">;

/** How often, and for how long, something is asked for that playback stops without. */
export function settingsFor(
  playback: Playback & Pick<KernelContext, "config">,
  kind: "manifest" | "level" | "key",
  track: StreamType = StreamType.MAIN,
): LoaderConfig {
  const { config } = playback;
  const maxRetry = config[`${kind}LoadingMaxRetry`];
  return {
    connectionTimeout: config[`${kind}ConnectionTimeout`],
    transmissionTimeout: config[`${kind}TransmissionTimeout`],
    retryDelay: config[`${kind}LoadingRetryDelay`],
    maxRetry,
    patience: patienceFor(playback, maxRetry, track, refusedAt.other),
  };
}

/** The same for the media themselves. */
export function mediaSettingsFor(
  playback: Playback & Pick<KernelContext, "config">,
  track: StreamType = StreamType.MAIN,
): LoaderConfig {
  const { connectionTimeout, transmissionTimeout, maxRetry, retryDelay, breakpointContinuation } =
    playback.config;
  const refusedAtSec = playback.stat.multipart ? refusedAt.fragment : refusedAt.other;
  return {
    connectionTimeout,
    transmissionTimeout,
    maxRetry,
    retryDelay,
    breakpointContinuation,
    isDead: (silentMs) => isDead(silentMs, playback),
    patience: patienceFor(playback, maxRetry, track, refusedAtSec),
  };
}

/** After a request that goes on with the browser's own fetch, the next ones begin with it. */
export function keepNativeLoader(
  { logger, stat }: Pick<KernelContext, "logger" | "stat">,
  { preferNative }: LoaderContext,
  tag: string,
): void {
  if (!preferNative || stat.preferNativeLoader !== undefined) return;
  logger.i(tag, "prefer native loader.");
  stat.preferNativeLoader = true;
}

/** For whatever playback stops without. Who allows no second try wants to hear of the first failure. */
function patienceFor(
  playback: Playback,
  maxRetry: number,
  track: StreamType,
  refusedAtSec: number,
): Surroundings | undefined {
  if (maxRetry === 0) return undefined;
  return {
    get refusedAtSec() {
      // Nothing more comes of a programme that is over.
      return playback.stat.isOver ? Number.POSITIVE_INFINITY : refusedAtSec;
    },
    get spareSec() {
      return spareSecOf(playback);
    },
    get isLive() {
      return playback.stat.isLive === true;
    },
    get knownHosts() {
      return playback.stat.knownHosts;
    },
    detourAfter: (status) => detourAfter(status, track, playback),
  };
}

function spareSecOf(playback: Playback): number {
  const { currentTime } = playback;
  const end = playback.currentBuffer(currentTime)?.end ?? currentTime;
  return Math.max(0, end - currentTime - END_SEC);
}

/** Whether a live body is asked for anew, in time for playback to go on. */
function isDead(silentMs: number, playback: Playback): boolean {
  const { isLive, multipart, silentAt } = playback.stat;
  // Fragments are files: they always have something to send.
  const isPause = !multipart && performance.now() - silentAt < PAUSE_MS;
  if (!isLive || isPause) return false;
  return silentMs >= 1000 * SILENT_SEC && spareSecOf(playback) <= SILENT_SEC;
}

/** ms; infinite when nothing else may have what a track lacks. */
export function detourAfter(
  status: number,
  track: StreamType,
  { lctx, stat }: Pick<KernelContext, "lctx" | "stat">,
): number {
  const level = lctx.getLevel(track);
  if (level && track !== StreamType.SUBTITLE && hasBackup(level))
    return level.failedRounds < 1 ? 0 : OTHER_ADDRESS_AFTER_MS;
  const hasLevel =
    stat.multipart && track === StreamType.MAIN && lctx.abr && lctx.abrLevels.length > 1;
  const isBad = isLevelBad(status, lctx.current) || (status === 0 && isHostDead(lctx));
  return hasLevel && isBad ? OTHER_LEVEL_AFTER_MS : Number.POSITIVE_INFINITY;
}

/** Nothing of the level has ever come from its host, and another host has levels too. */
function isHostDead({ abrLevels, current, currentUrl }: KernelContext["lctx"]): boolean {
  const isElsewhere = abrLevels.some((level) => hostOf(level.currentUrl) !== hostOf(currentUrl));
  return isElsewhere && current?.hasBroughtMedia !== true;
}

/** Whether the others may do better. */
function isLevelBad(status: number, level: Level | undefined): boolean {
  // What is missing in a level that has brought media is mostly missing in all of them.
  if (status === HTTP_NOT_FOUND) return level?.hasBroughtMedia !== true;
  // Without an answer the network is at fault, or the host.
  return status > 0;
}

/** There is an address that hasn't been tried. */
export function hasBackup(level: Level | undefined): boolean {
  return level !== undefined && level.urlId < level.url.length - 1;
}
