import { z } from "zod";
import { ProjectQueryAllItemType } from "#app/contract";
import type { Assets } from "../assets/assets.ts";
import { inJobStatus } from "../jobs/job-status.ts";
import type { Jobs } from "../jobs/jobs.ts";
import { type Handlers, taking, text } from "../operations/handler.ts";
import type { Projects } from "../projects/projects.ts";

const taskForm = z.object({
  project_id: text,
  options: z
    .object({ language: z.string().optional(), hot_words: z.array(text).optional() })
    .nullish(),
});

export function captionsOperations(jobs: Jobs, projects: Projects, assets: Assets) {
  return {
    createAiCaptionsTask: taking(taskForm, async (sent, call) => {
      const account = call.account().id;
      const project = projects.get(account, sent.project_id);
      const { language, hot_words: hotWords } = sent.options ?? {};
      const { duration } = project.media;
      const input = { projectId: project.id, duration, language, hotWords };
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
    }),

    queryAiCaptionsTaskStatus(call) {
      return inJobStatus(assets.progressOf(assets.draft(call.account().id, call.path.id)));
    },
  } satisfies Partial<Handlers>;
}
