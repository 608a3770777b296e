import { getErrorMsgFromServer, toast } from "#app";
import { store } from "#app/store";
import type { SourceText } from "#i18n";
import { projectInfoAtom } from "../state/project.ts";
import { isUnsaved, saveEditorProject } from "./save-project.ts";
import { isOutdated, sendUntilStored, unsentChanges } from "./unsent-changes.ts";

type Translate = (request: { text: SourceText; params: { name: string } }) => string;

/**
 * Saves what the user made of a project whose page goes away. No header is left to tell of a failure, so a
 * notice does, and stays until the project is stored after all.
 */
export async function saveOnLeaving(projectId: string, t: Translate): Promise<void> {
  if (!isUnsaved(projectId)) return;
  const id = `unsaved-${projectId}`;
  const params = { name: store.get(projectInfoAtom).name };
  const untilClosed = { id, duration: Number.POSITIVE_INFINITY, closeButton: true };
  const tryAgain = async (error: unknown) => {
    console.error("The project wasn't saved on leaving:", error);
    if (!unsentChanges(projectId) || isOutdated(error)) throw error;
    const text =
      "“{name}” couldn't be saved yet. Keep Lumora open: it tries again until it succeeds.";
    const description = getErrorMsgFromServer(error);
    toast.error(t({ text, params }), { ...untilClosed, description });
    await sendUntilStored(projectId);
    toast.success(t({ text: "“{name}” has been saved", params }), { id, duration: 4000 });
  };
  try {
    await saveEditorProject(projectId).catch(tryAgain);
  } catch (refusal) {
    const text =
      "“{name}” was changed in another window too, so your last changes here aren't saved. Open it again to see both versions.";
    if (isOutdated(refusal)) toast.error(t({ text, params }), untilClosed);
    else toast.error(getErrorMsgFromServer(refusal), { id, duration: 4000 });
  }
}
