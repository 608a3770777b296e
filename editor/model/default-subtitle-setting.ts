/** The look of captions before a style is chosen. */
export const DefaultSubtitleSetting = {
  fontColor: "#FFFFFF",
  /** The engine's own face. */
  fontId: "-1",
  /** Without it, white letters are lost on a light film. */
  stroke: { color: 0x000000, width: 14 },
  /** Between two lines, in percent of the letters' height. */
  lineSpace: 25,
  /** From 0, the top, to 100. */
  defaultPositionY: 90,
  /** Font size from 1 to 100. */
  scale: 26,
};
