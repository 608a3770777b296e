import { extname } from "node:path";
import { z } from "zod";
import { type AiToolsTaskRequest, ProjectQueryAllItemType } from "#app/contract";
import type { Assets } from "../assets/assets.ts";
import { describePicture } from "../assets/describe-result.ts";
import type { Jobs } from "../jobs/jobs.ts";
import type { Stock } from "../materials/stock/stock.ts";
import type { Objects } from "../object-storage/objects.ts";
import { type Handlers, taking } from "../operations/handler.ts";
import { frames } from "../pictures/compose.ts";
import { describeSamples } from "./samples.ts";

const key = z.string().min(1);
const ratio = z.string().refine((ratio) => Object.hasOwn(frames, ratio));
const head = {
  example_id: z.string().optional(),
  project_id: z.string().optional(),
  title: z.string().min(1),
};

const taskRequest = z.discriminatedUnion("lumora_tool_type", [
  z.object({
    ...head,
    lumora_tool_type: z.enum(["jewelry_model", "bag_model"]),
    params: z.object({
      product_image: key,
      model_image: key.nullish(),
      model_prompt: z.string().optional(),
      product_ratio: ratio.optional(),
      mask_image: key.nullish(),
    }),
  }),
  z.object({
    ...head,
    lumora_tool_type: z.literal("replace_background"),
    params: z.object({ product_image: key, background_image: key, product_ratio: ratio }),
  }),
  z.object({
    ...head,
    lumora_tool_type: z.literal("image_matting"),
    params: z.object({ image: key }),
  }),
  z.object({
    ...head,
    lumora_tool_type: z.literal("flux2_ai_image"),
    params: z.object({
      prompt: z.string().min(1),
      image1: key.optional(),
      image2: key.optional(),
      image3: key.optional(),
      image4: key.optional(),
      image5: key.optional(),
      product_ratio: ratio,
      batch_cnt: z.enum(["1", "2", "3", "4"]),
    }),
  }),
]);

/** What the library calls the results. */
function entryTypeOf(task: AiToolsTaskRequest): number {
  switch (task.lumora_tool_type) {
    case "jewelry_model":
    case "bag_model":
      return ProjectQueryAllItemType.AI_TOOLS_VIRTUAL_TRY_ON;
    case "replace_background":
      return ProjectQueryAllItemType.AI_TOOLS_REPLACE_BACKGROUND;
    case "image_matting":
      return ProjectQueryAllItemType.AI_TOOLS_IMAGE_MATTING;
    case "flux2_ai_image":
      return task.params.image1
        ? ProjectQueryAllItemType.AI_TOOLS_AI_IMAGE_IMAGE
        : ProjectQueryAllItemType.AI_TOOLS_AI_TEXT_IMAGE;
  }
}

export function aiToolsOperations({
  jobs,
  assets,
  objects,
  stock,
}: {
  jobs: Jobs;
  assets: Assets;
  objects: Objects;
  stock: Stock;
}) {
  return {
    getAiToolsDefaultResource: (call) => describeSamples(stock, call.origin),

    submitAIToolsTask: taking(taskRequest, (task, call) => {
      const account = call.account().id;
      const task_id = jobs.start("aiPictures", account, task);
      assets.add({ task_id, account, type: entryTypeOf(task), name: task.title });
      return { task_id };
    }),

    queryTaskStatus(call) {
      const asset = assets.get(call.account().id, call.path.taskId);
      const { result, step, ...progress } = assets.progressOf(asset);
      const addressOf = (key: string) => objects.addressOf(key, call.origin);
      const images = result?.pictures?.map((picture) => describePicture(picture, addressOf));
      return {
        ...progress,
        format: extname(result?.pictures?.[0]?.big ?? "").slice(1) || undefined,
        resource: images && { resource_items: images },
      };
    },
  } satisfies Partial<Handlers>;
}
