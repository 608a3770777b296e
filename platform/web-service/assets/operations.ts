import { z } from "zod";
import { ProjectQueryAllItemType } from "#app/contract";
import type { Account } from "../accounts/accounts.ts";
import { Refusal } from "../http/refusal.ts";
import { unknownTask } from "../jobs/jobs.ts";
import { type Handlers, taking, text, wholeNumber } from "../operations/handler.ts";
import type { Asset, Assets } from "./assets.ts";

const { PROJECT_DRAFT } = ProjectQueryAllItemType;

const tab = z.enum(["ALL", "DRAFT", "VIDEO", "AI_TOOLS"]);

/** What each tab holds, by the ranges of the codes. */
const tabs: Record<z.infer<typeof tab>, ((type: number) => boolean) | undefined> = {
  ALL: undefined,
  DRAFT: (type: number) => type === PROJECT_DRAFT,
  VIDEO: (type: number) => type > PROJECT_DRAFT && type <= 2000,
  AI_TOOLS: (type: number) => type > 2000,
};
const toolKinds = {
  AI_TOOLS_DESIGN_AI: (type: number) => type > 2000 && type <= 2100,
  AI_TOOLS_VIDEO: (type: number) => type > 2100,
};
const MOST_ENTRIES = 100;

const query = z.object({
  query_type: tab.default("ALL"),
  item_type: z.enum(["AI_TOOLS_DESIGN_AI", "AI_TOOLS_VIDEO"]).optional(),
  order_type: z.enum(["NEWEST", "OLDEST"]).default("NEWEST"),
  skip: wholeNumber,
  limit: wholeNumber,
});

export function assetOperations(assets: Assets) {
  function get(account: Account, taskId: string): Asset {
    const asset = assets.get(account.id, taskId);
    if (!asset) throw new Refusal("NOT_FOUND", "The library doesn't hold this entry", 404);
    return asset;
  }

  return {
    projectQueryAll: taking(query, ({ query_type, item_type, order_type, skip, limit }, call) => {
      const selected = assets.select(call.account().id, {
        holds: item_type === undefined ? tabs[query_type] : toolKinds[item_type],
        oldestFirst: order_type === "OLDEST",
        skip,
        limit: Math.min(MOST_ENTRIES, limit),
      });
      return { items: selected.map((asset) => assets.describe(asset, call.origin)) };
    }),

    updateExportedVideos: taking(z.object({ name: text }), ({ name }, call) => {
      const asset = get(call.account(), call.path.taskId);
      assets.rename(asset, name);
    }),

    async deleteExportedByTaskId(call) {
      const asset = get(call.account(), call.path.taskId);
      await assets.delete(asset);
      return { task_id: asset.task_id };
    },

    queryExportedStatusByProjectId(call) {
      const asset = assets.get(call.account().id, call.path.key);
      return asset ? assets.describe(asset, call.origin) : unknownTask;
    },
  } satisfies Partial<Handlers>;
}
