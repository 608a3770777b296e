import { useState } from "react";

/** A menu is gone by the time its dialog closes, so an entry of it stands for the menu's trigger. */
function lastingTarget(element: Element | null): HTMLElement | null {
  const menu = element?.closest('[role="menu"]');
  if (menu) {
    const trigger = document.getElementById(menu.getAttribute("aria-labelledby") ?? "");
    return trigger && lastingTarget(trigger);
  }
  return element instanceof HTMLElement && element !== document.body ? element : null;
}

/**
 * The primitives give the focus back to a dialog's trigger only; a dialog opened from its owner's
 * state has none, and its user would start again at the top of the page. To be called by a component
 * that is mounted with the open panel; answers the panel's `onCloseAutoFocus`.
 */
export function useReturnFocus(
  onCloseAutoFocus: ((event: Event) => void) | undefined,
): (event: Event) => void {
  const [opener] = useState(() => lastingTarget(document.activeElement));
  return (event) => {
    onCloseAutoFocus?.(event);
    if (event.defaultPrevented || !opener?.isConnected) return;
    event.preventDefault();
    opener.focus();
  };
}
