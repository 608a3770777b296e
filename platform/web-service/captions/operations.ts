import { ProjectQueryAllItemType } from "#app/contract";
import type { Assets } from "../assets/assets.ts";
import { inJobStatus } from "../jobs/job-status.ts";
import type { Jobs } from "../jobs/jobs.ts";
import { optionalText, optionalTexts, record, text } from "../operations/arguments.ts";
import type { Handlers } from "../operations/handler.ts";
import type { Projects } from "../projects/projects.ts";

export function captionsOperations(jobs: Jobs, projects: Projects, assets: Assets): Handlers {
  return {
    async createAiCaptionsTask(call) {
      const account = call.account().id;
      const project = projects.get(account, text(call.sent.project_id, "project_id"));
      const { language, hot_words } = record(call.sent.options ?? {}, "options");
      const input = {
        projectId: project.id,
        duration: project.media.duration,
        language: optionalText(language, "language"),
        hotWords: optionalTexts(hot_words, "hot_words"),
      };
      const earlier = assets.draft(account, project.id);
      const task_id = jobs.start("captions", account, input);
      const { id: project_id, name } = project;
      assets.add({
        task_id,
        account,
        type: ProjectQueryAllItemType.PROJECT_DRAFT,
        name,
        project_id,
      });
      // The project stays one entry of the library, and is never without one.
      if (earlier) await assets.delete(earlier);
      return { task_id };
    },

    queryAiCaptionsTaskStatus(call) {
      return inJobStatus(assets.progressOf(assets.draft(call.account().id, call.path.id)));
    },
  };
}
