/** Lengths of the timeline, in pixels. */

export const TOOLBAR_HEIGHT = 50;
export const RULER_HEIGHT = 26;
export const SCROLLBAR_HEIGHT = 12;
/** Left of the timeline's beginning. */
export const GUTTER = 28;
/** Behind the last clip. */
export const ROOM_AFTER_CONTENT = 200;

export const MAIN_ROW_HEIGHT = 92;
export const ROW_HEIGHT = 40;
/** With the film and one other row in sight. */
export const LEAST_PANEL_HEIGHT =
  TOOLBAR_HEIGHT + RULER_HEIGHT + MAIN_ROW_HEIGHT + ROW_HEIGHT + SCROLLBAR_HEIGHT;
/** Between a row's edge and its clips. */
export const ROW_MARGIN = 6;
/** On the main track the pictures of the film lie over its waveform. */
export const THUMBNAIL_HEIGHT = 48;
export const WAVEFORM_HEIGHT = 32;
/** A clip that isn't wider shows what belongs to it outside of itself. */
export const NARROW_CLIP = 32;
