import { useCallback, useEffect, useRef } from "react";

interface PointerFollower {
  onMove: (pointer: PointerEvent) => void;
  onRelease: (pointer: PointerEvent) => void;
  /** The user has pressed Escape, or the pointer is gone: all is to be as before. */
  onGiveUp?: () => void;
}

/** Follows the pointer from a press to its release, wherever it goes. Ends with the component. */
export function useFollowPointer(): (follower: PointerFollower) => void {
  const running = useRef<AbortController>(undefined);
  useEffect(() => () => running.current?.abort(), []);
  return useCallback(({ onMove, onRelease, onGiveUp }: PointerFollower) => {
    running.current?.abort();
    const following = new AbortController();
    running.current = following;
    const options = { signal: following.signal, capture: true };
    const giveUp = () => {
      following.abort();
      onGiveUp?.();
    };
    let frame = 0;
    // Frame by frame, since the timeline may also be scrolled under a pointer that rests.
    const follow = (pointer: PointerEvent) => {
      cancelAnimationFrame(frame);
      onMove(pointer);
      frame = requestAnimationFrame(() => follow(pointer));
    };
    following.signal.addEventListener("abort", () => cancelAnimationFrame(frame));
    window.addEventListener("pointermove", follow, options);
    window.addEventListener(
      "pointerup",
      (pointer) => {
        following.abort();
        onRelease(pointer);
      },
      options,
    );
    window.addEventListener("pointercancel", giveUp, options);
    window.addEventListener(
      "keydown",
      (press) => {
        if (press.key !== "Escape") return;
        press.stopPropagation();
        giveUp();
      },
      options,
    );
  }, []);
}
