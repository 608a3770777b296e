import { beforeEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { show } from "#ui/testing";
import { TutorialDialog } from "./tutorial-dialog.tsx";

beforeEach(() => localStorage.clear());

test("the tutorial takes no key from a user who is writing, and comes afterwards", async () => {
  show(
    <>
      <input aria-label="Name" />
      <TutorialDialog />
    </>,
  );
  const name = page.getByRole("textbox", { name: "Name" });
  await userEvent.type(name, "My");
  await new Promise((resolve) => setTimeout(resolve, 2000));
  await userEvent.keyboard(" film");
  await expect.element(name).toHaveValue("My film");
  await userEvent.tab();
  await expect.element(page.getByRole("dialog", { name: "Tutorial" })).toBeVisible();
});
