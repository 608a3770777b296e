import { join } from "node:path";
import { z } from "zod";
import { ProjectQueryAllItemType, type TaskStatus } from "#app/contract";
import type { Assets } from "../assets/assets.ts";
import type { Job, JobResult } from "../jobs/job.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import type { Stock } from "../materials/stock/stock.ts";
import type { Objects } from "../object-storage/objects.ts";
import { type Handlers, taking } from "../operations/handler.ts";
import { storeFilm } from "../render/store-film.ts";
import { describeExamples } from "./examples.ts";
import { seasons } from "./seasons.ts";
import { writeCampaignFilm } from "./write-film.ts";

const frame = { width: 1920, height: 1080 };
/** By experience, in milliseconds. */
const USUAL_TIME = 6000;

const request = z.object({
  source: z.enum(["CNY", "VALENTINE"]),
  prompt: z.string().refine((prompt) => prompt.trim() !== ""),
  product_ratio: z.literal("16:9"),
  title: z.string().min(1),
});

/** Makes the films of the campaign pages. */
export function defineCampaignFilmJob(jobs: Jobs, objects: Objects): void {
  async function work(job: Job<"campaignFilm">, tools: JobTools): Promise<JobResult> {
    const { source, prompt, title } = job.input;
    const path = join(tools.folder, "film.mp4");
    await writeCampaignFilm(path, seasons[source], prompt, frame, tools.signal);
    return { films: [await storeFilm(objects, job, { path, title, format: "mp4" })] };
  }
  jobs.define("campaignFilm", work, { lane: "quick", estimate: () => USUAL_TIME });
}

export function campaignOperations(areas: {
  jobs: Jobs;
  assets: Assets;
  objects: Objects;
  stock: Stock;
}) {
  const { jobs, assets, objects, stock } = areas;
  return {
    getText2VideoExamples: (call) => describeExamples(stock, call.origin),

    submitText2VideoTask: taking(request, (film, call) => {
      const account = call.account().id;
      const task_id = jobs.start("campaignFilm", account, film);
      const type = ProjectQueryAllItemType.AI_TOOLS_AI_VIDEO;
      assets.add({ task_id, account, type, name: film.title, source: film.source });
      return { task_id };
    }),

    queryOmniTaskStatus(call) {
      const asset = assets.get(call.account().id, call.path.taskId);
      const { status, result } = assets.progressOf(asset);
      const videos = result?.films?.map(({ key }) => ({
        url: objects.addressOf(key, call.origin),
      }));
      return {
        task_status: statusWords[status],
        data: videos && { task_result: { videos } },
      };
    },
  } satisfies Partial<Handlers>;
}

const statusWords: Record<TaskStatus, string> = {
  SUBMITTED: "submitted",
  PROGRESSING: "processing",
  COMPLETE: "succeed",
  ERROR: "failed",
  NOT_EXIST: "failed",
};
