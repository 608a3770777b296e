import { getErrorMsgFromServer, toast } from "#app";
import { store } from "#app/store";
import { projectInfoAtom } from "../state/project.ts";
import { isUnsaved, saveEditorProject } from "./save-project.ts";
import { sendUntilStored, unsentChanges } from "./unsent-changes.ts";

/**
 * Saves what the user made of a project whose page goes away. No header is left to tell of a failure, so a
 * notice does, and stays until the project is stored after all. Until then the window doesn't close without
 * a question.
 */
export async function saveOnLeaving(
  projectId: string,
  t: (request: { text: string; params: { name: string } }) => string,
): Promise<void> {
  if (!isUnsaved(projectId)) return;
  const id = `unsaved-${projectId}`;
  const params = { name: store.get(projectInfoAtom).name };
  const askToStay = (leave: BeforeUnloadEvent) => leave.preventDefault();
  window.addEventListener("beforeunload", askToStay);
  try {
    await saveEditorProject(projectId);
  } catch (error) {
    console.error("The project wasn't saved on leaving:", error);
    try {
      if (!unsentChanges(projectId)) throw error;
      const text =
        "“{name}” couldn't be saved yet. Keep Lumora open: it tries again until it succeeds.";
      toast.error(t({ text, params }), {
        id,
        duration: Number.POSITIVE_INFINITY,
        closeButton: true,
      });
      await sendUntilStored(projectId);
      toast.success(t({ text: "“{name}” has been saved", params }), { id, duration: 4000 });
    } catch (refusal) {
      toast.error(getErrorMsgFromServer(refusal), { id, duration: 4000 });
    }
  } finally {
    window.removeEventListener("beforeunload", askToStay);
  }
}
