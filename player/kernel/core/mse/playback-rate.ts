import type { Logger } from "#logging";
import type { PlaybackRateConfig } from "../../config.ts";

/** Writes the rules for a live delay into `config`, unless they are there. All times are seconds. */
export declare function buildPlaybackRateRules(
  logger: Logger,
  delay: number,
  step: number | undefined,
  config: PlaybackRateConfig | undefined,
  startDelay?: number,
): void;
