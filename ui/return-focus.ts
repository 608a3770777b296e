import { useEffect, useRef, useState } from "react";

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
  const [focused] = useState(() => lastingTarget(document.activeElement));
  const opener = useRef(focused);

  // A list is gone before the dialog that it opens is there. It still hands the focus to its trigger,
  // a moment later, from where the dialog takes it back.
  useEffect(() => {
    if (opener.current) return;
    const learn = ({ target }: FocusEvent) => {
      if (target instanceof Element) opener.current = lastingTarget(target);
    };
    const stop = () => document.removeEventListener("focusin", learn, true);
    document.addEventListener("focusin", learn, { capture: true, once: true });
    const timer = setTimeout(stop);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, []);

  return (event) => {
    onCloseAutoFocus?.(event);
    if (event.defaultPrevented || !opener.current?.isConnected) return;
    event.preventDefault();
    opener.current.focus();
  };
}
