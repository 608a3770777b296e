import { SHORTCUT_ACTIONS, type ShortcutAction } from "./actions.ts";
import { actionOf, isRepetition, isTakenByControl } from "./keys.ts";

export type ShortcutHandler = (press: KeyboardEvent) => void;

const registered = new Set<{ action: ShortcutAction; handler: ShortcutHandler }>();

/** A key press runs every handler of its action. Returns what removes this one. */
export function registerShortcutHandler(
  action: ShortcutAction,
  handler: ShortcutHandler,
): () => void {
  const entry = { action, handler };
  registered.add(entry);
  document.addEventListener("keydown", save, { capture: true });
  document.addEventListener("keydown", runOthers);
  return () => {
    registered.delete(entry);
    if (registered.size > 0) return;
    document.removeEventListener("keydown", save, { capture: true });
    document.removeEventListener("keydown", runOthers);
  };
}

/** Shortcuts rest while any reason is left, but for saving. */
const reasonsToRest = new Set<symbol>();
const flagged = Symbol("setShortcutBlocked");

/** Whoever blocks the shortcuts here releases them, at the latest when it goes away. */
export function setShortcutBlocked(isBlocked: boolean): void {
  if (isBlocked) reasonsToRest.add(flagged);
  else reasonsToRest.delete(flagged);
}

/** Blocks the shortcuts until the returned function is called, whatever others do. */
export function blockShortcuts(): () => void {
  const reason = Symbol("blockShortcuts");
  reasonsToRest.add(reason);
  return () => {
    reasonsToRest.delete(reason);
  };
}

/** Nothing on a page keeps its user from saving: hears a press before the boxes that keep theirs from the page. */
function save(press: KeyboardEvent) {
  const action = actionOf(press);
  if (action === SHORTCUT_ACTIONS.SAVE_PROJECT) runHandlers(press, action);
}

function runOthers(press: KeyboardEvent) {
  const action = actionOf(press);
  if (!action || action === SHORTCUT_ACTIONS.SAVE_PROJECT) return;
  if (reasonsToRest.size === 0 && !isTakenByControl(press)) runHandlers(press, action);
}

function runHandlers(press: KeyboardEvent, action: ShortcutAction) {
  const entries = [...registered].filter((entry) => entry.action === action);
  if (entries.length === 0) return;
  press.preventDefault();
  if (isRepetition(press, action)) return;
  for (const { handler } of entries) handler(press);
}
