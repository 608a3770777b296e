/*
 * Steps through the kit page's carousel by arrows and dots, reading the chosen position back from
 * aria-current.
 */
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { Carousels } from "./kit-page/sections/carousels.tsx";
import { show } from "./testing/show.tsx";

test("the arrows go round and the dots go anywhere", async () => {
  await page.viewport(600, 400);
  show(<Carousels />);
  // Gives -1 while no dot is marked, so polling also waits for the dots to be drawn.
  const chosen = () =>
    [...document.querySelectorAll('[aria-label^="Go to slide"]')].findIndex(
      (dot) => dot.ariaCurrent === "true",
    );
  await expect.poll(chosen).toBe(0);
  await page.getByRole("button", { name: "Previous slide" }).click();
  // Going back from 0 wraps round to 3, the last of four.
  await expect.poll(chosen).toBe(3);
  await page.getByRole("button", { name: "Next slide" }).click();
  await expect.poll(chosen).toBe(0);
  await page.getByRole("button", { name: "Go to slide 3" }).click();
  await expect.poll(chosen).toBe(2);
  await expect.element(page.getByText("Caption")).toBeInViewport();
});
