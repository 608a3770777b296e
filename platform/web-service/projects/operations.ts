import { z } from "zod";
import type { Assets } from "../assets/assets.ts";
import { Refusal } from "../http/refusal.ts";
import { type Handlers, taking, text } from "../operations/handler.ts";
import type { Projects } from "./projects.ts";
import { checkDraft, readTranscription } from "./saved-work.ts";

const uploadForm = z.object({ project_id: text, file_name: text });
const saveForm = z.object({
  bm_draft: z.string().optional(),
  project_name: z.string().optional(),
  transcription: z.string().optional(),
  edit_id: z.string().optional(),
  known_edits: z.array(text).optional(),
});

export function projectOperations(projects: Projects, assets: Assets) {
  return {
    projectUploadComplete: taking(uploadForm, async ({ project_id, file_name }, call) => {
      const project = await projects.ofUpload(call.account().id, project_id, file_name);
      return projects.describe(project, call.origin);
    }),

    createProjectByKey: taking(z.object({ key: text, title: text }), async (sent, call) => {
      const project = await projects.create(call.account().id, sent.key, sent.title);
      return { project_id: project.id };
    }),

    getProject(call) {
      const { id: account } = call.account();
      const { projectId } = call.path;
      projects.mend(projects.get(account, projectId));
      return projects.describe(projects.get(account, projectId), call.origin);
    },

    getProjectEdit(call) {
      const project = projects.get(call.account().id, call.path.projectId);
      return { edit_id: projects.editOf(project) };
    },

    saveProject: taking(saveForm, async (sent, call) => {
      const project = projects.get(call.account().id, call.path.projectId);
      const { bm_draft: draft, project_name: name, transcription, edit_id: editId } = sent;
      const { known_edits: knownEdits } = sent;
      const change = {
        ...(editId && { editId }),
        ...(draft !== undefined && { draft: await checkDraft(draft) }),
        ...(name !== undefined && { name }),
        ...(transcription !== undefined && {
          transcription: await readTranscription(transcription),
        }),
      };
      await projects.save(project, change, (stored) => {
        if (knownEdits && !knownEdits.includes(projects.editOf(stored))) {
          throw new Refusal("EDIT_OUTDATED", "The project holds an edit that this one misses", 409);
        }
      });
    }),

    async deleteProject(call) {
      const project = projects.get(call.account().id, call.path.projectId);
      const findDraft = () => assets.draft(project.account, project.id);
      // New captions may be asked for while the earlier ones are being stopped.
      for (let draft = findDraft(); draft; draft = findDraft()) await assets.delete(draft);
      await projects.delete(project);
    },
  } satisfies Partial<Handlers>;
}
