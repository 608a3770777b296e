import type { KeyboardEvent } from "react";

const SCROLLS = /^(Arrow(Up|Down|Left|Right)|Page(Up|Down)|Home|End)$/;

/** For the `onKeyDown` of controls: the keys that they are used with don't scroll the page. */
export function keepPageStill(event: KeyboardEvent): void {
  if (SCROLLS.test(event.key)) event.preventDefault();
}
