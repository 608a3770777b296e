import type { KeyboardEvent, RefObject } from "react";

/**
 * While an element covers the page, keys that aren't for it reach nobody: a press comes from the page
 * when the control that had the focus is gone or disabled. Answers what ends this.
 */
export function keepKeysFromPage(cover: RefObject<HTMLElement | null>): () => void {
  const keep = (press: globalThis.KeyboardEvent) => {
    if (press.target instanceof Node && cover.current?.contains(press.target)) return;
    press.stopPropagation();
    // These lead back into the cover, or end it.
    if (press.key !== "Tab" && press.key !== "Escape") press.preventDefault();
  };
  document.addEventListener("keydown", keep, { capture: true });
  return () => document.removeEventListener("keydown", keep, { capture: true });
}

/** For the cover's `onKeyDown`: its controls have got the key by then. */
export const keepKey = (press: KeyboardEvent) => press.stopPropagation();
