import { useEffect } from "react";
import { store } from "#app/store";
import { looksOf } from "../model/track-model.ts";
import { isDraftEdited, recordHistory } from "../state/history.ts";
import { aspectRatioAtom, draftAtom } from "../state/model.ts";
import { relayCaptions } from "./caption-edits.ts";
import { captionLayoutOf } from "./caption-layout.ts";

/** Keeps the captions at their position when the frame takes another shape, in the same step. */
export function useKeptPosition(): void {
  useEffect(() => {
    let last = store.get(aspectRatioAtom);
    return store.sub(aspectRatioAtom, () => {
      const before = last;
      const now = store.get(aspectRatioAtom);
      last = now;
      if (now.num * before.den === before.num * now.den) return;
      // An Undo or Redo has put the captions where they were with this shape.
      if (!isDraftEdited()) return;
      const { captions } = looksOf(store.get(draftAtom));
      store.set(draftAtom, relayCaptions(captionLayoutOf(captions, before)));
      recordHistory();
    });
  }, []);
}
