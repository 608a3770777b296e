import { useEffect, useState } from "react";
import { changeDraft, type DraftRecipe, recordHistory } from "../state/history.ts";

/** Milliseconds after which a value has come to rest. */
const REST = 300;

/**
 * `editDraft` for a value that changes while it is dragged: together its changes are one step of the history.
 * @param delay for edits that take long: a change shows once no other has come for so many milliseconds
 */
export function useDraggedEdit(delay = 0): (recipe: DraftRecipe) => void {
  const [{ edit, finish }] = useState(() => newDraggedEdit(delay));
  useEffect(() => finish, [finish]);
  return edit;
}

function newDraggedEdit(delay: number) {
  let waiting: DraftRecipe | undefined;
  let applying: ReturnType<typeof setTimeout> | undefined;
  let recording: ReturnType<typeof setTimeout> | undefined;

  const apply = () => {
    clearTimeout(applying);
    if (waiting) changeDraft(waiting);
    waiting = undefined;
  };
  const finish = () => {
    if (recording === undefined) return;
    clearTimeout(recording);
    recording = undefined;
    apply();
    recordHistory();
  };
  const edit = (recipe: DraftRecipe) => {
    waiting = recipe;
    clearTimeout(applying);
    if (delay > 0) applying = setTimeout(apply, delay);
    else apply();
    clearTimeout(recording);
    recording = setTimeout(finish, REST);
  };
  return { edit, finish };
}
