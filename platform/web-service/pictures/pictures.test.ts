import { createCanvas } from "@napi-rs/canvas";
import { expect, test, vi } from "vitest";
import { makeMedia } from "#testing";
import { composeBackground } from "./compose.ts";
import { readPicture } from "./read-picture.ts";
import { writeText } from "./write-text.ts";

test("what is see-through in a background becomes white", () => {
  const empty = createCanvas(20, 20);
  const product = { picture: empty, box: { x: 0, y: 0, width: 20, height: 20 } };
  const picture = composeBackground(product, empty, { width: 100, height: 100 });
  expect([...picture.getContext("2d").getImageData(5, 5, 1, 1).data]).toEqual([255, 255, 255, 255]);
});

test("a strip of a picture can be read", async () => {
  const strip = ["-f", "lavfi", "-i", "color=red:s=2x30000", "-frames:v", "1", "-f", "image2pipe"];
  const path = await makeMedia("strip", [...strip, "-c:v", "png"]);
  const { signal } = new AbortController();
  expect(await readPicture(path, signal)).toMatchObject({ width: 1, height: 4096 });
});

test("a full stop stands left of a Hebrew text", () => {
  const context = createCanvas(400, 100).getContext("2d");
  writeText(context, "ש...", { x: 0, y: 0, width: 400, height: 100 }, "center");
  const inkFrom = (x: number) =>
    context.getImageData(x, 0, 200, 100).data.reduce((sum, value) => sum + value, 0);
  expect(inkFrom(200)).toBeGreaterThan(2 * inkFrom(0));
});

test("a long text without blanks fills its box, and is fitted in few steps", () => {
  const context = createCanvas(400, 300).getContext("2d");
  const measure = vi.spyOn(context, "measureText");
  const write = vi.spyOn(context, "fillText");
  for (const text of ["落霞与孤鹜齐飞".repeat(400), "abcdefghij".repeat(400)]) {
    write.mockClear();
    writeText(context, text, { x: 0, y: 0, width: 400, height: 300 }, "center");
    expect(write.mock.calls.length).toBeGreaterThan(15);
    expect(write.mock.lastCall?.[0]).toMatch(/…$/);
  }
  expect(measure.mock.calls.length).toBeLessThan(1000);
});
