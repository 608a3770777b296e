import { ProjectQueryAllItemType } from "#app/contract";
import type { Account } from "../accounts/accounts.ts";
import { Refusal } from "../http/refusal.ts";
import { unknownTask } from "../jobs/jobs.ts";
import { choice, text, wholeNumber } from "../operations/arguments.ts";
import type { Handlers } from "../operations/handler.ts";
import type { Asset, Assets } from "./assets.ts";

const { PROJECT_DRAFT } = ProjectQueryAllItemType;

/** What each tab holds, by the ranges of the codes. */
const tabs = {
  ALL: undefined,
  DRAFT: (type: number) => type === PROJECT_DRAFT,
  VIDEO: (type: number) => type > PROJECT_DRAFT && type <= 2000,
  AI_TOOLS: (type: number) => type > 2000,
};
const toolKinds = {
  AI_TOOLS_DESIGN_AI: (type: number) => type > 2000 && type <= 2100,
  AI_TOOLS_VIDEO: (type: number) => type > 2100,
};
const oldestFirst = { NEWEST: false, OLDEST: true };
const mostEntries = 100;

export function assetOperations(assets: Assets): Handlers {
  function get(account: Account, taskId: string): Asset {
    const asset = assets.get(account.id, taskId);
    if (!asset) throw new Refusal("NOT_FOUND", "The library doesn't hold this entry", 404);
    return asset;
  }

  return {
    projectQueryAll(call) {
      const { query_type = "ALL", item_type, order_type = "NEWEST", skip, limit } = call.sent;
      const tab = choice(query_type, tabs, "query_type");
      const selected = assets.select(call.account().id, {
        holds: item_type === undefined ? tab : choice(item_type, toolKinds, "item_type"),
        oldestFirst: choice(order_type, oldestFirst, "order_type"),
        skip: wholeNumber(skip, "skip"),
        limit: Math.min(mostEntries, wholeNumber(limit, "limit")),
      });
      return { items: selected.map((asset) => assets.describe(asset, call.origin)) };
    },

    updateExportedVideos(call) {
      const asset = get(call.account(), call.path.taskId);
      assets.rename(asset, text(call.sent.name, "name"));
    },

    async deleteExportedByTaskId(call) {
      const asset = get(call.account(), call.path.taskId);
      await assets.delete(asset);
      return { task_id: asset.task_id };
    },

    queryExportedStatusByProjectId(call) {
      const asset = assets.get(call.account().id, call.path.key);
      return asset ? assets.describe(asset, call.origin) : unknownTask;
    },
  };
}
