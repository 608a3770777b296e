/*
 * Follows a film through the captions dialog, from choosing or dropping a file to the editor that
 * shows its words. One film is made for all tests, while each test opens its own application. The
 * tests steer the service through control: calls are refused, held until released or made to end
 * in an error, and this has to be arranged before the click that causes the call. What reached the
 * service is read back with asked.
 */
import { readFile } from "node:fs/promises";
import { expect, test } from "vitest";
import { TaskErrorCode } from "#app/contract";
import { makeClip, SPOKEN_WORDS } from "#testing";
import { openSignedIn } from "./open-signed-in.ts";

const film = await makeClip("spoken.mp4");

/** Opens the application with the dialog in front. */
async function openDialog() {
  const application = await openSignedIn();
  await application.button("AI Captions").click();
  const input = application.page.getByLabel("Drag and drop or click to upload file");
  return { ...application, input };
}

test("a film is refused, fails or is deleted, and the next one goes on", async () => {
  const { page, control, button, asked, input } = await openDialog();
  await input.setInputFiles({
    name: "notes.txt",
    mimeType: "text/plain",
    buffer: Buffer.from("?"),
  });
  await page.getByText("Supported video formats: MP4, MOV.").waitFor();
  expect(asked("getUploadKeys")).toHaveLength(0);

  control.refuseNext("upload");
  await input.setInputFiles(film);
  await page.getByText("Failed to upload video. Please try again later.").waitFor();

  const finishUpload = control.holdNext("upload");
  await input.setInputFiles(film);
  await expect.poll(() => asked("upload")).toHaveLength(2);
  // Waits from before the click, since the request may break off as soon as Delete is pressed, and
  // an event that has passed is not seen again.
  const givenUp = page.waitForEvent("requestfailed", (request) =>
    request.url().includes("/storage/"),
  );
  await button("Delete").click();
  await givenUp;
  // Only now may the held upload finish: the answer comes too late, and the deleted film must not
  // make Continue available.
  finishUpload();
  await expect.poll(() => button("Continue").isDisabled()).toBe(true);

  await input.setInputFiles(film);
  await page.locator("button:enabled", { hasText: "Continue" }).waitFor();
  // Of the three uploads, the first was refused and the second deleted, so one completion is
  // right.
  expect(asked("projectUploadComplete")).toHaveLength(1);
  await page.getByRole("combobox").click();
  await page.getByRole("option", { name: "French" }).click();
  control.refuseNext("createAiCaptionsTask");
  await button("Continue").click();
  await page.getByText("Something went wrong on our side. Please try again later.").waitFor();
  await button("Continue").click();
  await page.getByText("Only speech in English can be recognized").waitFor();
  expect(asked("createAiCaptionsTask").at(-1)?.sent).toMatchObject({ options: { language: "fr" } });
});

test("on a slow line, no advertisement opens behind the dialog", async () => {
  const { page, context, button } = await openSignedIn();
  await page.evaluate(() => localStorage.removeItem("first_visit_cny_guide"));
  await page.reload();
  await button("OK").click();
  const network = await context.newCDPSession(page);
  // Each request gets 3 s of delay; -1 leaves the throughput unlimited.
  const slow = { latency: 3000, downloadThroughput: -1, uploadThroughput: -1, offline: false };
  await network.send("Network.emulateNetworkConditions", slow);
  await button("AI Captions").click();
  await page.getByText("Drag and drop or click").waitFor();
  // A role is not found below another dialog.
  expect(await page.locator("[role=dialog]").count()).toBe(1);
});

test("a job whose dialog is closed while it starts is in the library", async () => {
  const { page, control, button, input } = await openDialog();
  await input.setInputFiles(film);
  const acceptJob = control.holdNext("createAiCaptionsTask");
  control.failNextJob("captions", TaskErrorCode.NO_SPEECH);
  await page.locator("button:enabled", { hasText: "Continue" }).click();
  // The disabled Delete shows that the start is under way. Closing earlier could come before the
  // request.
  await expect.poll(() => button("Delete").isDisabled()).toBe(true);
  await button("Close").click();
  await page.getByRole("dialog", { name: "AI Captions" }).waitFor({ state: "detached" });
  acceptJob();
  await page.getByText("No speech was found").waitFor();
});

test("a spoken film is dropped, captioned, and opens in the editor with its words", async () => {
  const { page, control } = await openDialog();
  const bytes = (await readFile(film)).toString("base64");
  // Playwright passes only serializable values into the page, so the film travels as base64. The
  // DataTransfer stays there, and its handle goes along with the drop event.
  const data = await page.evaluateHandle((bytes) => {
    const content = Uint8Array.from(atob(bytes), (character) => character.charCodeAt(0));
    const data = new DataTransfer();
    data.items.add(new File([content], "spoken.mp4", { type: "video/mp4" }));
    return data;
  }, bytes);
  await page.getByText("Drag and drop or click").dispatchEvent("drop", { dataTransfer: data });
  control.refuseNext("queryAiCaptionsTaskStatus", "TOKEN_INVALID", "Sign in", 401);
  // The job is held so that all four steps can be seen before it leads on to the editor.
  const startJob = control.holdNextJob("captions");
  await page.locator("button:enabled", { hasText: "Continue" }).click();
  await page.getByText("Your sign-in has expired. Please sign in again.").waitFor();
  for (const step of [
    "Language and speaker analysis",
    "Content understanding",
    "Creative decision-making",
    "Video processing",
  ]) {
    await page.getByText(step, { exact: true }).waitFor();
  }
  startJob();

  await page.waitForURL(/\/dashboard\/editor\//);
  const words = SPOKEN_WORDS.map(({ text }) => text.toLowerCase()).join("");
  const shown = async () => {
    const text = await page.getByRole("main").innerText();
    // Leaves bare letters, as in the expected words. A length such as 0.8s goes as a whole, or its
    // s would stay: "film. 0.8s Delete" becomes "filmdelete".
    return text.toLowerCase().replace(/\d\.\ds|[^a-z]/g, "");
  };
  await expect.poll(shown).toContain(words);
});
