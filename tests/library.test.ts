/*
 * Follows one project through the library, from a renamed draft to an exported video that is
 * downloaded and then deleted. The service's control holds the export job so that its progress can
 * be seen, and refuses one deletion to show that the entry survives it. The downloaded file is
 * checked with ffprobe, which must be installed.
 */
import { execFile } from "node:child_process";
import { readdir } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, test } from "vitest";
import { addSampleProject } from "#testing";
import { openSignedIn } from "./open-signed-in.ts";

test("an export is followed in the library, downloaded, and deleted", async () => {
  const email = "ann@example.org";
  const { page, service, control, downloads, button } = await openSignedIn(email);
  await addSampleProject(service, email);
  /** The card of an entry, by the name of its kind. */
  const card = (kind: string) => page.locator(".group\\/card", { hasText: kind });
  // Opens a card's own menu and picks an action from it. The menu item is looked up on the whole
  // page, so one menu may be open at a time.
  const choose = async (kind: string, action: string) => {
    await card(kind).getByRole("button", { name: "More" }).click();
    await page.getByRole("menuitem", { name: action }).click();
  };

  await page.getByText("Scroll down to see recent actions").waitFor();
  await button("Assets").click();
  await page.getByRole("tab", { name: "AI Tools" }).click();
  // It lists everything again.
  await button("Assets").click();
  await choose("Draft", "Rename");
  await page.getByPlaceholder("Project Name").fill("Breakfast");
  await page.keyboard.press("Enter");
  // Enter on the name opens the draft in the editor, where the export starts.
  await card("Draft").getByRole("button", { name: "Breakfast" }).press("Enter");

  // Held before the click, as the job could otherwise finish before the library shows its
  // remaining time.
  const release = control.holdNextJob("export");
  await button("Export").click();
  const form = page.getByRole("dialog");
  await form.getByRole("combobox", { name: "Video Resolution" }).click();
  await page.getByRole("option", { name: "480P" }).click();
  await form.getByRole("button", { name: "Export", exact: true }).click();
  await page.getByText("File processing").waitFor();
  await button("Home").click();
  await button("Assets").click();
  await card("Exported video").getByText("(ETA").waitFor();
  release();
  await card("Exported video").getByText("0:10", { exact: true }).waitFor();

  await choose("Exported video", "Download");
  await expect.poll(() => readdir(downloads)).toEqual(["Breakfast.mp4"]);
  const { stdout } = await promisify(execFile)("ffprobe", [
    "-v",
    "error",
    "-show_entries",
    "format=duration:stream=codec_name",
    "-of",
    "csv=p=0",
    join(downloads, "Breakfast.mp4"),
  ]);
  // ffprobe prints a line for each stream and then one for the format, for example "h264", "aac"
  // and a duration near 10.
  const [video, sound, duration] = stdout.trim().split("\n");
  expect([video, sound]).toEqual(["h264", "aac"]);
  expect(Number(duration)).toBeCloseTo(10, 0);

  // The first deletion is refused, so the card must still be there to be chosen again; the second
  // removes it and leaves the draft alone.
  control.refuseNext("deleteExportedByTaskId");
  await choose("Exported video", "Delete");
  await button("Delete").click();
  await page.getByText("Something went wrong on our side. Please try again later.").waitFor();
  await choose("Exported video", "Delete");
  await button("Delete").click();
  await card("Exported video").waitFor({ state: "detached" });
  expect(await card("Draft").count()).toBe(1);
});
