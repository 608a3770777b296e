import { Toaster } from "sonner";
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { registerShortcutHandler } from "#app";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { cleanupEditorPage, openProject } from "../../page/open-project.ts";
import { transcriptHistoryAtom } from "../../state/history.ts";
import { maximumWordsAtom } from "../../state/model.ts";
import { projectInfoAtom } from "../../state/project.ts";
import { fakeService, newProject } from "../../testing/fake-service.ts";
import { captions, openPanel, press, textOf } from "../testing/open-panel.tsx";
import { SubtitleExportMenu } from "./subtitle-export-menu.tsx";

afterEach(cleanupEditorPage);

test("captions are broken anew for another number of words", async () => {
  const split = vi.fn();
  const unregister = registerShortcutHandler("split-clip", split);
  const { remove } = openPanel("a b c d e f g h i j k l");
  await userEvent.click(textOf("Caption"));
  await userEvent.click(textOf("c"));
  await press("Line break");
  await press("Subtitle phrasing");
  await userEvent.keyboard("s");

  const field = page.getByRole("spinbutton");
  const enter = async (text: string) => {
    await userEvent.fill(field, text);
    await userEvent.keyboard("{Enter}");
    return store.get(maximumWordsAtom);
  };
  await userEvent.click(field);
  await userEvent.keyboard("{Tab}");
  expect(captions(), "a line of the user's own stays").toEqual(["a b", "c d e f g h i j k l"]);
  await userEvent.click(field);
  await userEvent.keyboard("{Enter}");
  expect(captions(), "the same number, chosen again").toEqual(["a b c d e f g h i j k l"]);
  await userEvent.click(field);
  await userEvent.keyboard("{Enter}");
  expect(store.get(transcriptHistoryAtom).past, "nothing left to break").toHaveLength(2);
  expect(await enter("6")).toBe(6);
  expect(captions()).toEqual(["a b c d e f", "g h i j k l"]);
  expect(await enter("70")).toBe(50);
  await expect.element(field).toHaveValue(50);
  expect(await enter("")).toBe(5);
  await userEvent.keyboard("{Tab}");
  expect(store.get(transcriptHistoryAtom).past).toHaveLength(5);

  expect(split).not.toHaveBeenCalled();
  remove();
  await userEvent.keyboard("s");
  expect(split).toHaveBeenCalledOnce();
  unregister();
});

test("the list stays where it is when its lines become fewer", async () => {
  openPanel(...Array.from({ length: 24 }, () => "so we went down"));
  await userEvent.click(textOf("Caption"));
  await press("Subtitle phrasing");
  await userEvent.fill(page.getByRole("spinbutton"), "20");
  await userEvent.keyboard("{Enter}");
  expect(captions().length).toBeLessThan(24);
  await new Promise(requestAnimationFrame);
  expect(page.getByRole("list").element().scrollTop).toBe(0);
});

test("captions are saved as a file, after the project", async () => {
  const service = fakeService(newProject("1"));
  openProject(newProject("1"));
  const asked: unknown[] = [];
  const answerProject = vi.mocked(fetch).getMockImplementation() ?? expect.unreachable();
  let subtitle_url: string | undefined = "https://host/captions";
  vi.mocked(fetch).mockImplementation(async (input, init) => {
    const address = new Request(input).url;
    if (address === subtitle_url) return new Response("WEBVTT");
    if (!address.includes("subtitle")) return answerProject(input, init);
    asked.push(JSON.parse(String(init?.body)), service.saved.length);
    return Response.json({ subtitle_url });
  });
  const files: string[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    files.push(this.download);
  });
  show(
    <>
      <Toaster />
      <SubtitleExportMenu />
    </>,
  );
  const exportAs = async (format: string) => {
    await userEvent.click(page.getByRole("button"));
    await userEvent.click(page.getByRole("menuitem", { name: format }));
  };
  // Another project is opened while this one is saved.
  service.beforeSave = async () => {
    store.set(projectInfoAtom, { name: "Film 2" });
  };
  await exportAs("WebVTT");
  await expect.poll(() => files).toEqual(["Film 1.webvtt"]);
  expect(asked).toEqual([{ name: "Film 1", subtitle_format: "webvtt" }, 1]);

  subtitle_url = undefined;
  await exportAs("SRT");
  await expect.element(page.getByText("Subtitle export failed")).toBeVisible();
});
