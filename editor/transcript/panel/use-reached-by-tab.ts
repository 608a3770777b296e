import { type KeyboardEvent, useState } from "react";

/**
 * Whether the Tab key has just led into an element. The browser would also tell the keyboard's place after any
 * other key, when the selected words tell it already.
 */
export function useReachedByTab() {
  const [isReached, setReached] = useState(false);
  const listeners = {
    // The press of the key began where the keyboard was before.
    onKeyUpCapture: ({ key }: KeyboardEvent) => setReached(key === "Tab"),
    onKeyDownCapture: () => setReached(false),
    onBlurCapture: () => setReached(false),
  };
  return { isReached, listeners };
}
