import { type MouseEvent, useRef } from "react";

/**
 * Hears of a word that is pressed twice. The first press may have been on the operations bar, which was over
 * the word: that one doesn't count.
 */
export function useDoublePressedWord(onDoublePress: () => void) {
  const firstPressed = useRef<Element>(null);
  return {
    onMouseDown: ({ target, detail }: MouseEvent) => {
      if (detail === 1) firstPressed.current = wordElementOf(target);
    },
    onDoubleClick: ({ target }: MouseEvent) => {
      const word = wordElementOf(target);
      if (word !== null && word === firstPressed.current) onDoublePress();
    },
  };
}

function wordElementOf(target: EventTarget): Element | null {
  return target instanceof Element ? target.closest("[data-word-id]") : null;
}
