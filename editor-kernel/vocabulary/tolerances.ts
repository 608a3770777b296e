export { EPSILON } from "#draft";

/** A playing media element that is further than this from its expected position is repositioned. */
export const AV_OUT_OF_SYNC_TOLERANCE_SECONDS = 0.5;

/** Decode time-outs during playing after which the player goes buffering. */
export const RENDER_CONTINUE_LOST_FRAME_MAX = 5;
