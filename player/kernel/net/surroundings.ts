import type { KernelContext } from "../context/kernel-context.ts";
import type { Level } from "../source/level.ts";
import type { Surroundings } from "./patience.ts";
import type { LoaderConfig, LoaderContext } from "./request.ts";

/** The element stops a little before the end of what it has. */
const END_SEC = 0.5;
/** So long a level gets the chance to come back before another one is taken. */
const OTHER_LEVEL_AFTER_MS = 6000;

type Playback = Pick<KernelContext, "currentBuffer" | "currentTime" | "lctx" | "stat">;

/** How often, and for how long, something is asked for that playback stops without. */
export function settingsFor(
  playback: Playback & Pick<KernelContext, "config">,
  kind: "manifest" | "level" | "key",
): LoaderConfig {
  const { config } = playback;
  const maxRetry = config[`${kind}LoadingMaxRetry`];
  return {
    connectionTimeout: config[`${kind}ConnectionTimeout`],
    transmissionTimeout: config[`${kind}TransmissionTimeout`],
    retryDelay: config[`${kind}LoadingRetryDelay`],
    maxRetry,
    patience: patienceFor(playback, maxRetry),
  };
}

/** The same for the media themselves. */
export function mediaSettingsFor(playback: Playback & Pick<KernelContext, "config">): LoaderConfig {
  const { connectionTimeout, transmissionTimeout, maxRetry, retryDelay, breakpointContinuation } =
    playback.config;
  return {
    connectionTimeout,
    transmissionTimeout,
    maxRetry,
    retryDelay,
    breakpointContinuation,
    patience: patienceFor(playback, maxRetry),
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
function patienceFor(playback: Playback, maxRetry: number): Surroundings | undefined {
  if (maxRetry === 0) return undefined;
  return {
    get spareSec() {
      const { currentTime } = playback;
      const end = playback.currentBuffer(currentTime)?.end ?? currentTime;
      return Math.max(0, end - currentTime - END_SEC);
    },
    get isLive() {
      return playback.stat.isLive === true;
    },
    get knownHosts() {
      return playback.stat.knownHosts;
    },
    detourAfter: (status) => detourAfter(status, playback),
  };
}

function detourAfter(status: number, { lctx, stat }: Playback): number {
  // Fragments change their addresses on all levels together.
  const tracks = stat.multipart ? [...lctx.levels, ...lctx.audioTracks] : [lctx.current];
  if (tracks.length > 0 && tracks.every(hasBackup)) return 0;
  // Without an answer the network is at fault, and every level would fail.
  const hasLevel = stat.multipart && status > 0 && lctx.abr && lctx.abrLevels.length > 1;
  return hasLevel ? OTHER_LEVEL_AFTER_MS : Number.POSITIVE_INFINITY;
}

function hasBackup(level: Level | undefined): boolean {
  return level !== undefined && level.urlId < level.url.length - 1;
}
