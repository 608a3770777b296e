import { useEffect, useEffectEvent, useRef } from "react";
import type { ValidWord } from "../model/transcript.ts";

/** Has the match at which the user looks brought into view, once for each match. */
export function useShownMatch(
  highlightWords: readonly ValidWord[],
  show: (word: ValidWord) => void,
): void {
  /** Begin of the match that was last shown; an edit elsewhere leaves the list alone. */
  const shownMatch = useRef<number>(undefined);
  const showHighlight = useEffectEvent(([word]: readonly ValidWord[]) => {
    const isShown = word?.begin_time === shownMatch.current;
    shownMatch.current = word?.begin_time;
    if (word && !isShown) show(word);
  });
  useEffect(() => showHighlight(highlightWords), [highlightWords]);
}
