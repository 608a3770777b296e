import { SHORTCUT_ACTIONS, type ShortcutAction } from "./actions.ts";

/** By key, after its modifiers in this order. "Ctrl" is also the command key of a Mac. */
const actions: Partial<Record<string, ShortcutAction>> = {
  ArrowLeft: SHORTCUT_ACTIONS.SKIP_BACK,
  ArrowRight: SHORTCUT_ACTIONS.SKIP_FORWARD,
  " ": SHORTCUT_ACTIONS.PLAY_PAUSE,
  "-": SHORTCUT_ACTIONS.TIMELINE_ZOOM_OUT,
  "+": SHORTCUT_ACTIONS.TIMELINE_ZOOM_IN,
  // Most keyboards have "+" on the key of "=", above it.
  "Shift +": SHORTCUT_ACTIONS.TIMELINE_ZOOM_IN,
  "=": SHORTCUT_ACTIONS.TIMELINE_ZOOM_IN,
  Home: SHORTCUT_ACTIONS.TIMELINE_START,
  End: SHORTCUT_ACTIONS.TIMELINE_END,
  "Shift Z": SHORTCUT_ACTIONS.TIMELINE_FIT,
  Delete: SHORTCUT_ACTIONS.DELETE_CLIP,
  Backspace: SHORTCUT_ACTIONS.DELETE_CLIP,
  S: SHORTCUT_ACTIONS.SPLIT_CLIP,
  ArrowDown: SHORTCUT_ACTIONS.NEXT_CLIP,
  ArrowUp: SHORTCUT_ACTIONS.PREV_CLIP,
  Enter: SHORTCUT_ACTIONS.EDIT_TEXT,
  "Ctrl S": SHORTCUT_ACTIONS.SAVE_PROJECT,
  "Ctrl Z": SHORTCUT_ACTIONS.UNDO,
  "Ctrl Shift Z": SHORTCUT_ACTIONS.REDO,
};

const onceOnly = new Set<ShortcutAction>([
  SHORTCUT_ACTIONS.PLAY_PAUSE,
  SHORTCUT_ACTIONS.DELETE_CLIP,
  SHORTCUT_ACTIONS.SPLIT_CLIP,
  SHORTCUT_ACTIONS.SAVE_PROJECT,
]);

/** What a key press asks for. */
export function actionOf(press: KeyboardEvent): ShortcutAction | undefined {
  const parts = [
    press.altKey && "Alt",
    (press.ctrlKey || press.metaKey) && "Ctrl",
    press.shiftKey && "Shift",
    press.key.length === 1 ? press.key.toUpperCase() : press.key,
  ];
  return actions[parts.filter(Boolean).join(" ")];
}

/** Whether a held key asks again for what it must not do again and again. */
export function isRepetition(press: KeyboardEvent, action: ShortcutAction): boolean {
  return press.repeat && onceOnly.has(action);
}

/** A dialog covers the page, and an open list is walked by letters too. */
const TAKES_ALL_KEYS = "[aria-modal=true], [role=menu], [role=listbox]";
const TEXT_FIELD = "input:not([type=file], [type=color]), textarea, select, [contenteditable]";
/** Plain buttons leave Space to playback; a menu may just have been opened by it. */
const TAKES_SPACE =
  "input, [role=checkbox], [role=switch], [role=radio][aria-checked=false], [role=combobox], [aria-haspopup=menu][aria-expanded=true]";

/** Letters choose from a closed list too. */
const TAKES_LETTERS = "[role=combobox]";

/** Enter presses what has the focus, unless that is pressed already. */
const TAKES_ENTER = "input, button, a, [role=button]:not([aria-pressed=true])";

/** Whether the control that has the focus needs a key press itself. */
export function isTakenByControl(press: KeyboardEvent): boolean {
  const { target } = press;
  if (!(target instanceof Element)) return false;
  if (target.closest(TAKES_ALL_KEYS) || target.closest(TEXT_FIELD)) return true;
  // Before the next line: the kit's buttons prevent their own press.
  if (press.key === " ") return target.matches(TAKES_SPACE);
  if (press.defaultPrevented) return true;
  if (press.key === "Enter") return target.matches(TAKES_ENTER);
  const isLetter = press.key.length === 1 && !press.ctrlKey && !press.metaKey;
  return isLetter && target.matches(TAKES_LETTERS);
}
