import type { Assets } from "../assets/assets.ts";
import { Refusal } from "../http/refusal.ts";
import { optionalText, optionalTexts, text } from "../operations/arguments.ts";
import type { Handlers } from "../operations/handler.ts";
import type { Projects } from "./projects.ts";
import { checkDraft, readTranscription } from "./saved-work.ts";

export function projectOperations(projects: Projects, assets: Assets): Handlers {
  return {
    async projectUploadComplete(call) {
      const id = text(call.sent.project_id, "project_id");
      const fileName = text(call.sent.file_name, "file_name");
      const project = await projects.ofUpload(call.account().id, id, fileName);
      return projects.describe(project, call.origin);
    },

    async createProjectByKey(call) {
      const key = text(call.sent.key, "key");
      const title = text(call.sent.title, "title");
      const project = await projects.create(call.account().id, key, title);
      return { project_id: project.id };
    },

    getProject(call) {
      const project = projects.get(call.account().id, call.path.projectId);
      return projects.describe(project, call.origin);
    },

    getProjectEdit(call) {
      const project = projects.get(call.account().id, call.path.projectId);
      return { edit_id: projects.editOf(project) };
    },

    async saveProject(call) {
      const project = projects.get(call.account().id, call.path.projectId);
      const draft = optionalText(call.sent.bm_draft, "bm_draft");
      const name = optionalText(call.sent.project_name, "project_name");
      const transcription = optionalText(call.sent.transcription, "transcription");
      const editId = optionalText(call.sent.edit_id, "edit_id");
      const knownEdits = optionalTexts(call.sent.known_edits, "known_edits");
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
    },

    async deleteProject(call) {
      const project = projects.get(call.account().id, call.path.projectId);
      const findDraft = () => assets.draft(project.account, project.id);
      // New captions may be asked for while the earlier ones are being stopped.
      for (let draft = findDraft(); draft; draft = findDraft()) await assets.delete(draft);
      await projects.delete(project);
    },
  };
}
