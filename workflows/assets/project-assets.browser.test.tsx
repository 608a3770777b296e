import { getDefaultStore } from "jotai";
import { MemoryRouter, useLocation } from "react-router";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { needRefreshListAtom } from "#app";
import { type AssetRecord, ProjectQueryAllItemType } from "#app/contract";
import { show } from "#ui/testing";
import { tellAssetLists } from "./asset-changes.ts";
import { AssetListType } from "./items/asset-list-type.ts";
import { ProjectAssets } from "./project-assets.tsx";

const newRecord = (name: string, rest: Partial<AssetRecord> = {}): AssetRecord => ({
  task_id: name,
  type: ProjectQueryAllItemType.PROJECT_EXPORT,
  name,
  time: 0,
  status: "COMPLETE",
  format: "mp4",
  url: "data:,",
  cover_url: "data:,",
  ...rest,
});

let library: AssetRecord[];
/** Stands in for the service; tests hold or refuse single answers. */
const answer = vi.fn<(url: URL) => Promise<unknown>>();
const answerAsEver = async ({ pathname, searchParams }: URL) => {
  const [, , taskId, action] = pathname.split("/");
  if (action === "status") return library.find(({ task_id }) => task_id === taskId);
  if (action === "delete") {
    library = library.filter(({ task_id }) => task_id !== taskId);
    return { task_id: taskId };
  }
  const skip = Number(searchParams.get("skip"));
  return { items: library.slice(skip, skip + Number(searchParams.get("limit"))) };
};
beforeEach(() => {
  answer.mockReset().mockImplementation(answerAsEver);
  vi.spyOn(window, "fetch").mockImplementation(async (input) => {
    return Response.json(await answer(new URL(String(input))));
  });
});

function Address() {
  const { pathname, search } = useLocation();
  return <output>{pathname + search}</output>;
}

function showList(props: Parameters<typeof ProjectAssets>[0]) {
  show(
    <MemoryRouter initialEntries={["/asset?tab=DRAFT&other=1"]}>
      <Address />
      <div data-testid="box" className="h-150 overflow-y-auto">
        <ProjectAssets {...props} />
      </div>
    </MemoryRouter>,
  );
  return page.getByTestId("box");
}

test("a long library is drawn where it is looked at, down to its end", async () => {
  library = Array.from({ length: 250 }, (_, index) => newRecord(`Film ${index}`));
  const box = showList({ type: AssetListType.ASSETS }).element();
  await expect.element(page.getByText("Film 0", { exact: true })).toBeVisible();
  await vi.waitFor(
    () => {
      box.scrollTop = box.scrollHeight;
      expect(box.textContent).toContain("Film 249");
    },
    { timeout: 30_000, interval: 20 },
  );
  await expect.element(page.getByText("Film 249", { exact: true })).toBeInViewport();
  expect(box.querySelectorAll("img").length).toBeLessThan(60);
  const asked = answer.mock.calls.map(([{ searchParams }]) => Number(searchParams.get("skip")));
  expect(new Set(asked).size).toBe(asked.length - 1);
});

test("the latest choice counts, also when an earlier answer comes later", async () => {
  library = [newRecord("Film")];
  const onScrollToTop = vi.fn();
  showList({ type: AssetListType.ASSETS, defaultTab: "VIDEO", onScrollToTop });
  await expect.element(page.getByText("Film", { exact: true })).toBeVisible();
  let answerLate = (_: unknown) => {};
  answer.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)));
  await userEvent.click(page.getByRole("tab", { name: "Drafts" }));
  library = [newRecord("Picture")];
  await userEvent.click(page.getByRole("tab", { name: "AI Tools" }));
  await expect.element(page.getByText("Picture")).toBeVisible();
  expect(onScrollToTop).toHaveBeenCalledTimes(2);
  answerLate({ items: [newRecord("Draft")] });
  await new Promise((resolve) => setTimeout(resolve, 50));
  await expect.element(page.getByText("Picture")).toBeVisible();
  await expect.element(page.getByText("/asset?tab=AI_TOOLS", { exact: true })).toBeVisible();
  await expect.poll(() => answer.mock.lastCall?.[0].search).toContain("query_type=AI_TOOLS");
});

test("the recent list shows itself once there is something, and what is added later", async () => {
  library = [];
  const onItemsCount = vi.fn();
  const box = showList({ type: AssetListType.RECENT, onItemsCount }).element();
  await expect.poll(() => answer.mock.calls.length).toBe(2);
  expect(box.textContent).toBe("");

  library = Array.from({ length: 9 }, (_, index) => newRecord(`Film ${index}`));
  getDefaultStore().set(needRefreshListAtom, (count) => count + 1);
  await expect.element(page.getByRole("button", { name: "View All" })).toBeVisible();
  await expect.poll(() => onItemsCount).toHaveBeenLastCalledWith(8);
  await userEvent.click(page.getByRole("button", { name: "View All" }));
  await expect.element(page.getByText("/asset", { exact: true })).toBeVisible();
});

test("what a lost connection kept from the list comes once it is back", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  library = [newRecord("Film")];
  answer.mockRejectedValueOnce(new TypeError("Failed to fetch"));
  answer.mockRejectedValueOnce(new TypeError("Failed to fetch"));
  showList({ type: AssetListType.RECENT });
  await expect.element(page.getByText("Film", { exact: true })).toBeVisible();

  answer.mockImplementation(async (url) => {
    if (!url.pathname.endsWith("/delete")) throw new TypeError("Failed to fetch");
    return answerAsEver(url);
  });
  await userEvent.click(page.getByRole("button", { name: "More" }));
  await userEvent.click(page.getByRole("menuitem", { name: "Delete" }));
  await userEvent.click(page.getByRole("alertdialog").getByRole("button", { name: "Delete" }));
  await expect.element(page.getByText("Film", { exact: true })).not.toBeInTheDocument();
});

test("in the history of the AI tools entries are chosen, followed and deleted", async () => {
  const type = ProjectQueryAllItemType.AI_TOOLS_IMAGE_MATTING;
  const picture = {
    image_url_small: "data:,",
    image_url_medium: "data:,",
    image_url_big: "data:,",
  };
  const extra = { design_ai_result: { design_ai_resource_items: [picture] } };
  library = [newRecord("Cup", { type, extra }), newRecord("Cat", { type, status: "SUBMITTED" })];
  const onClickedItem = vi.fn();
  const onItemDeleted = vi.fn();
  showList({ type: AssetListType.AI_TOOLS, onClickedItem, onItemDeleted });
  await expect.element(page.getByText("Cat")).toBeVisible();
  library = [
    newRecord("Cup", { type, extra }),
    newRecord("Cat", { type, error_code: 4, status: "ERROR" }),
  ];
  await expect.element(page.getByText("The content did not pass the review")).toBeVisible();

  await userEvent.click(page.getByRole("button", { name: "Cup" }));
  expect(onClickedItem.mock.lastCall?.[0].origin.task_id).toBe("Cup");
  await userEvent.click(page.getByRole("button", { name: "Delete" }).first());
  await userEvent.click(page.getByRole("alertdialog").getByRole("button", { name: "Delete" }));
  await expect.element(page.getByText("Cup")).not.toBeInTheDocument();
  expect(onItemDeleted).toHaveBeenCalledExactlyOnceWith("Cup");
});

test("a name needs more than blanks; what another window renames or deletes is so here too", async () => {
  library = ["Film", "Other"].map((name) =>
    newRecord(name, { type: ProjectQueryAllItemType.PROJECT_DRAFT, project_id: name }),
  );
  showList({ type: AssetListType.ASSETS });
  await userEvent.click(page.getByRole("button", { name: "More" }).first());
  await userEvent.click(page.getByRole("menuitem", { name: "Rename" }));
  const name = page.getByPlaceholder("Project Name");
  await userEvent.fill(name, "  ");
  await expect.element(page.getByRole("button", { name: "OK" })).toBeDisabled();
  await userEvent.fill(name, " Lunch ");
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByText("Lunch", { exact: true })).toBeVisible();

  tellAssetLists({ taskId: "Other", name: "Dinner" });
  await expect.element(page.getByText("Dinner", { exact: true })).toBeVisible();
  tellAssetLists({ taskId: "Film", isDeleted: true });
  await expect.element(page.getByText("Lunch")).not.toBeInTheDocument();
});
