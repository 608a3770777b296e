/** Two times (seconds) or numbers are equal when they differ by less than this. */
export const EPSILON = 0.001;

/** A playing media element that is further than this from its expected position is repositioned. */
export const AV_OUT_OF_SYNC_TOLERANCE_SECONDS = 0.5;

/** Decode time-outs during playing after which the player goes buffering. */
export const RENDER_CONTINUE_LOST_FRAME_MAX = 5;
