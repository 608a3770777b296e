/*
 * Leads one user through a tool that puts jewelry into a picture, then hands the result to a
 * second tool. The pictures are drawn here in flat colours, so the downloaded file can be judged
 * by single pixels. An upload and the start of the task are refused once each, and the test goes
 * on from the same page.
 */
import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { createCanvas, loadImage } from "@napi-rs/canvas";
import { expect, test } from "vitest";
import { openSignedIn } from "./open-signed-in.ts";

/** A plain picture with one box in it. */
async function picture(
  [width, height]: [number, number],
  ground: string,
  colour: string,
  box: [number, number, number, number],
) {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext("2d");
  context.fillStyle = ground;
  context.fillRect(0, 0, width, height);
  context.fillStyle = colour;
  context.fillRect(...box);
  return { name: "picture.png", mimeType: "image/png", buffer: await canvas.encode("png") };
}

test("jewelry is worn where the user has painted it, and the result goes into another form", async () => {
  const { page, control, downloads, button, asked } = await openSignedIn();
  await button("Virtual Try-on").press("Enter");
  const box = page.getByLabel("Drag and drop or paste file here");
  await box.setInputFiles(await picture([400, 400], "#eeeeee", "#cc1111", [150, 100, 100, 200]));
  await button("Upload").click();
  await box
    .last()
    .setInputFiles(await picture([1000, 500], "#99bbdd", "#332211", [400, 50, 200, 450]));
  await button("Drawing Surface").waitFor();
  await button("Generate").click();
  // Nothing is painted yet, so the click must only mark a button as invalid and send no task.
  await page.locator("button[aria-invalid=true]").waitFor();
  expect(asked("submitAIToolsTask")).toHaveLength(0);

  await button("Drawing Surface").click();
  const surface = page.locator(".konvajs-content");
  // Past the movement in which the dialog opens.
  await expect.poll(() => surface.boundingBox()).toMatchObject({ width: 736, height: 360 });
  // The picture is shown as 720 by 360.
  const { x = 0, y = 0 } = (await surface.boundingBox()) ?? {};
  // Takes places in the picture as shown: the surface is 736 wide and the picture 720, which
  // leaves 8 at each side. The stroke falls from 100 to 160.
  const paint = async (from: number, to: number) => {
    await page.mouse.move(x + 8 + from, y + 100);
    await page.mouse.down();
    await page.mouse.move(x + 8 + to, y + 160, { steps: 5 });
    await page.mouse.up();
  };
  await paint(500, 560);
  await paint(80, 140);
  // Takes back the second stroke only, so the place around 110 must stay unpainted in the result.
  await button("Undo").click();
  control.refuseNext("upload");
  await button("OK").click();
  await page.getByText("Processing error. Please try again later.").waitFor();
  await button("OK").click();
  await page.getByRole("dialog").waitFor({ state: "detached" });

  control.refuseNext("submitAIToolsTask");
  await button("Generate").click();
  await page.getByText("Something went wrong on our side. Please try again later.").waitFor();
  await button("Generate").click();
  await button("Download").click();
  await expect
    .poll(() => readdir(downloads))
    .toEqual([expect.stringMatching(/^Virtual Try-on .*\.jpg$/)]);
  const [name = ""] = await readdir(downloads);
  const result = await loadImage(await readFile(join(downloads, name)));
  expect([result.width, result.height]).toEqual([1000, 500]);
  const context = createCanvas(1000, 500).getContext("2d");
  context.drawImage(result, 0, 0);
  // Red tells the pictures apart: both colours of the jewelry picture have more than 180 (238 and
  // 204), both of the other one less (153 and 51). The margin leaves room for the losses of JPEG.
  const redAt = (x: number, y: number) => (context.getImageData(x, y, 1, 1).data[0] ?? 0) > 180;
  // The picture is shown at 720 / 1000 = 0.72. The middle of the kept stroke, 530 and 130, is thus
  // about 736 and 180 in the file, and that of the undone one is 110 / 0.72 = 153 across. The
  // third place lies in the dark box, away from both.
  expect([redAt(736, 180), redAt(153, 180), redAt(500, 400)]).toEqual([true, false, false]);

  // The result stays while the tools change.
  await button("AI Tools").click();
  await button("Remove Background").click();
  await page.getByRole("heading", { name: "Remove Background" }).waitFor();
  await expect.poll(() => button("Generate").isDisabled()).toBe(true);
  await page.getByAltText("result").dragTo(page.getByText("Drag and drop or paste file here"));
  await page.locator("button:enabled", { hasText: "Generate" }).click();
  await expect.poll(() => page.getByAltText("result").getAttribute("src")).toMatch(/\.png/);

  await button("Home").click();
  await page.getByText("Scroll down to see recent actions").waitFor();
});
