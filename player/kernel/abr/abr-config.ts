/** The ways of choosing a level by measured speed, one for each kind of playback. */
export const AbrAlgorithmType = {
  MULTIPART: "multipart",
  VOD_MSE: "vodMse",
  NATIVE: "native",
  LIVE_FLV: "liveFlv",
} as const;

export type AbrAlgorithmType = (typeof AbrAlgorithmType)[keyof typeof AbrAlgorithmType];

/** What all of them can be told; bitrates are kbit/s. */
export interface AbrConfig {
  /** Without a history, playback starts at the level nearest to it. */
  initBitrate: number;
  /** But no higher than this, which a slow network carries too. */
  blindBitrate: number;
  /** History never starts playback above that level. */
  startBitrateLimit: boolean;
  /** A speed of the history is divided by it before the starting level is chosen. */
  speedPredictRatioOnStart: number;
  speedPredictRatio: number;
  /** Weight of the old value when a speed is smoothed. */
  smoothedSpeedRatio: number;
}
