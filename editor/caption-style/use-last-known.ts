import { useState } from "react";

/** The value, or the last one that there was since the widget is shown. */
export function useLastKnown<T>(value: T | undefined, first: T): T {
  const [known, setKnown] = useState(first);
  if (value === undefined || value === known) return known;
  setKnown(value);
  return value;
}
