import { type RefObject, useEffect, useEffectEvent } from "react";

/** Runs the handler whenever the pointer is pressed outside the element. */
export function useClickOutside(
  element: RefObject<Element | null>,
  handler: (press: PointerEvent) => void,
): void {
  const run = useEffectEvent((press: PointerEvent) => {
    if (press.target instanceof Node && !element.current?.contains(press.target)) handler(press);
  });
  useEffect(() => {
    // Before anything on the page reacts to the press, and even if it keeps the press to itself.
    const listen = (press: PointerEvent) => run(press);
    document.addEventListener("pointerdown", listen, true);
    return () => document.removeEventListener("pointerdown", listen, true);
  }, []);
}
