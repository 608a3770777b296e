/** The editor's time grid: one frame, in seconds. */
export const FRAME_DURATION = 0.04;
const FRAMES_PER_SECOND = Math.round(1 / FRAME_DURATION);
/** No edit on the timeline leaves a clip shorter: five frames, in seconds. */
export const MIN_CLIP_DURATION = 0.2;

/** The nearest time at which a frame begins. */
export function getSafeFpsTime(seconds: number): number {
  return Math.round(seconds * FRAMES_PER_SECOND) / FRAMES_PER_SECOND;
}
