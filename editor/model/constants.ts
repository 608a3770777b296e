/** Values that several parts of the editor share. Lengths are pixels where nothing else is said. */

/** The editor's time grid: one frame, in seconds. */
export const FRAME_DURATION = 0.04;
/** No edit on the timeline leaves a clip shorter: five frames, in seconds. */
export const MIN_CLIP_DURATION = 0.2;

export const SIDE_BAR_WIDTH = 54;
export const SIDE_PANEL_MIN_WIDTH = 380;
/** Panel of found material, beside the side panel. */
export const MATERIAL_PANEL_WIDTH = 360;

/** Words of one caption line. */
export const MIN_WORDS_PER_LINE = 5;
export const MAX_WORDS_PER_LINE = 50;

/** Silences of the transcript are shown from this length on, in milliseconds. */
export const GAP_WORD_SHOW_THRESHOLD = 500;
/** How long the transcript stays where the user has scrolled it, in milliseconds. */
export const SCROLLING_RESET_INTERVAL = 3000;

/** The look of captions before a style is chosen. */
export const DefaultSubtitleSetting = {
  fontColor: "#FFFFFF",
  /** The engine's own face. */
  fontId: "-1",
  /** Without it, white letters are lost on a light film. */
  stroke: { color: 0x000000, width: 14 },
  /** From 0, the top, to 100. */
  defaultPositionY: 90,
  /** Font size from 1 to 100. */
  scale: 26,
};
