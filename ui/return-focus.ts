import { useEffect, useState } from "react";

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
  /** In the order in which they had the focus. Those in the dialog are gone once it closes. */
  const [focused] = useState(() => new Set([lastingTarget(document.activeElement)]));

  // A list that opens a dialog may still be there. Once it is gone it hands the focus to its trigger,
  // from where the dialog takes it back.
  useEffect(() => {
    const note = ({ target }: FocusEvent) => {
      if (target instanceof Element) focused.add(lastingTarget(target));
    };
    document.addEventListener("focusin", note, true);
    return () => document.removeEventListener("focusin", note, true);
  }, [focused]);

  return (event) => {
    onCloseAutoFocus?.(event);
    const opener = [...focused].find((element) => element?.isConnected);
    if (event.defaultPrevented || !opener) return;
    event.preventDefault();
    opener.focus();
  };
}
