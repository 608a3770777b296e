import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { store } from "#app/store";
import { transcriptHistoryAtom } from "../../state/history.ts";
import { captions, openPanel, press, textOf } from "../testing/open-panel.tsx";

const steps = () => store.get(transcriptHistoryAtom).past.length;

test("a correction takes the place of its words, and none is no step", async () => {
  openPanel("I met Jon there", "and left");
  await userEvent.click(textOf("Jon"));
  await press("Correct");
  await userEvent.keyboard(" Smith{Backspace}{Backspace}");
  await press("Cancel");
  await userEvent.click(textOf("Jon"));
  await press("Correct");
  await userEvent.keyboard("{Enter}");
  expect(steps()).toBe(0);

  await userEvent.click(textOf("Jon"));
  await press("Correct");
  await userEvent.keyboard(" Smith");
  // A press beside it keeps what was written.
  await userEvent.click(textOf("left"));
  expect(captions()).toEqual(["I met Jon Smith there", "and left"]);
  expect(steps()).toBe(1);
});

test("what was written stays when its line is scrolled away", async () => {
  openPanel("I met Jon there", ...Array.from({ length: 200 }, () => "and so on"));
  await userEvent.click(textOf("Jon"));
  await press("Correct");
  await userEvent.keyboard(" Smith{ArrowLeft}");
  page.getByRole("list").element().scrollTop = 5000;
  await expect.poll(() => captions()[0]).toBe("I met Jon Smith there");
});

test("a phrase is corrected wherever it is said", async () => {
  openPanel("Jon went so Jon went", "jon went", "Jon", "went and Jon went");
  await userEvent.click(textOf("Caption"));
  await userEvent.dragAndDrop(textOf("Jon").nth(1), textOf("went").nth(1));
  await press("Correct");
  await userEvent.keyboard("{Backspace}{Backspace}{Backspace}{Backspace}left");
  await press("Correct All");
  await expect.element(page.getByLabelText("Existing")).toHaveValue("Jon went");
  await expect.element(page.getByLabelText("Replace")).toHaveValue("Jon left");
  await expect.element(page.getByLabelText("Replace")).toHaveFocus();
  await expect.element(page.getByText("2 / 3")).toBeVisible();
  await press("Next match");
  await press("Next match");
  await expect.element(page.getByText("1 / 3")).toBeVisible();

  // Another phrase can be chosen meanwhile, and isn't changed from the list.
  await userEvent.click(textOf("jon"));
  await expect.element(page.getByText("1 / 1")).toBeVisible();
  expect(page.getByRole("button", { name: "Line break" }).elements()).toEqual([]);
  await userEvent.dragAndDrop(textOf("Jon").first(), textOf("went").first());
  await press("Correct all");
  expect(captions()).toEqual(["Jon left so Jon left", "jon went", "Jon", "went and Jon left"]);
  expect(steps()).toBe(1);

  await userEvent.click(textOf("jon"));
  await press("Correct");
  await press("Correct All");
  await expect.element(page.getByLabelText("Replace")).toHaveFocus();
  await userEvent.keyboard("Jim{Enter}");
  expect(captions()[1]).toBe("Jim went");
});
