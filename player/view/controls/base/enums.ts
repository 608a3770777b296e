export const DanmakuControlsPos = { BOTTOM: "bottom", PLAY_BAR: "playBar", NONE: "none" } as const;

export type DanmakuControlsPos = (typeof DanmakuControlsPos)[keyof typeof DanmakuControlsPos];

export const ContextMenuItemId = {
  VERSION: "version",
  LOOP: "loop",
  PLAY_INFO: "playInfo",
  MIRROR: "mirror",
  ROTATE: "rotate",
  PIP: "pip",
} as const;

/** The look of a button. */
export enum ButtonState {
  DEFAULT = 0,
  HOVER = 1,
  DISABLED = 2,
}

/** The layer that is open over the play bar: there is one at most. */
export const FloatLayer = {
  NONE: 0,
  PREVIEW: 1,
  PLAYBACK_RATE: 2,
  LEVEL: 3,
  AUDIO_LEVEL: 4,
  VOLUME: 5,
  OVERFLOW: 6,
  /** Of a plugin's list, plus its position among the buttons of all plugins. */
  PLUGIN: 100,
} as const;
