/** The element's frame counters, or those of the software renderer. */
export type FrameCounts = Pick<VideoPlaybackQuality, "totalVideoFrames" | "droppedVideoFrames">;

export interface FrameRates {
  decoded: number;
  dropped: number;
  decodedFPS: number;
  droppedFPS: number;
}

/** Turns frame counters into rates. */
export declare class FpsMeter {
  reset(): void;
  getFPS(counts: FrameCounts | undefined): FrameRates | undefined;
}
