import { useEffect, useEffectEvent } from "react";
import type { ShortcutAction } from "./actions.ts";
import { blockShortcuts, registerShortcutHandler, type ShortcutHandler } from "./registry.ts";

/** Runs the latest handler when the action's key is pressed, while the component is mounted. */
export function useShortcut(action: ShortcutAction, handler: ShortcutHandler): void {
  const run = useEffectEvent(handler);
  useEffect(() => registerShortcutHandler(action, (event) => run(event)), [action]);
}

/** Keeps all shortcuts from running while the component is mounted, or while `isBlocking`. */
export function useBlockShortCut(isBlocking = true): void {
  useEffect(() => (isBlocking ? blockShortcuts() : undefined), [isBlocking]);
}
