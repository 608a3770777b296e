import { actionOf, type ShortcutAction } from "./actions.ts";

export type ShortcutHandler = (event: KeyboardEvent) => void;

const handlers = new Map<ShortcutAction, Set<{ run: ShortcutHandler }>>();
/** Why no key press may run a handler now. */
const reasons = new Set<symbol>();

/** Every handler of an action runs when its key is pressed. */
export function registerShortcutHandler(
  action: ShortcutAction,
  handler: ShortcutHandler,
): () => void {
  const entry = { run: handler };
  const entries = handlers.get(action) ?? new Set();
  handlers.set(action, entries.add(entry));
  document.addEventListener("keydown", runHandlers);
  return () => void entries.delete(entry);
}

/** Shortcuts rest until the returned function is called, and while anyone else blocks them. */
export function blockShortcuts(): () => void {
  const reason = Symbol("block");
  reasons.add(reason);
  return () => void reasons.delete(reason);
}

function runHandlers(event: KeyboardEvent) {
  const action = actionOf(event);
  const entries = action && handlers.get(action);
  if (!entries?.size || reasons.size > 0) return;
  event.preventDefault();
  for (const { run } of [...entries]) run(event);
}
