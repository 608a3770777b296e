import type { PointerEvent } from "react";

function forgetPresses() {
  for (const trigger of document.querySelectorAll("[data-pressed]")) {
    trigger.removeAttribute("data-pressed");
  }
}

/**
 * For the trigger of a menu or a list. These give the focus back by script, which the browser takes for
 * the keyboard's doing: without the mark, a choice by mouse would leave a focus ring behind. The ring is
 * back with the next key.
 */
export function markPress<Trigger extends HTMLElement>(
  onPointerDown?: (event: PointerEvent<Trigger>) => void,
) {
  return (event: PointerEvent<Trigger>) => {
    event.currentTarget.setAttribute("data-pressed", "");
    document.addEventListener("keydown", forgetPresses, { once: true, capture: true });
    onPointerDown?.(event);
  };
}
