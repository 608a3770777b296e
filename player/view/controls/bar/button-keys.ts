import type { KeyboardEvent, MouseEvent } from "react";

const isOn = ({ target }: { target: EventTarget }, selector: string) =>
  target instanceof Element && target.closest(selector) !== null;

/** A press on a button is for the button alone: the page's own keys for the film don't hear it. */
function keepSpace(event: KeyboardEvent): void {
  if (event.key === " " && isOn(event, "button")) event.stopPropagation();
}

/** For the element that holds the buttons. */
export const buttonKeys = {
  /** A click leaves the focus where it was. Else the next press of the space bar would click again. */
  onMouseDown(event: MouseEvent): void {
    if (isOn(event, "button, [role=slider]")) event.preventDefault();
  },
  onKeyDown: keepSpace,
  onKeyUp: keepSpace,
};
