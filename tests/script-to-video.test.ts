/*
 * Makes a marketing film from uploaded materials, a short brief and a script that the user
 * rewrites. On the way it meets materials that are too short, a refused script generation and an
 * upload that is still running when the user goes on and comes back. It ends with the downloaded
 * film, whose codecs, size and length are read from the file.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, test } from "vitest";
import { makeClip, readStreams } from "#testing";
import { openSignedIn } from "./open-signed-in.ts";

test("materials and a brief become a film that says the edited script", async () => {
  const { page, control, downloads, button, asked } = await openSignedIn();
  const material = (name: string) => page.getByRole("checkbox", { name });
  await button("Marketing Video").first().click();
  const picker = page.getByLabel("Materials");
  const picture = await makeClip("picture.png");
  // These two are too short together, so "Next" answers with a message. The silent film added
  // below makes up the length.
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
  await page.getByText("Failed to generate scripts").waitFor();

  // The way back keeps the form, and an upload that is still under way.
  const finishUpload = control.holdNext("upload");
  // The same picture under another name, so that its checkbox can be told from the first one's.
  const late = { name: "late.png", mimeType: "image/png", buffer: await readFile(picture) };
  await picker.setInputFiles(late);
  await button("Next").click();
  await button("Back").click();
  await expect.poll(() => page.getByLabel("Subject").inputValue()).toBe("Red Boat");
  // The upload is still held, so its checkbox must not show yet; it appears after the release,
  // although the form was left in between.
  expect(await material("late.png").count()).toBe(0);
  finishUpload();
  await material("late.png").waitFor();
  await button("Next").click();

  const scripts = page.getByRole("textbox", { name: /^Script \d$/ });
  // nth counts from 0, so this is the fourth script, which the download's name "Red Boat 4" refers
  // to.
  await scripts.nth(3).waitFor();
  // Takes the first three out of the choice. The expected script_items has a single entry, and
  // toMatchObject compares the length of arrays too.
  for (const name of ["Script 1", "Script 2", "Script 3"]) await material(name).click();
  const script = "The new boat is green, and it has room for five.";
  await scripts.nth(3).fill(script);
  // Holds the job so that its progress text stays long enough to be seen.
  const startJob = control.holdNextJob("scriptFilms");
  await button("Generate").click();
  await page.getByText("Synthesizing voice").waitFor();
  startJob();
  expect(asked("submitScriptToVideo").at(-1)?.sent).toMatchObject({ script_items: [{ script }] });

  await button("Download").last().click();
  const film = join(downloads, "Red Boat 4.mp4");
  await expect
    .poll(() => readStreams(film).catch(() => []))
    .toMatchObject([{ codec_name: "h264", width: 1920, height: 1080 }, { codec_name: "aac" }]);
  const [{ duration }] = await readStreams(film);
  // A wide range, because the length follows from the spoken script.
  expect(Number(duration)).toBeGreaterThan(2);
  expect(Number(duration)).toBeLessThan(8);
});
