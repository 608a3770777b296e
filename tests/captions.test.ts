import { readFile } from "node:fs/promises";
import { expect, test } from "vitest";
import { TaskErrorCode } from "#app/contract";
import { makeClip, SPOKEN_WORDS } from "#testing";
import { openSignedIn } from "./open-signed-in.ts";

const film = await makeClip("spoken.mp4");
const { page, control, button, asked } = await openSignedIn();

async function openDialog() {
  await button("AI Captions").click();
  return page.getByLabel("Drag and drop or click to upload file");
}

test("a film is refused, fails or is deleted, and the next one goes on", async () => {
  const input = await openDialog();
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

  control.delayNext("upload", 1000);
  await input.setInputFiles(film);
  await expect.poll(() => asked("upload")).toHaveLength(2);
  await button("Delete").click();
  await input.waitFor();
  await page.waitForTimeout(1500);
  expect(asked("projectUploadComplete")).toHaveLength(0);
  expect(await button("Continue").isDisabled()).toBe(true);

  await input.setInputFiles(film);
  await page.locator("button:enabled", { hasText: "Continue" }).waitFor();
  await page.getByRole("combobox").click();
  await page.getByRole("option", { name: "French" }).click();
  control.refuseNext("createAiCaptionsTask");
  await button("Continue").click();
  await page.getByText("Something went wrong on our side. Please try again later.").waitFor();
  await button("Continue").click();
  await page.getByText("Only speech in English can be recognized").waitFor();
  expect(asked("createAiCaptionsTask").at(-1)?.sent).toMatchObject({ options: { language: "fr" } });
  await button("Close").click();
});

test("a job whose dialog is closed while it starts is in the library", async () => {
  const input = await openDialog();
  await input.setInputFiles(film);
  control.delayNext("createAiCaptionsTask", 1000);
  control.failNextJob("captions", TaskErrorCode.NO_SPEECH);
  await page.locator("button:enabled", { hasText: "Continue" }).click();
  expect(await button("Delete").isDisabled()).toBe(true);
  const listed = asked("projectQueryAll").length;
  await button("Close").click();
  await expect.poll(() => asked("projectQueryAll").length, { timeout: 5000 }).toBe(listed + 1);
});

test("a spoken film is dropped, captioned, and opens in the editor with its words", async () => {
  await openDialog();
  const bytes = (await readFile(film)).toString("base64");
  const data = await page.evaluateHandle((bytes) => {
    const content = Uint8Array.from(atob(bytes), (character) => character.charCodeAt(0));
    const data = new DataTransfer();
    data.items.add(new File([content], "spoken.mp4", { type: "video/mp4" }));
    return data;
  }, bytes);
  await page.getByText("Drag and drop or click").dispatchEvent("drop", { dataTransfer: data });
  control.refuseNext("queryAiCaptionsTaskStatus", "TOKEN_INVALID", "Sign in", 401);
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

  await page.waitForURL(/\/dashboard\/editor\//);
  const words = SPOKEN_WORDS.map(({ text }) => text.toLowerCase()).join("");
  const shown = async () => {
    const text = await page.getByRole("main").innerText();
    return text.toLowerCase().replace(/\d\.\ds|[^a-z]/g, "");
  };
  await expect.poll(shown).toContain(words);
});
