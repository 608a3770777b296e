import { isHlsBox } from "../source/box.ts";
import { KernelConfig, type KernelOptions, MEBIBYTE, type PlaybackRateConfig } from "./config.ts";

/** For callers that say that the source is a playlist. */
const playlistDefaults: KernelOptions = { maxRetry: 1 };

export const ConfigProcessor = {
  /** Makes the settings of a kernel from those of its caller, which stay as they are. */
  processConfig(options: KernelOptions): KernelConfig {
    const { src, preprocessUrl, logger, ...plain } = options;
    // Whatever can't travel to a worker is left out here already.
    const given: KernelOptions = JSON.parse(JSON.stringify(plain));
    const config = new KernelConfig();
    if (given.isLive === true) config.videoFrameBufferSize = 100 * MEBIBYTE;
    if (isHlsBox(given.box)) Object.assign(config, playlistDefaults);
    Object.assign(config, given);
    if (src !== undefined) config.src = src;
    if (preprocessUrl !== undefined) config.preprocessUrl = preprocessUrl;
    if (logger !== undefined) config.logger = logger;

    if (typeof Worker === "undefined") config.webWorker = false;
    config.startPlayBufferSec = Math.min(5, Math.max(0, config.startPlayBufferSec));
    config.autoPlaybackRateConf &&= withValidRules(config.autoPlaybackRateConf);
    return config;
  },
};

function withValidRules(rates: PlaybackRateConfig): PlaybackRateConfig {
  const rule = rates.rule
    ?.filter(({ rate, lower, upper }) => upper > lower && rate > 0)
    .sort((a, b) => b.rate - a.rate);
  // One rule alone would have nothing to change to.
  return rule && rule.length >= 2 ? { ...rates, rule } : rates;
}
