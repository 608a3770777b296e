/*
 * Guards the rule that a success notice with the id of a shown error takes over neither its
 * description nor its close button.
 */
import { Toaster } from "sonner";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { show } from "#ui/testing";
import { toast } from "./toast.ts";

test("a notice keeps nothing of the one that it replaces", async () => {
  show(<Toaster />);
  const id = "saving";
  const untilClosed = { duration: Number.POSITIVE_INFINITY, closeButton: true };
  // The endless duration makes sure that the error is still there to be replaced.
  toast.error("Not saved", { id, description: "No answer", ...untilClosed });
  await expect.element(page.getByText("No answer")).toBeVisible();
  toast.success("Saved", { id });
  await expect.element(page.getByText("Saved", { exact: true })).toBeVisible();
  expect(page.getByText("No answer").elements()).toEqual([]);
  expect(page.getByRole("button").elements()).toEqual([]);
});
