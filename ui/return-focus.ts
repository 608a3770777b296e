import { useEffect, useState } from "react";

/**
 * The primitives give the focus back to a dialog's trigger only; a dialog opened from its owner's
 * state has none, and its user would start again at the top of the page. To be called by a component
 * that is mounted with the open panel; answers the panel's `onCloseAutoFocus`.
 */
export function useReturnFocus(
  onCloseAutoFocus: ((event: Event) => void) | undefined,
): (event: Event) => void {
  /** In the order in which the focus went to them. Those in the dialog are gone once it closes. */
  const [targets] = useState(() => new Set<EventTarget | null>([document.activeElement]));

  // A menu or list that opens a dialog hands the focus to its trigger when it is gone. An open dialog
  // refuses that before the trigger has the focus, so only the element that loses it can tell.
  useEffect(() => {
    const note = (event: FocusEvent) => targets.add(event.relatedTarget);
    document.addEventListener("focusout", note, true);
    return () => document.removeEventListener("focusout", note, true);
  }, [targets]);

  return (event) => {
    onCloseAutoFocus?.(event);
    const opener = [...targets].find(
      (target) => target instanceof HTMLElement && target !== document.body && target.isConnected,
    );
    if (event.defaultPrevented || !(opener instanceof HTMLElement)) return;
    event.preventDefault();
    opener.focus();
  };
}
