/*
 * Checks in a real browser when ScrollArea shows its fading edges, as its content grows and is
 * scrolled. GrowingList supplies content 50 pixels high that gains 250 with each press on Add. The
 * opacities are polled, because they change by a transition.
 */
import { createRef, type Ref, useState } from "react";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { ScrollArea } from "./scroll-area.tsx";
import { show } from "./testing/show.tsx";

/** How strongly the top and the bottom mask show; nothing when there are none. */
function masks() {
  const all = document.querySelectorAll("[data-testid=area] > .pointer-events-none");
  return [...all].map((mask) => Number(getComputedStyle(mask).opacity));
}

type GrowingListProps = { viewport: Ref<HTMLDivElement>; onScroll: () => void };

function GrowingList({ viewport, onScroll }: GrowingListProps) {
  const [height, setHeight] = useState(50);
  return (
    <>
      <ScrollArea
        ref={viewport}
        data-testid="area"
        showGradientMask
        className="h-25 w-50"
        onScroll={onScroll}
      >
        <div style={{ height }}>Clips</div>
      </ScrollArea>
      <button type="button" onClick={() => setHeight(height + 250)}>
        Add
      </button>
    </>
  );
}

test("the edges fade while more lies beyond them, also when the list fills later", async () => {
  const viewport = createRef<HTMLDivElement>();
  const onScroll = vi.fn();
  show(<GrowingList viewport={viewport} onScroll={onScroll} />);
  await expect.element(page.getByText("Clips")).toBeVisible();
  // 50 pixels fit into the area's 100, so no masks are drawn at all.
  expect(masks()).toEqual([]);
  await page.getByRole("button", { name: "Add" }).click();
  // Now 300 pixels high and still at the top: only the lower edge fades.
  await expect.poll(masks).toEqual([0, 1]);

  viewport.current?.scrollTo({ top: 100 });
  await expect.poll(masks).toEqual([1, 1]);
  // 300 - 100 = 200 is the end of the list.
  viewport.current?.scrollTo({ top: 200 });
  await expect.poll(masks).toEqual([1, 0]);
  expect(onScroll).toHaveBeenCalled();
  // At 550 pixels the end has moved away without any scrolling.
  await page.getByRole("button", { name: "Add" }).click();
  await expect.poll(masks).toEqual([1, 1]);
});
