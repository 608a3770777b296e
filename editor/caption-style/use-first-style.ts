import { atom, useAtomValue } from "jotai";
import { useEffect } from "react";
import { store } from "#app/store";
import { stylePresetsAtom } from "../state/caption-style.ts";
import { editDraft } from "../state/history.ts";
import { projectMetaAtom } from "../state/project.ts";
import { styleCaptions } from "./caption-edits.ts";
import { captionStyleIdAtom, captionTextAtom } from "./present-style.ts";

/** The project that was last given its first style: an Undo of that holds. */
const styledProjectAtom = atom<string>();

/** Captions that never had a style get the first built-in one. */
export function useFirstStyle(): void {
  const hasCaptions = useAtomValue(captionTextAtom) !== undefined;
  const hasStyle = useAtomValue(captionStyleIdAtom) !== "";
  const [style] = useAtomValue(stylePresetsAtom);
  useEffect(() => {
    const { project_id } = store.get(projectMetaAtom);
    if (!hasCaptions || hasStyle || !style || store.get(styledProjectAtom) === project_id) return;
    store.set(styledProjectAtom, project_id);
    editDraft(styleCaptions(style));
  }, [hasCaptions, hasStyle, style]);
}
