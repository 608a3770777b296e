import type { Logger } from "#logging";
import type { PlaybackRateConfig } from "./config.ts";

/**
 * Writes the rules for catching up with a live delay into `config`, unless they are there. All times
 * are seconds. The gaps between one rule's upper bound and the next one's lower keep the rate steady.
 */
export function buildPlaybackRateRules(
  logger: Logger,
  delay: number,
  step: number,
  config: PlaybackRateConfig | undefined,
  startDelay?: number,
): void {
  const d = Math.round(delay);
  if (!config || config.startDelay === d || d <= 0) return;
  config.startDelay = startDelay ?? d;
  config.rule = [
    { rate: 1.5, lower: d + 2 * step + 1, upper: Number.MAX_SAFE_INTEGER },
    { rate: 1.25, lower: d + step + 1, upper: d + 2 * step },
    { rate: 1.1, lower: d + 1, upper: d + step },
    { rate: 1, lower: 0, upper: d },
  ];
  logger.i("playback-rate", "update auto playbackRate delay: ", d, step, startDelay, config);
}
