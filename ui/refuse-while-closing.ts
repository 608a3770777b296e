import type { MouseEvent } from "react";

/**
 * The `onClickCapture` of a panel that fades out. Until it is gone, its buttons and entries can be
 * pressed: the second half of a double click, or Enter held down, would do the same thing twice.
 */
export function refuseWhileClosing(event: MouseEvent<HTMLElement>) {
  if (event.currentTarget.dataset.state !== "closed") return;
  event.preventDefault();
  event.stopPropagation();
}
