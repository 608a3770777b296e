/** What a key press can ask for, wherever the handler is. */
export const SHORTCUT_ACTIONS = {
  SKIP_BACK: "skip-back",
  SKIP_FORWARD: "skip-forward",
  PLAY_PAUSE: "play-pause",
  TIMELINE_ZOOM_OUT: "timeline-zoom-out",
  TIMELINE_ZOOM_IN: "timeline-zoom-in",
  TIMELINE_START: "timeline-start",
  TIMELINE_END: "timeline-end",
  TIMELINE_FIT: "timeline-fit",
  DELETE_CLIP: "delete-clip",
  SPLIT_CLIP: "split-clip",
  NEXT_CLIP: "next-clip",
  PREV_CLIP: "prev-clip",
  SAVE_PROJECT: "save-project",
  UNDO: "undo",
  REDO: "redo",
} as const;
export type ShortcutAction = (typeof SHORTCUT_ACTIONS)[keyof typeof SHORTCUT_ACTIONS];

interface Shortcut {
  action: ShortcutAction;
  /** Fires again and again while the key is held. */
  repeats?: true;
}

const { UNDO, REDO, SKIP_BACK, SKIP_FORWARD, NEXT_CLIP, PREV_CLIP, ...once } = SHORTCUT_ACTIONS;

/** By the key, with the modifiers in this order; "Ctrl" is also the Mac's command key. */
const shortcuts: Record<string, Shortcut | undefined> = {
  ArrowLeft: { action: SKIP_BACK, repeats: true },
  ArrowRight: { action: SKIP_FORWARD, repeats: true },
  ArrowDown: { action: NEXT_CLIP, repeats: true },
  ArrowUp: { action: PREV_CLIP, repeats: true },
  " ": { action: once.PLAY_PAUSE },
  "-": { action: once.TIMELINE_ZOOM_OUT, repeats: true },
  "+": { action: once.TIMELINE_ZOOM_IN, repeats: true },
  // Where "+" needs the Shift key, and the same key without it.
  "Shift +": { action: once.TIMELINE_ZOOM_IN, repeats: true },
  "=": { action: once.TIMELINE_ZOOM_IN, repeats: true },
  Home: { action: once.TIMELINE_START },
  End: { action: once.TIMELINE_END },
  "Shift Z": { action: once.TIMELINE_FIT },
  Delete: { action: once.DELETE_CLIP },
  Backspace: { action: once.DELETE_CLIP },
  S: { action: once.SPLIT_CLIP },
  "Ctrl S": { action: once.SAVE_PROJECT },
  "Ctrl Z": { action: UNDO, repeats: true },
  "Ctrl Shift Z": { action: REDO, repeats: true },
};

export type KeyPress = Pick<
  KeyboardEvent,
  "key" | "ctrlKey" | "metaKey" | "shiftKey" | "altKey" | "repeat"
>;

export function actionOf(press: KeyPress): ShortcutAction | undefined {
  if (press.altKey) return undefined;
  const names = [
    (press.ctrlKey || press.metaKey) && "Ctrl",
    press.shiftKey && "Shift",
    press.key.length === 1 ? press.key.toUpperCase() : press.key,
  ];
  const shortcut = shortcuts[names.filter(Boolean).join(" ")];
  return press.repeat && !shortcut?.repeats ? undefined : shortcut?.action;
}
