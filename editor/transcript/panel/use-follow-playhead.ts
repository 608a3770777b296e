import { type RefObject, useEffect, useEffectEvent, useRef } from "react";
import type { ListImperativeAPI } from "react-virtualized";
import { store } from "#app/store";
import { currentTimeAtom } from "../../state/playback.ts";
import type { MergedSegment } from "../model/transcript.ts";

/** How long the transcript stays where the user has scrolled it, in milliseconds. */
const SCROLLING_RESET_INTERVAL = 3000;

/**
 * Keeps the row under the playhead in the middle of the list while the playhead moves. Gives a function
 * that lets the list rest for a while where the user has brought it.
 */
export function useFollowPlayhead(
  list: RefObject<ListImperativeAPI | null>,
  rows: readonly MergedSegment[],
): () => void {
  const shownRow = useRef(-1);
  const restsUntil = useRef(0);

  const follow = useEffectEvent(() => {
    if (performance.now() < restsUntil.current) return;
    const time = store.get(currentTimeAtom);
    const row = rows.findIndex(
      ({ adjustedBegin, adjustedEnd }) => adjustedBegin <= time && time < adjustedEnd,
    );
    if (row < 0 || row === shownRow.current) return;
    shownRow.current = row;
    list.current?.scrollToRow({ index: row, align: "center" });
  });
  useEffect(() => {
    follow();
    return store.sub(currentTimeAtom, () => follow());
  }, []);

  return () => {
    restsUntil.current = performance.now() + SCROLLING_RESET_INTERVAL;
    shownRow.current = -1;
  };
}
