/** The panels that the rail offers. */
export const SidePanelType = {
  Transcription: "transcript",
  Style: "style",
  Music: "music",
  Text: "text",
} as const;
export type SidePanelType = (typeof SidePanelType)[keyof typeof SidePanelType];
