import type { KeyboardEvent } from "react";

const scrolls = /^(Arrow(Up|Down|Left|Right)|Page(Up|Down)|Home|End)$/;

/** For the `onKeyDown` of controls: the keys that they are used with don't scroll the page. */
export function keepPageStill(event: KeyboardEvent): void {
  if (scrolls.test(event.key)) event.preventDefault();
}
