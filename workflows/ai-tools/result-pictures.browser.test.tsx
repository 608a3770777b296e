/*
 * Renders a finished task whose only picture is smaller than the least size of its box, and checks
 * that it is neither stretched nor squeezed.
 */
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { TaskStatus } from "#app/contract";
import { show } from "#ui/testing";
import { ResultPictures } from "./result-pictures.tsx";

test("a picture that is smaller than its place keeps its shape", async () => {
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="120" height="60"/>';
  const url = `data:image/svg+xml,${encodeURIComponent(svg)}`;
  const image = { image_url_small: url, image_url_medium: url, image_url_big: url };
  const task = { taskId: "1", taskName: "Icon", type: "remove-background" } as const;
  const status = TaskStatus.COMPLETE;
  show(<ResultPictures result={{ task, status, progress: 99, images: [image], format: "png" }} />);
  const shownSize = () => {
    const { width, height } = page.getByAltText("result").element().getBoundingClientRect();
    return [width, height];
  };
  // Polled, because the picture has its own size only once the browser has decoded it.
  await expect.poll(shownSize).toEqual([120, 60]);
});
