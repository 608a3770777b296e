/** The ways of choosing a level by measured speed, one for each kind of playback. */
export const AbrAlgorithmType = {
  MULTIPART: "multipart",
  VOD_MSE: "vodMse",
  NATIVE: "native",
  LIVE_FLV: "liveFlv",
} as const;

export type AbrAlgorithmType = (typeof AbrAlgorithmType)[keyof typeof AbrAlgorithmType];

/** What all of them can be told; bitrates are kbit/s. */
export class AbrConfig {
  /** Without a history, playback starts at the level nearest to it. */
  initBitrate = 3000;
  /** But no higher than this, which a slow network carries too. */
  blindBitrate = Number.POSITIVE_INFINITY;
  /** History never starts playback above that level. */
  startBitrateLimit = true;
  /** A speed of the history is divided by it before the starting level is chosen. */
  speedPredictRatioOnStart = 3;
  speedPredictRatio = 1.5;
  /** Weight of the old value when a speed is smoothed. */
  smoothedSpeedRatio = 0.9;
}
