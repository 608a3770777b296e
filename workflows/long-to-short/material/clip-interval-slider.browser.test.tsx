import { useState } from "react";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { show } from "#ui/testing";
import type { ClipInterval } from "./clip-interval.ts";
import { ClipIntervalSlider } from "./clip-interval-slider.tsx";

const minute = 60_000;

function Minute() {
  const [interval, choose] = useState<ClipInterval>([0, minute]);
  return <ClipIntervalSlider duration={minute} interval={interval} onInterval={choose} />;
}

const end = (name: string) => page.getByRole("slider", { name, exact: true });
/** In whole seconds. */
const interval = () =>
  ["Begin", "End"].map((name) =>
    Math.round(Number(end(name).element().getAttribute("aria-valuenow")) / 1000),
  );

test("both ends go where they are dragged at once, and push one another; keys do the same", async () => {
  await page.viewport(1000, 600);
  show(<Minute />);
  const slider = page.getByRole("heading", { name: "Clip Interval" }).element().nextElementSibling;
  if (!slider) throw new Error("There is no slider");
  const dragTo = (name: string, second: number) => {
    const { width, height } = slider.getBoundingClientRect();
    // The middle of a thumb stays six pixels within the slider.
    const x = 6 + (second / 60) * (width - 12);
    return userEvent.dragAndDrop(end(name), slider, { targetPosition: { x, y: height / 2 } });
  };

  await dragTo("End", 30);
  await expect.poll(interval).toEqual([0, 30]);
  await dragTo("Begin", 45);
  await expect.poll(interval).toEqual([45, 50]);
  await dragTo("End", 10);
  await expect.poll(interval).toEqual([5, 10]);
  await dragTo("Begin", 59);
  await expect.poll(interval).toEqual([55, 60]);
  await dragTo("End", 0);
  await expect.poll(interval).toEqual([0, 5]);

  await userEvent.keyboard("{PageUp}{ArrowLeft}");
  await expect.poll(interval).toEqual([0, 14]);
  end("Begin").element().focus();
  await userEvent.keyboard("{End}{ArrowLeft}");
  await expect.poll(interval).toEqual([54, 60]);
});
