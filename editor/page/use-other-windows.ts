import { useEffect, useEffectEvent } from "react";
import { getProject, getProjectEdit, toast } from "#app";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { hearOtherWindows, OUTDATED_EVENT } from "../saving/save-events.ts";
import { isUnsaved, saveEditorProject } from "../saving/save-project.ts";
import { hasKnownEdit, isKnownEdit, isOutdated } from "../saving/unsent-changes.ts";
import { confirmOpenFields } from "../shared/open-fields.ts";
import { projectMetaAtom } from "../state/project.ts";
import { replaceEdit } from "./open-project.ts";

/**
 * Keeps the open project in step with other windows that hold it too: shows what they have stored, and says
 * so when something that was made here had to give way.
 */
export function useOtherWindows(projectId: string, isOpen: boolean): void {
  const { t } = useTranslation();

  const showNewest = useEffectEvent(async () => {
    const record = await getProject(projectId);
    const isStillOpen = store.get(projectMetaAtom).project_id === projectId;
    if (!isStillOpen || isKnownEdit(projectId, record.edit_id)) return;
    confirmOpenFields();
    const isOwnLost = isUnsaved(projectId);
    replaceEdit(record);
    if (!isOwnLost) return;
    const text = t(
      "This project was changed in another window too. You now see that version; Undo brings back yours.",
    );
    toast.info(text, {
      id: `outdated-${projectId}`,
      duration: Number.POSITIVE_INFINITY,
      closeButton: true,
      // At the top it would cover the button that it speaks of.
      position: "bottom-center",
    });
  });

  const follow = useEffectEvent(async () => {
    // A refusal leads to the newest edit by its event.
    if (isUnsaved(projectId)) return saveEditorProject(projectId);
    if (!hasKnownEdit(projectId)) return;
    const { edit_id } = await getProjectEdit(projectId);
    if (!isKnownEdit(projectId, edit_id)) await showNewest();
  });

  useEffect(() => {
    if (!isOpen) return;
    const attempt = (work: () => Promise<void>) => () => {
      work().catch((error) => {
        if (!isOutdated(error)) console.error("Other windows can't be followed:", error);
      });
    };
    const onOutdated = attempt(() => showNewest());
    const onFocus = attempt(() => follow());
    document.addEventListener(OUTDATED_EVENT, onOutdated);
    window.addEventListener("focus", onFocus);
    const stopHearing = hearOtherWindows(projectId, onFocus);
    // What was left unsaved here last time may have been refused since.
    onFocus();
    return () => {
      document.removeEventListener(OUTDATED_EVENT, onOutdated);
      window.removeEventListener("focus", onFocus);
      stopHearing();
    };
  }, [projectId, isOpen]);
}
