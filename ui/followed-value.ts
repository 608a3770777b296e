import { useState } from "react";

/**
 * State that starts as the caller's value and becomes it again whenever that value changes, so a
 * widget shows what was just entered before its caller answers.
 */
export function useFollowedValue<T>(
  value: T,
  isSame: (a: T, b: T) => boolean = Object.is,
): [shown: T, show: (next: T) => void] {
  const [shown, show] = useState(value);
  const [followed, setFollowed] = useState(value);
  if (!isSame(value, followed)) {
    setFollowed(value);
    show(value);
  }
  return [shown, show];
}
