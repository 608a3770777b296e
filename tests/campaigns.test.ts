/*
 * Covers two pages from the user's side: a prompt that is turned into a film, and the questions of
 * the wait list. Both tests have the first submission refused and repeat it from the same form, so
 * what was entered has to outlast the error. The outcome is then read outside the page, from the
 * downloaded file with ffprobe or from the request that was sent.
 */
import { execFile } from "node:child_process";
import { readdir } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, test } from "vitest";
import { openSignedIn } from "./open-signed-in.ts";

test("a prompt becomes a film that plays and downloads", async () => {
  const { page, control, downloads, button } = await openSignedIn();
  await page.getByRole("button", { name: "Spring Festival" }).press("Enter");
  await button("Dubai Drone Show").click();
  const prompt = page.getByLabel("Prompt");
  await expect.poll(() => prompt.inputValue()).toContain("drones");
  // Blanks alone do not count as a prompt.
  await prompt.fill("  ");
  await expect.poll(() => button("Generate").isDisabled()).toBe(true);
  await prompt.fill('Our shop says: "Happy New Year"');

  control.refuseNext("submitText2VideoTask");
  await button("Generate").click();
  await page.getByText("The service is busy. Please try again later").waitFor();
  await button("Generate").click();
  await page.getByText("The generated results will be auto-saved to your").waitFor();
  await button("Play").click();
  await button("Pause").waitFor();
  await button("Download").click();

  await expect
    .poll(() => readdir(downloads))
    .toEqual([expect.stringMatching(/^AI Video .*\.mp4$/)]);
  const [name = ""] = await readdir(downloads);
  const { stdout } = await promisify(execFile)("ffprobe", [
    "-v",
    "error",
    "-show_entries",
    "format=duration:stream=width,height",
    "-of",
    "csv=p=0",
    join(downloads, name),
  ]);
  expect(stdout.trim().split("\n")).toEqual(["1920,1080", "5.000000"]);
});

test("somebody on the wait list answers its questions", async () => {
  const { page, context, control, button, asked } = await openSignedIn();
  const { origin } = new URL(page.url());
  await page.goto(`${origin}/dashboard/wait-list?email=eve%2B1@example.org`);
  await button("Submit").click();
  await expect.poll(() => page.getByText("Please select at least one option.").count()).toBe(5);

  for (let question = 0; question < 5; question++) {
    await page.getByRole("combobox").nth(question).click();
    await page.getByRole("option").first().click();
    // Some questions take several answers, so a list may stay open after the choice and cover the
    // next question; Escape closes it.
    await page.keyboard.press("Escape");
  }
  control.refuseNext("submitWaitlistQuery");
  await button("Submit").click();
  await page.getByText("Something went wrong on our side. Please try again later.").waitFor();
  await button("Submit").click();
  await page.getByRole("heading", { name: "Thank you!" }).waitFor();
  expect(context.pages()).toHaveLength(1);
  // The refused request is recorded too, so the last one counts. A question with one answer gives
  // a string, one with several a list.
  expect(asked("submitWaitlistQuery").at(-1)?.sent).toMatchObject({
    email: "eve+1@example.org",
    answers: {
      "Your industry:": expect.stringContaining("content creators"),
      "What is your main purpose for creating videos?": ["Share hobbies"],
    },
  });
});
