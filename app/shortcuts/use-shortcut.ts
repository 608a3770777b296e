import { useEffect, useEffectEvent } from "react";
import type { ShortcutAction } from "./actions.ts";
import { blockShortcuts, registerShortcutHandler, type ShortcutHandler } from "./registry.ts";

/** While the component is mounted, the action's key runs the handler of the latest render. */
export function useShortcut(action: ShortcutAction, handler: ShortcutHandler): void {
  const run = useEffectEvent(handler);
  useEffect(() => registerShortcutHandler(action, (press) => run(press)), [action]);
}

/** No shortcut runs while the component is mounted. */
export function useBlockShortCut(): void {
  useEffect(blockShortcuts, []);
}
