/*
 * Checks in a real browser a row of filter chips: how the chosen chip moves to the middle, when
 * the arrows show, who owns the chosen value, and what the list behind More offers. The same
 * twelve scenes serve all the tests, which look at the buttons in the page and at the calls of
 * onSelectChange. Positions and arrows are polled, since they need not settle at once after a
 * press.
 */
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { ScrollFilter, type ScrollFilterHandle } from "./scroll-filter.tsx";
import { show } from "./testing/show.tsx";

const options = Array.from({ length: 12 }, (_, index) => ({
  value: `scene: ${index + 1}`,
  label: `Scene ${index + 1}`,
}));
/**
 * Without `exact`, a name such as Scene 1 would also match Scene 10.
 */
const chip = (name: string) => page.getByRole("button", { name, exact: true });

/** How far the chip's middle is from the middle of the row. */
function offCentre(name: string) {
  const box = chip(name).element().getBoundingClientRect();
  const row = chip(name).element().closest("[data-radix-scroll-area-viewport]");
  const rowBox = row?.getBoundingClientRect() ?? new DOMRect();
  // Negative when the chip stands to the left of the middle.
  return Math.round(box.left + box.width / 2 - (rowBox.left + rowBox.width / 2));
}

test("the chosen chip moves to the middle and the arrows tell what lies beyond", async () => {
  const onSelectChange = vi.fn();
  const bar = createRef<ScrollFilterHandle>();
  show(
    <div className="w-100">
      <ScrollFilter ref={bar} options={options} onSelectChange={onSelectChange} prevPage nextPage />
    </div>,
  );
  // One boolean for each arrow, in document order; visibilityProperty makes an arrow with
  // `visibility: hidden` count as unseen.
  const arrows = () =>
    [...document.querySelectorAll("button[aria-hidden]")].map((arrow) =>
      arrow.checkVisibility({ visibilityProperty: true }),
    );
  await expect.poll(arrows).toEqual([false, true]);
  await chip("Scene 4").click();
  // A precision of -0.5 allows a difference below about 1.58, so being one pixel off still passes.
  await expect.poll(() => offCentre("Scene 4")).toBeCloseTo(0, -0.5);
  await expect.poll(arrows).toEqual([true, true]);
  await expect.element(chip("Scene 4")).toHaveAttribute("aria-pressed", "true");
  chip("Scene 12").element().focus();
  await userEvent.keyboard("{Enter}");
  await expect.poll(arrows).toEqual([true, false]);
  bar.current?.reset();
  await expect.poll(arrows).toEqual([false, true]);
  // The last call comes from reset, which goes back to the first option and reports it as a press
  // would.
  expect(onSelectChange.mock.calls).toEqual([["scene: 4"], ["scene: 12"], ["scene: 1"]]);
});

test("an owner that keeps its value keeps the chip", async () => {
  const onSelectChange = vi.fn();
  show(<ScrollFilter options={options} active="scene: 2" onSelectChange={onSelectChange} />);
  await chip("Scene 3").click();
  expect(onSelectChange).toHaveBeenCalledWith("scene: 3");
  // The press was reported, but `active` is still scene: 2, so the pressed state must not move.
  await expect.element(chip("Scene 3")).toHaveAttribute("aria-pressed", "false");
  await expect.element(chip("Scene 2")).toHaveAttribute("aria-pressed", "true");
});

test("the list behind the button offers what has no chip", async () => {
  const onSelectChange = vi.fn();
  // Scene 1 and Scene 2 are marked visible, the other ten are not.
  const some = options.map((option, index) => ({ ...option, visible: index < 2 }));
  show(<ScrollFilter options={some} shortcut={false} onSelectChange={onSelectChange} />);
  await expect.element(chip("Scene 2")).toBeVisible();
  await expect.element(chip("Scene 3")).not.toBeInTheDocument();
  await chip("More").click();
  await expect.element(chip("Scene 3")).toBeVisible();
  // A second press on More must leave Scene 3 in view; the choice below takes it away.
  await chip("More").click();
  await expect.element(chip("Scene 3")).toBeVisible();
  await chip("Scene 3").click();
  expect(onSelectChange).toHaveBeenCalledWith("scene: 3");
  await expect.element(chip("Scene 3")).not.toBeInTheDocument();
});
