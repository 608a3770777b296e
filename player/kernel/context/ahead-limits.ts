/** How far ahead of the playhead media are loaded. */

/** A film gets over some twenty seconds without network, at whatever moment they come. */
const USUAL_SEC = 30;
/** Of media that are so large that browsers wouldn't hold more. */
const LEAST_SEC = 16;
/** 100 MB, in kbit: source buffers take that of pictures, or a little more. */
const MAX_SIZE = 800_000;
const RECOVER_RATIO = 0.8;

/** Buffered seconds at which downloading pauses, and below which it goes on. */
interface AheadLimits {
  max: number;
  recover: number;
}

/** `mediaRate` in kbit/s, 0 while unknown. */
export function aheadLimitsFor(mediaRate: number): AheadLimits {
  const max = Math.min(USUAL_SEC, Math.max(LEAST_SEC, MAX_SIZE / mediaRate));
  return { max, recover: RECOVER_RATIO * max };
}
