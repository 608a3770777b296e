import type { CallbackList } from "./callback-list.ts";

export const SlotPos = {
  PLAY_BAR_LEFT: "playBarLeft",
  PLAY_BAR_RIGHT: "playBarRight",
  CONTEXT_MENU: "contextMenu",
} as const;

export type SlotPos = (typeof SlotPos)[keyof typeof SlotPos];

export const SlotBtnType = { BTN: "btn", LIST: "list" } as const;

export type SlotBtnType = (typeof SlotBtnType)[keyof typeof SlotBtnType];

/** A button or a menu entry that a plugin offers to the control bar. */
export interface SlotButton {
  /** A single button, or one with a list of choices. */
  type: SlotBtnType;
  slotPos: SlotPos;
  /** Stands as "data-xq-role" on what the control bar draws. */
  role?: string;
  /** The icon of a button on the play bar, which isn't drawn without one. */
  svgRaw?: string;
  /** The tip of a button on the play bar. */
  getTips?(): string;
  /** The text of a menu entry, which isn't shown without one. */
  getText?(): string;
  getChecked?(): boolean;
  onClick?(): void;
  /** The plugin calls it when the mark, the texts or the choice change. */
  callback?: CallbackList<boolean>;
  list?: SlotChoice[];
  /** Index of the current choice. */
  selected?: number;
}

export interface SlotChoice {
  getText?(): string;
  onClick?(): void;
}
