/*
 * Drives the editor of the built application through its window, against a web service that can be
 * told to refuse a request. Before each test a new folder, application, user and sample project
 * are made, and afterwards the application is closed before the folder goes. Two tests close the
 * application midway and call open() again on the same folder, so what they then find must have
 * been stored and not just held by the page. The last one follows a cut into the exported file and
 * reads its frames.
 */
import { access, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test } from "vitest";
import { addSampleProject, readFrames, readStreams, secondOfColour } from "#testing";
import { type Application, openApplication, TUTORIAL_SEEN } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

const email = "ann@example.org";

/**
 * Shared by the hooks, the helpers and the tests. The folder and the project stay the same during
 * a test, while application and page are replaced at a restart.
 */
let folder: string;
let application: Application;
let page: Page;
let projectId: string;

/**
 * Starts the application on the current folder and points both variables at the new instance.
 * After a restart the old page is dead, so a locator made from it earlier must not be used again.
 */
async function open() {
  application = await openApplication({ folder });
  page = application.page;
}

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), "lumora-editor-"));
  await open();
  await signUp(application, email);
  projectId = await addSampleProject(application.service, email);
});
afterEach(async () => {
  // The application has to be gone first, as it still writes its profile and service data into the
  // folder.
  await application.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 10 });
});

/**
 * Reads page when it is called, so it also works after open() has replaced the window. The exact
 * name keeps "Add" from matching longer names that contain it.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });

/**
 * Loads the editor by its address instead of by clicks. The origin comes from the current page, so
 * the application must already be open. Returns once the Export button exists, even if a dialog
 * hides it.
 */
async function openEditor() {
  const { origin } = new URL(page.url());
  await page.goto(`${origin}/dashboard/editor/${projectId}`);
  // The tutorial may be open already, which hides all else from assistive technology.
  await page.getByRole("button", { name: "Export", exact: true, includeHidden: true }).waitFor();
}

test("a project keeps its changes when the service fails in the middle, and over a restart", async () => {
  const { control } = application.service;
  // Filters anew at each call, because requests keeps growing while the test runs.
  const saves = () => control.requests.filter(({ operation }) => operation === "saveProject");
  // openApplication marks the tutorial as seen; without this removal it would not open here. The
  // restart further down sets the mark again, so no dialog is in the way then.
  await page.evaluate((tutorial) => localStorage.removeItem(tutorial), TUTORIAL_SEEN);
  await openEditor();
  await page.getByRole("dialog", { name: "Tutorial" }).waitFor();
  const shownClips = () =>
    page.evaluate(() => {
      const clips = document.querySelectorAll<HTMLVideoElement>("[role=dialog] video");
      // A readyState above 0 means that at least the metadata has arrived, so a clip whose file is
      // missing is not counted.
      return [...clips].filter(({ readyState }) => readyState > 0).length;
    });
  await expect.poll(shownClips).toBe(7);
  await page.keyboard.press("Escape");

  // The rename meets one refusal and leaving the editor meets another, which is why refuseNext is
  // called again before "Home".
  control.refuseNext("saveProject");
  await button("Rename").click();
  await page.getByPlaceholder("Enter word").fill("River");
  await page.keyboard.press("Enter");
  await page.getByText("Failed to rename project").waitFor();
  control.refuseNext("saveProject");
  await button("Home").click();
  await page.getByText("“River” couldn't be saved yet").waitFor();
  await page.goBack();
  await page.getByRole("heading", { name: "River" }).waitFor();
  await page.getByText("“River” has been saved").waitFor();
  // Two refused attempts and the one that succeeds after the way back make three.
  expect(saves()).toHaveLength(3);

  // What is still being written counts too, whichever way the user leaves.
  await page.getByText("picture", { exact: true }).dblclick();
  // The correction is left without Enter, so leaving the page has to take it over.
  await page.getByRole("textbox", { name: "Correct" }).fill("postcard");
  await page.goForward();
  await button("Assets").waitFor();
  await page.goBack();
  await page.getByText("postcard", { exact: true }).waitFor();

  await application.close();
  await open();
  await button("Home").waitFor();
  await openEditor();
  await page.getByRole("heading", { name: "River" }).waitFor();
});

test("what different panels have added is undone, redone, and there again after a restart", async () => {
  await openEditor();
  await page.getByText("picture", { exact: true }).click();
  await page.keyboard.press("Delete");
  await button("Music").click();
  await page.getByText("City Lights").hover();
  await button("Add").nth(1).click();
  await button("Text").click();
  await button("Add").first().click();
  await page.keyboard.press("Enter");
  // Typing goes to whatever has the focus, so the test waits until that is the text box; otherwise
  // "Summer" could get lost or act as shortcuts.
  await page
    .locator(":focus")
    .and(page.getByRole("textbox", { name: "Text" }))
    .waitFor();
  await page.keyboard.type("Summer");
  await page.keyboard.press("Enter");
  await button("Transcript").click();
  await page.getByText("watch", { exact: true }).click();
  await button("Add").click();
  await page.getByRole("menuitem", { name: "Add Emoji" }).click();
  await button("Add").first().click();

  /** Every clip by its name and start. */
  const clips = () =>
    page
      .locator("[data-clip] > [role=button]")
      .evaluateAll((elements) => elements.map((element) => element.ariaLabel));
  await expect.poll(clips).toHaveLength(5);
  // Marked text under the pointer would be dragged in place of the clip.
  await page.keyboard.press("Control+a");
  const music = page.getByRole("button", { name: "City Lights 00:00" });
  // Drags the clip 80 pixels to the right, from x = 40 to x = 120 within it. Its label holds its
  // start, so once it has moved, nothing matches "City Lights 00:00" any longer and the locator
  // counts as detached.
  await music.hover({ position: { x: 40, y: 10 } });
  await page.mouse.down();
  await music.hover({ position: { x: 120, y: 10 } });
  await page.mouse.up();
  await music.waitFor({ state: "detached" });
  const all = await clips();
  expect(all).toContain("Summer 00:05.34");
  // Goes back until there is nothing left to undo, which leaves the one clip of the untouched
  // project, then forward again. The labels must come back with the same names, starts and order.
  while (await button("Undo").isEnabled()) await button("Undo").click();
  await expect.poll(clips).toHaveLength(1);
  while (await button("Redo").isEnabled()) await button("Redo").click();
  await expect.poll(clips).toEqual(all);

  // The wait is set up before the click, or a quick answer could be missed. Closing before the
  // answer could cut the save off.
  const saved = page.waitForResponse((response) => response.request().method() === "PATCH");
  await button("Home").click();
  await saved;
  await application.close();
  await open();
  await button("Home").waitFor();
  await openEditor();
  await expect.poll(clips).toEqual(all);
  await button("Added material").waitFor();
});

test("words are cut out of the film, and the exported file holds what is left", async () => {
  await openEditor();
  await page.getByText("Delete", { exact: true }).click();
  await page.keyboard.press("Delete");
  await page.keyboard.press("Control+z");
  await page.getByText("picture", { exact: true }).click();
  await page.keyboard.press("Delete");
  await page.keyboard.press("Control+s");

  // The arrow keys step through the film, also after a press on what they could choose from.
  const captionView = page.getByRole("tab", { name: "Caption" });
  await captionView.click();
  // The arrow key is pressed once the tab is selected; otherwise an unchanged selection would
  // prove nothing.
  await captionView.and(page.locator("[aria-selected=true]")).waitFor();
  await page.keyboard.press("ArrowRight");
  expect(await captionView.getAttribute("aria-selected")).toBe("true");

  await button("Export").click();
  const form = page.getByRole("dialog");
  await form.getByRole("combobox", { name: "Video Resolution" }).click();
  await page.getByRole("option", { name: "480P" }).click();
  await form.getByRole("button", { name: "Export", exact: true }).click();
  await page.getByText("Export complete").waitFor();
  await button("Download").click();
  const film = join(application.downloads, "spoken.mp4");
  // The download ends some time after the click, so a missing file counts as false and is asked
  // for again.
  await expect
    .poll(() =>
      access(film).then(
        () => true,
        () => false,
      ),
    )
    .toBe(true);

  // "picture" is said from 5.37 to 5.82 s, and its neighbours end and begin 0.07 s beside it.
  const [video] = await readStreams(film);
  expect(video.height).toBe(480);
  expect(Number(video.duration)).toBeCloseTo(10 - 0.45, 0);
  const frames = await readFrames(film, { width: 16, height: 9 });
  // The colour at one point of each small frame tells which second of the source film it shows.
  const seconds = frames.map((colourAt) => secondOfColour(...colourAt(3, 3)));
  // At 25 frames a second, 25 frames of one colour give 1. Cutting 0.45 s out of second 5 leaves
  // about 14 frames, so 14 / 25 = 0.56, below the limit of 0.6. Its neighbours must stay whole to
  // within 0.05, which is one frame.
  const shown = (second: number) => seconds.filter((other) => other === second).length / 25;
  expect(shown(4)).toBeCloseTo(1, 1);
  expect(shown(5)).toBeLessThan(0.6);
  expect(shown(6)).toBeCloseTo(1, 1);
});
