import { expect, test } from "vitest";
import { type AssetRecord, LongToShortType, ProjectQueryAllItemType } from "#app/contract";
import { finishTask, renameTask, selectTask, toEntries } from "./asset-entries.ts";
import { addPage, nextSkip, noPages } from "./asset-pages.ts";
import {
  ASSET_TABS,
  ASSET_TIME_OPTIONS,
  choose,
  chooseKind,
  filterQuery,
} from "./items/asset-filters.ts";

const record = (task_id: string, rest: Partial<AssetRecord> = {}): AssetRecord => ({
  task_id,
  type: ProjectQueryAllItemType.PROJECT_EXPORT,
  name: task_id,
  status: "COMPLETE",
  time: 0,
  ...rest,
});

test("every record is listed once, whatever is added meanwhile and however much can't be shown", () => {
  const size = 4;
  const service = Array.from({ length: 30 }, (_, index) =>
    // Two whole pages are of a kind that this version doesn't know.
    record(`${index}`, index >= 8 && index < 16 ? { type: 9999 } : {}),
  );
  let pages = noPages;
  for (let load = 0; pages.isRefresh || pages.hasMore; load++) {
    expect(load).toBeLessThan(20);
    const skip = nextSkip(pages);
    pages = addPage(pages, service.slice(skip, skip + size), size);
    if (load === 1) service.unshift(...["a", "b", "c", "d", "e"].map((id) => record(id)));
  }
  const listed = pages.entries.map(({ origin }) => origin.task_id);
  expect(new Set(listed).size).toBe(listed.length);
  const known = service.filter(({ type }) => type !== 9999).map(({ task_id }) => task_id);
  // What is newer than the first page comes with the next refresh.
  expect(known.filter((id) => !listed.includes(id))).toEqual(["a", "b", "c", "d", "e"]);

  const afresh = addPage({ ...pages, isRefresh: true }, service.slice(0, size), size);
  expect(afresh.entries.map(({ origin }) => origin.task_id)).toEqual(["a", "b", "c", "d"]);
});

test("each kind of record has a card", () => {
  const types = [...Object.values(ProjectQueryAllItemType), ...Object.values(LongToShortType)];
  const entries = toEntries(types.map((type) => record(`${type}`, { type, project_id: "p" })));
  expect(entries).toHaveLength(types.length);
  const keys = entries.filter(({ item }) => item.key === "p").map(({ item }) => item.type);
  expect(keys).toEqual(["DRAFT"]);
});

test.each([
  ["SUBMITTED", 0, "PROGRESSING", false],
  ["ANALYZING", 0, "PROGRESSING", false],
  ["COMPLETED", 0, "COMPLETE", true],
  ["COMPLETE", 2, "COMPLETE", true],
  ["COMPLETE", 1, "COMPLETE", false],
  ["TERMINATED", 0, "FAILED", false],
])("a result in state %s with review result %i is %s", (status, risk_result, state, canClick) => {
  const [entry] = toEntries([record("a", { status, risk_result })]);
  expect(entry?.item).toMatchObject({ status: state, canClick, isShowMore: canClick });
});

test("the answer that ends a job makes a finished card, and touches no other", () => {
  const running = { status: "PROGRESSING" };
  const entries = toEntries([
    record("film", running),
    record("draft", { ...running, type: 1, name: "Mine", cover_url: "cover" }),
  ]);
  const answer = { status: "COMPLETE", eta: 0, eta_init: 9, url: "film.mp4", name: "Film" };
  const finished = finishTask(finishTask(entries, "film", answer), "draft", answer);
  expect(finished.map(({ item }) => item)).toMatchObject([
    { status: "COMPLETE", title: "Film", videoUrl: "film.mp4" },
    { status: "COMPLETE", title: "Mine", cover: "cover", videoUrl: undefined },
  ]);
  expect(finishTask(entries, "deleted", answer)).toEqual(entries);

  const renamed = renameTask(finished, "draft", "Yours");
  expect(renamed[0]).toBe(finished[0]);
  expect(renamed[1]).toMatchObject({ item: { title: "Yours" }, origin: { name: "Yours" } });
  const selected = selectTask(selectTask(renamed, "film"), "draft");
  expect(selected.map(({ item }) => item.isSelected)).toEqual([false, true]);
  expect(finishTask(selected, "draft", answer)[1]?.item.isSelected).toBe(true);
});

test("filters ask for what they show", () => {
  const unknown = choose(ASSET_TABS, "SOMETHING");
  expect(filterQuery(unknown, ASSET_TIME_OPTIONS)).toEqual({
    query_type: "ALL",
    order_type: "NEWEST",
  });
  const tools = chooseKind(choose(ASSET_TABS, "AI_TOOLS"), "AI_TOOLS_VIDEO");
  expect(filterQuery(tools, choose(ASSET_TIME_OPTIONS, "OLDEST"))).toEqual({
    query_type: "AI_TOOLS",
    item_type: "AI_TOOLS_VIDEO",
    order_type: "OLDEST",
  });
  // Another tab has kinds of its own, or none.
  const drafts = choose(tools, "DRAFT");
  expect(filterQuery(drafts, ASSET_TIME_OPTIONS).item_type).toBeUndefined();
});
