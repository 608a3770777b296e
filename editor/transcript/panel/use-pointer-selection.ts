import { type RefObject, useEffect, useEffectEvent } from "react";
import { findNearestWord } from "./nearest-word.ts";
import type { WordSelection } from "./use-word-selection.ts";

/** Presses there have a meaning of their own, and leave the selection as it is. */
const IMMUNE = [
  "button",
  "[role=dialog]",
  "[role=menu]",
  "[data-radix-popper-content-wrapper]",
  "[data-immune]",
  "[data-immune_to_use_word_selection]",
].join();

/** A press that moves less is a click; in pixels, like the other one. */
const DRAG_START = 4;
/** So close to its upper and lower edge, a dragged selection scrolls the list. */
const SCROLL_ZONE = 24;

/**
 * Selects words by a press, by dragging, and by a press with Shift up to another word. A press elsewhere
 * on the page ends the selection.
 * @param placeOf place of the word with this key among the shown ones
 */
export function usePointerSelection(
  list: RefObject<HTMLElement | null>,
  placeOf: (key: string) => number,
  { select, finish, clear }: WordSelection,
): void {
  /** Gives the place of the pressed word; nothing when no selection begins. */
  const press = useEffectEvent(({ target, button, shiftKey }: PointerEvent) => {
    if (button !== 0 || !(target instanceof Element) || target.closest(IMMUNE)) return undefined;
    const key = target.closest<HTMLElement>("[data-word-id]")?.dataset.wordId;
    if (key === undefined || !list.current?.contains(target)) {
      // Its scroll bar belongs to the list itself.
      if (target !== list.current) clear();
      return undefined;
    }
    const place = placeOf(key);
    select(place, shiftKey);
    return place;
  });

  const drag = useEffectEvent(({ clientX, clientY }: PointerEvent) => {
    if (!list.current) return undefined;
    const { top, bottom } = list.current.getBoundingClientRect();
    const above = Math.min(clientY - top - SCROLL_ZONE, 0);
    const below = Math.max(clientY - bottom + SCROLL_ZONE, 0);
    list.current.scrollTop += (above + below) / 2;
    const key = findNearestWord(list.current, clientX, Math.min(Math.max(clientY, top), bottom));
    if (key === undefined) return undefined;
    const place = placeOf(key);
    select(place, true);
    return place;
  });

  const release = useEffectEvent(finish);

  useEffect(() => {
    let stop = () => {};
    const start = (first: PointerEvent) => {
      let place = press(first);
      if (place === undefined) return;
      const listeners = new AbortController();
      let pointer = first;
      let frame = 0;
      // Frame by frame, since the words also move under a pointer that rests.
      const follow = () => {
        place = drag(pointer) ?? place;
        frame = requestAnimationFrame(follow);
      };
      const move = (moved: PointerEvent) => {
        pointer = moved;
        const way = Math.hypot(moved.clientX - first.clientX, moved.clientY - first.clientY);
        if (frame === 0 && way >= DRAG_START) follow();
      };
      stop = () => {
        cancelAnimationFrame(frame);
        listeners.abort();
      };
      const end = () => {
        stop();
        if (place !== undefined) release(place);
      };
      const { signal } = listeners;
      document.addEventListener("pointermove", move, { signal });
      document.addEventListener("pointerup", end, { signal });
      document.addEventListener("pointercancel", end, { signal });
    };
    document.addEventListener("pointerdown", start);
    return () => {
      document.removeEventListener("pointerdown", start);
      stop();
    };
  }, []);
}
