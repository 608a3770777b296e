/*
 * Takes the wizard that makes short clips from a long film through its failures and then through a
 * whole run. The tests order refusals and delays from the service's control, and read from its
 * list of requests what the page has really sent. openWizard() gives two of them an application
 * that already shows the upload step; the first opens the page itself, because its refusal has to
 * be ordered before the wizard loads.
 */
import { join } from "node:path";
import type { Route } from "playwright-core";
import { expect, test } from "vitest";
import { makeClip, makeMedia, readStreams, startMediaServer } from "#testing";
import { openSignedIn } from "./open-signed-in.ts";

/**
 * Made once while the module loads, and shared by the tests, which just read it.
 */
const film = await makeClip("spoken.mp4");

/** Opens the application, and the wizard in it. */
async function openWizard() {
  // Closing is left to openSignedIn, which does it when the test ends. The file input is waited
  // for, so a test can hand over a film at once.
  const application = await openSignedIn();
  const { page } = application;
  await page.goto(`${new URL(page.url()).origin}/dashboard/process/long-to-short`);
  const fileInput = page.getByLabel("Drag and drop or click to upload file");
  await fileInput.waitFor();
  return { ...application, fileInput };
}

test("a wizard that has nothing to offer says so, and is left without a question", async () => {
  const { page, control, button } = await openSignedIn();
  // The wizard asks for its resources while it loads, so the refusal must be ordered before goto.
  control.refuseNext("getLongToShortResources");
  await page.goto(`${new URL(page.url()).origin}/dashboard/process/long-to-short`);
  await page.getByText("Resource loading failed.").waitFor();
  await button("Back to dashboard").click();
  await page.waitForURL(/\/dashboard\/?$/);
});

test("a film is refused, fails or is deleted; a link brings one that is too long to clip", async () => {
  const { page, control, button, asked, fileInput } = await openWizard();
  const unknown = { name: "film.webm", mimeType: "video/webm", buffer: Buffer.from("?") };
  await fileInput.setInputFiles(unknown);
  await page.getByText("Unsupported formats").waitFor();
  // 3602 seconds are two more than 60 minutes, just over the limit. At 64 by 64 pixels and one
  // frame a second, such a film is still quick to make.
  const tiny = ["-f", "lavfi", "-i", "color=s=64x64:r=1:d=3602"];
  const longFilm = await makeMedia("hour.mp4", [...tiny, "-preset", "ultrafast"]);
  await fileInput.setInputFiles(longFilm);
  await page.getByText("Failed. Please keep under 60 mins.").waitFor();
  // Both files were turned down by the page itself, before it asked the service for an upload.
  expect(asked("getUploadKeys")).toHaveLength(0);

  control.refuseNext("getUploadKeys");
  await fileInput.setInputFiles(film);
  await page.getByText("An error occurred while uploading the file.").waitFor();
  await button("Delete").click();

  // Keeps the upload under way until the test has deleted the film. The poll makes sure that the
  // request has reached the service, so that there is something to break off.
  const finishUpload = control.holdNext("upload");
  await fileInput.setInputFiles(film);
  await expect.poll(() => asked("upload")).toHaveLength(1);
  // Listens before the click, since the request fails as soon as the film is deleted.
  const givenUp = page.waitForEvent("requestfailed", (request) =>
    request.url().includes("/storage/"),
  );
  await button("Delete").click();
  await givenUp;
  // The late release must not bring the deleted film back, so "Next" has to stay disabled.
  finishUpload();
  await expect.poll(() => button("Next").isDisabled()).toBe(true);

  const web = await startMediaServer({ "hour.mp4": longFilm });
  const link = page.getByRole("textbox", { name: "Import from link" });
  // The media server has no file of this name, so the link leads nowhere. Uploading a film
  // afterwards has to clear the message.
  await link.fill(`${web.address}nothing.mp4`);
  await link.press("Enter");
  await page.getByText("Parsing failed.").waitFor();
  await fileInput.setInputFiles(film);
  await button("Delete").waitFor();
  await page.getByText("Parsing failed.").waitFor({ state: "detached" });
  await button("Delete").click();
  // The same film that the file input refused is accepted as a link; its length comes up later, at
  // the "Adjust" step.
  await link.fill(`${web.address}hour.mp4`);
  await link.press("Enter");
  await page.getByText("Using video you don’t own").waitFor();
  await web.close();

  await button("Back to dashboard").click();
  await button("Cancel").click();
  // "Back" comes to stand where the second half of the double click falls.
  await button("Next").dblclick({ position: { x: 8, y: 8 }, delay: 20 });
  await button("Next").click();
  await button("Adjust").click();
  await page.getByRole("slider", { name: "End" }).waitFor();
  // Nothing may have been submitted, as the film is still too long.
  expect(asked("submitLongToShort")).toHaveLength(0);
  await button("Back to dashboard").click();
  await button("Exit").click();
  await page.waitForURL(/\/dashboard\/?$/);
});

test("a part of a film becomes the clip that the user describes, and goes on to the editor", async () => {
  const { page, context, control, downloads, button, asked, fileInput } = await openWizard();
  await fileInput.setInputFiles(film);
  // One press moves the beginning from 0 to 1 second, which is the clip_begin: 1 expected in the
  // request below.
  await page.getByRole("slider", { name: "Begin" }).press("ArrowRight");
  // The handler passes the route on without answering it, so the sample stays loading until the
  // test aborts it. After that the uploaded film must still be there to go on with.
  const sample = new Promise<Route>((resolve) => void page.route("**/stock/**", resolve));
  await button("Try a sample").click();
  await button("Loading").waitFor();
  // At once: a quick user would go on with the film that gives way.
  expect(await button("Next").isDisabled()).toBe(true);
  await (await sample).abort();
  await button("Next").click();
  await button(
    "Raw Clips Extraction Directly extract needed clips; keep original content/order.",
  ).click();
  await button("Customize").click();
  await page.getByPlaceholder("Example: Find all the funny clips.").fill("Find what you watch");
  await page.getByRole("combobox", { name: "Aspect ratio" }).click();
  await page.getByRole("option", { name: "9:16" }).click();
  control.refuseNext("submitLongToShort");
  await button("Next").click();
  await page.getByText("Something went wrong on our side. Please try again later.").waitFor();
  await button("Next").click();
  await page.getByRole("heading", { name: "Now watch it again" }).waitFor();
  // The refused attempt is recorded as well, so the last request is the one to look at.
  expect(asked("submitLongToShort").at(-1)?.sent).toMatchObject({ clip_begin: 1, scene_id: "1" });
  await button("Download").last().click();
  const clip = join(downloads, "Now watch it again.mp4");
  // Until the download is complete, readStreams may fail; the empty list then makes the poll try
  // again.
  await expect
    .poll(() => readStreams(clip).catch(() => []))
    .toMatchObject([{ codec_name: "h264", width: 360, height: 640 }, { codec_name: "aac" }]);
  const [{ duration }] = await readStreams(clip);
  expect(Number(duration)).toBeGreaterThan(1.6);
  expect(Number(duration)).toBeLessThan(3);

  // The editor opens in a window of its own, so the wait starts before the click.
  const opened = context.waitForEvent("page");
  await button("Edit").click();
  const editor = await opened;
  await editor.waitForURL(/\/dashboard\/editor\//);
  await editor.getByText("watch").first().waitFor();
});
