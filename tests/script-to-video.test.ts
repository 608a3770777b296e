import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makeClip, readStreams } from "#testing";
import { type Application, openApplication } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

let application: Application;
let page: Page;
beforeAll(async () => {
  application = await openApplication();
  ({ page } = application);
  page.setDefaultTimeout(30_000);
  await signUp(application, "ann@example.org");
});
afterAll(() => application.close());

const button = (name: string) => page.getByRole("button", { name, exact: true });
const material = (name: string) => page.getByRole("checkbox", { name });

test("materials and a brief become a film that says the edited script", async () => {
  const { control } = application.service;
  const sent = (operation: string) =>
    control.requests.filter((request) => request.operation === operation).at(-1)?.sent;
  await button("Marketing Video").first().click();
  const picker = page.getByLabel("Materials");
  const picture = await makeClip("picture.png");
  await picker.setInputFiles([await makeClip("film.mp4"), picture]);
  await material("film.mp4").waitFor();
  await material("picture.png").waitFor();
  await page.getByLabel("Subject").fill("Red Boat");
  await page.getByLabel("Details").fill("The boat is red. It has room for four people.");
  await page.getByRole("combobox", { name: "Aspect ratio" }).click();
  await page.getByRole("option", { name: "16:9" }).click();
  await button("Next").click();
  await page.getByText("To ensure the quality, the total video duration").waitFor();

  await picker.setInputFiles(await makeClip("film-silent.mp4"));
  await material("film-silent.mp4").waitFor();
  control.refuseNext("generateScript");
  await button("Next").click();
  await page.getByText("generate script failed").waitFor();

  // The way back keeps the form, and an upload that is still under way.
  control.delayNext("upload", 2000);
  const late = { name: "late.png", mimeType: "image/png", buffer: await readFile(picture) };
  await picker.setInputFiles(late);
  await button("Next").click();
  await button("Back").click();
  expect(await material("late.png").count()).toBe(0);
  await material("late.png").waitFor();
  expect(await page.getByLabel("Subject").inputValue()).toBe("Red Boat");
  await button("Next").click();

  const scripts = page.getByRole("textbox", { name: /^Script \d$/ });
  await scripts.nth(3).waitFor();
  for (const name of ["Script 1", "Script 2", "Script 3"]) await material(name).click();
  const script = "The new boat is green, and it has room for five.";
  await scripts.nth(3).fill(script);
  await button("Generate").click();
  await page.getByText("Synthesising voice").waitFor();
  expect(sent("submitScriptToVideo")).toMatchObject({ script_items: [{ script }] });

  await button("DownLoad").click({ timeout: 50_000 });
  const film = join(application.downloads, "Red Boat 4.mp4");
  await expect
    .poll(() => readStreams(film).catch(() => []))
    .toMatchObject([{ codec_name: "h264", width: 1920, height: 1080 }, { codec_name: "aac" }]);
  const [{ duration }] = await readStreams(film);
  expect(Number(duration)).toBeGreaterThan(2);
  expect(Number(duration)).toBeLessThan(8);
});
