/** Fullscreen by the system, or an element that fills the window. */
export const FullscreenType = { SYSTEM: "system", WINDOW: "window" } as const;

export type FullscreenType = (typeof FullscreenType)[keyof typeof FullscreenType];

/** Where plugins draw: beside the picture, over it, or over picture and all that lies on it. */
export const SubContainerType = {
  VIDEO: "video",
  VIDEO_INTERACTIVE: "videoInteractive",
  DEFAULT: "default",
} as const;

export type SubContainerType = (typeof SubContainerType)[keyof typeof SubContainerType];

export const PlayerErrorCode = {
  /** The container wasn't found. */
  CTOR_ERROR: 10000,
} as const;
