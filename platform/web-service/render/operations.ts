import { z } from "zod";
import {
  type ExportParameters,
  type ExportTaskMessage,
  ProjectQueryAllItemType,
} from "#app/contract";
import type { Assets } from "../assets/assets.ts";
import { describeFilm } from "../assets/describe-result.ts";
import { Refusal } from "../http/refusal.ts";
import type { Jobs } from "../jobs/jobs.ts";
import type { Objects } from "../object-storage/objects.ts";
import { type Handlers, taking } from "../operations/handler.ts";
import type { Project, Projects } from "../projects/projects.ts";
import { readBase64 } from "../records/read-base64.ts";
import { makeSubtitles } from "../subtitles/make-subtitles.ts";
import type { SubtitleFormat } from "../subtitles/subtitle-file.ts";
import { measureDraft } from "./measure-draft.ts";

const exportParameters = z.object({
  resolution: z.enum(["480P", "720P", "1080P"]),
  quality: z.enum(["high", "standard", "small"]),
  format: z.enum(["mp4", "mov"]),
  vcodec: z.enum(["h264", "h265"]),
  subtitle_format: z.enum(["", "SRT", "ASS", "XML", "WebVTT"]),
  frame_rate: z.string().regex(/^(\d+(\.\d+)?)?$/),
  export_name: z.string().trim().min(1),
});
const subtitleFormat = z.enum(["srt", "ass", "xml", "webvtt"]);
const subtitleForm = z.object({ subtitle_format: subtitleFormat });

interface Areas {
  jobs: Jobs;
  assets: Assets;
  projects: Projects;
  objects: Objects;
}

export function exportOperations({ jobs, assets, projects, objects }: Areas) {
  /** Stores the captions of a project as a file and answers its key; nothing without captions. */
  async function storeSubtitles(project: Project, businessId: string, format: SubtitleFormat) {
    const { account, media } = project;
    const draft = await readBase64(savedDraft(project));
    const { ratio = media } = await measureDraft(draft);
    const file = await makeSubtitles(draft, ratio, format, jobs.folder);
    return file && (await objects.add(account, businessId, file.fileName, file.bytes)).key;
  }

  /** Follows an export until its end. It goes on when nobody listens any more. */
  async function* messagesOf(
    taskId: string,
    project: Project,
    { format, export_name, subtitle_format }: ExportParameters,
    origin: string,
  ): AsyncGenerator<ExportTaskMessage> {
    const addressOf = (key: string) => objects.addressOf(key, origin);
    const wanted = subtitleFormat.safeParse(subtitle_format.toLowerCase()).data;
    const subtitles = wanted && (await storeSubtitles(project, taskId, wanted));
    // Told once: pages download it with each message that names it.
    let subtitle_url = subtitles && addressOf(subtitles);
    for await (const { status, eta_init, eta, error_code, result } of jobs.follow(taskId)) {
      const film = result?.films?.[0] && describeFilm(result.films[0], addressOf);
      yield {
        status,
        task_id: taskId,
        file_name: export_name,
        format,
        eta_init,
        eta,
        error_code,
        output_url: film?.url,
        cover_url: film?.cover_url,
        subtitle_url,
      };
      subtitle_url = undefined;
    }
  }

  return {
    exportProjectSSE: taking(exportParameters, async (parameters, call) => {
      const account = call.account().id;
      const project = projects.get(account, call.path.projectId);
      const { source, lightCopy, media } = project;
      const taskId = await jobs.startLong("export", account, {
        projectId: project.id,
        draft: savedDraft(project),
        parameters,
        project: { source, lightCopy, media },
      });
      const type = ProjectQueryAllItemType.PROJECT_EXPORT;
      const name = parameters.export_name;
      assets.add({ task_id: taskId, account, type, name, project_id: project.id });
      return messagesOf(taskId, project, parameters, call.origin);
    }),

    exportSubtitleFile: taking(subtitleForm, async ({ subtitle_format: format }, call) => {
      const project = projects.get(call.account().id, call.path.projectId);
      const key = await storeSubtitles(project, project.id, format);
      if (!key) throw new Refusal("NOT_FOUND", "The project has no captions", 404);
      return { subtitle_url: objects.addressOf(key, call.origin) };
    }),
  } satisfies Partial<Handlers>;
}

function savedDraft({ draft }: Project): string {
  if (draft === undefined) throw new Refusal("NOT_FOUND", "The project was never saved", 404);
  return draft;
}
