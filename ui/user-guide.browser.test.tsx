import { createRef } from "react";
import { beforeEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { SourceText } from "#i18n";
import { show } from "./testing/show.tsx";
import { type UserGuideHandle, UserGuideTooltip } from "./user-guide.tsx";
import { setGuideFlags, userGuideManager } from "./user-guide-manager.ts";

const bubble = page.getByRole("tooltip");
const target = page.getByRole("button", { name: "Trim" });
const elsewhere = page.getByText("Elsewhere");

/** The first move could lead to the bubble; the next one shows that it does not. */
async function leave() {
  await elsewhere.hover({ position: { x: 5, y: 5 } });
  await elsewhere.hover({ position: { x: 50, y: 5 } });
}

const seen = new Set<string>();

beforeEach(() => {
  seen.clear();
  setGuideFlags({
    getGuideStatus: (key) => seen.has(key),
    setGuideStatus: (key) => seen.add(key),
  });
});

function showGuide(userGuideKey: string, steps: SourceText[], ref = createRef<UserGuideHandle>()) {
  show(
    <div style={{ padding: 100 }}>
      <UserGuideTooltip
        ref={ref}
        userGuideKey={userGuideKey}
        enabled
        contentConfig={steps.map((text) => ({ desc: [text] }))}
      >
        <button type="button">Trim</button>
      </UserGuideTooltip>
      <p style={{ marginTop: 200 }}>Elsewhere</p>
    </div>,
  );
  return ref;
}

test("a guide of one step is seen once it has been read", async () => {
  showGuide("one", ["Edit"]);
  await target.hover();
  await expect.element(bubble).toHaveTextContent("Edit");
  expect(seen).toEqual(new Set());
  await leave();
  await expect.element(bubble).not.toBeInTheDocument();
  expect(seen).toEqual(new Set(["one"]));
  await target.hover();
  await new Promise((done) => setTimeout(done, 500));
  await expect.element(bubble).not.toBeInTheDocument();
});

test("a longer guide waits where it was left until its last step is confirmed", async () => {
  showGuide("three", ["Add", "Edit", "Confirm"]);
  await target.hover();
  await expect.element(page.getByText("1/3")).toBeVisible();
  await page.getByRole("button", { name: "Next" }).click();
  await expect.element(page.getByText("2/3")).toBeVisible();
  await leave();
  await expect.element(bubble).not.toBeInTheDocument();
  expect(seen).toEqual(new Set());

  await target.hover();
  await expect.element(bubble).toHaveTextContent("Edit");
  await page.getByRole("button", { name: "Next" }).click();
  await expect.element(page.getByText("3/3")).toBeVisible();
  await page.getByRole("button", { name: "Try it now!" }).click();
  await expect.element(bubble).not.toBeInTheDocument();
  expect(userGuideManager.getGuideActivateStatus("three")).toBe(true);
});

test("a longer guide can be followed with the keyboard, and gives the focus back", async () => {
  showGuide("keys", ["Add", "Edit"]);
  await userEvent.keyboard("{Tab}{Tab}");
  const next = page.getByRole("button", { name: "Next" });
  await expect.element(next).toHaveFocus();
  await userEvent.keyboard("{Shift>}{Tab}{/Shift}");
  await expect.element(target).toHaveFocus();
  await userEvent.keyboard("{Tab}{Escape}");
  await expect.element(bubble).not.toBeInTheDocument();
  await expect.element(target).toHaveFocus();

  await target.hover();
  await expect.element(next).toBeVisible();
  await userEvent.keyboard("{Tab}{Enter}{Enter}");
  await expect.element(bubble).not.toBeInTheDocument();
  expect(seen).toEqual(new Set(["keys"]));
  await expect.element(target).toHaveFocus();
});

test("the way back to the tutorial is shown every time", async () => {
  const guide = showGuide("operation_on_close_btn", ["More"]);
  for (let times = 0; times < 2; times++) {
    guide.current?.openTooltip();
    await expect.element(bubble).toBeInTheDocument();
    await userEvent.keyboard("{Escape}");
    await expect.element(bubble).not.toBeInTheDocument();
  }
  expect(seen).toEqual(new Set());
});
