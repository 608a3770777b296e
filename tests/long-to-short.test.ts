import { join } from "node:path";
import { expect, test } from "vitest";
import { makeClip, makeMedia, readStreams, startMediaServer } from "#testing";
import { openSignedIn } from "./open-signed-in.ts";

const film = await makeClip("spoken.mp4");
const { page, context, control, downloads, button, asked } = await openSignedIn();

const fileInput = () => page.getByLabel("Drag and drop or click to upload file");

async function openWizard() {
  await page.goto(`${new URL(page.url()).origin}/dashboard/process/long-to-short`);
  await fileInput().waitFor();
}

test("a wizard that has nothing to offer says so, and is left without a question", async () => {
  control.refuseNext("getLongToShortResources");
  await page.goto(`${new URL(page.url()).origin}/dashboard/process/long-to-short`);
  await page.getByText("Resource loading failed.").waitFor();
  await button("Back to dashboard").click();
  await page.waitForURL(/\/dashboard\/?$/);
});

test("a film is refused, fails or is deleted; a link brings one that is too long to clip", async () => {
  await openWizard();
  const unknown = { name: "film.webm", mimeType: "video/webm", buffer: Buffer.from("?") };
  await fileInput().setInputFiles(unknown);
  await page.getByText("Unsupported formats").waitFor();
  const tiny = ["-f", "lavfi", "-i", "color=s=64x64:r=1:d=3602"];
  const longFilm = await makeMedia("hour.mp4", [...tiny, "-preset", "ultrafast"]);
  await fileInput().setInputFiles(longFilm);
  await page.getByText("Failed. Please keep under 60 mins.").waitFor();
  expect(asked("getUploadKeys")).toHaveLength(0);

  control.refuseNext("getUploadKeys");
  await fileInput().setInputFiles(film);
  await page.getByText("An error occurred while uploading the file.").waitFor();
  await button("Delete").click();

  control.delayNext("upload", 1000);
  await fileInput().setInputFiles(film);
  await expect.poll(() => asked("upload")).toHaveLength(1);
  await button("Delete").click();
  await page.waitForTimeout(1500);
  expect(await button("Next").isDisabled()).toBe(true);

  const web = await startMediaServer({ "hour.mp4": longFilm });
  const link = page.getByRole("textbox", { name: "Import from link" });
  await link.fill(`${web.address}nothing.mp4`);
  await link.press("Enter");
  await page.getByText("Parsing failed.").waitFor();
  await fileInput().setInputFiles(film);
  await button("Delete").waitFor();
  await page.getByText("Parsing failed.").waitFor({ state: "detached" });
  await button("Delete").click();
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
  expect(asked("submitLongToShort")).toHaveLength(0);
  await button("Back to dashboard").click();
  await button("Exit").click();
  await page.waitForURL(/\/dashboard\/?$/);
});

test("a part of a film becomes the clip that the user describes, and goes on to the editor", async () => {
  await openWizard();
  await fileInput().setInputFiles(film);
  await page.getByRole("slider", { name: "Begin" }).press("ArrowRight");
  let refuseSample = () => {};
  await page.route("**/stock/**", (route) => {
    refuseSample = () => void route.abort();
  });
  await button("Try a sample").click();
  await button("Loading").waitFor();
  expect(await button("Next").isDisabled()).toBe(true);
  refuseSample();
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
  expect(asked("submitLongToShort").at(-1)?.sent).toMatchObject({ clip_begin: 1, scene_id: "1" });

  await page.getByRole("heading", { name: "Now watch it again" }).waitFor();
  await button("Download").last().click();
  const clip = join(downloads, "Now watch it again.mp4");
  await expect
    .poll(() => readStreams(clip).catch(() => []))
    .toMatchObject([{ codec_name: "h264", width: 360, height: 640 }, { codec_name: "aac" }]);
  const [{ duration }] = await readStreams(clip);
  expect(Number(duration)).toBeGreaterThan(1.6);
  expect(Number(duration)).toBeLessThan(3);

  const opened = context.waitForEvent("page");
  await button("Edit").click();
  const editor = await opened;
  await editor.waitForURL(/\/dashboard\/editor\//);
  await editor.getByText("watch").first().waitFor();
});
