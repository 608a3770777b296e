import type { Draft } from "immer";
import { useEffect, useRef } from "react";
import { store } from "#app";
import type { TrackModel } from "../model/track-model.ts";
import { recordHistory } from "../state/history.ts";
import { draftAtom } from "../state/model.ts";

/** Milliseconds after which a value has come to rest. */
const REST = 300;

/**
 * `editDraft` for a value that changes while it is dragged: every change shows at once, and together they
 * are one step of the history.
 */
export function useDraggedEdit(): (recipe: (draft: Draft<TrackModel>) => void) => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const record = () => {
    clearTimeout(timer.current);
    timer.current = undefined;
    recordHistory();
  };
  useEffect(
    () => () => {
      if (timer.current === undefined) return;
      clearTimeout(timer.current);
      recordHistory();
    },
    [],
  );
  return (recipe) => {
    store.set(draftAtom, recipe);
    clearTimeout(timer.current);
    timer.current = setTimeout(record, REST);
  };
}
