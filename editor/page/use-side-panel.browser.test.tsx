import { Provider, useAtomValue } from "jotai";
import { afterEach, expect, onTestFinished, test } from "vitest";
import { page } from "vitest/browser";
import { store } from "#app/store";
import { show } from "#ui/testing";
import {
  layoutStateAtom,
  MATERIAL_PANEL_WIDTH,
  SIDE_BAR_WIDTH,
  SIDE_PANEL_MIN_WIDTH,
  sidePanelWidthAtom,
} from "../state/layout.ts";
import { brollPanelOpenAtom } from "../state/material.ts";
import { ResizablePanel, ResizablePanelGroup } from "./resizable.tsx";
import { useSidePanel } from "./use-side-panel.ts";

afterEach(() => {
  store.set(brollPanelOpenAtom, false);
  showPanel(true);
});

const showPanel = (isShown: boolean) =>
  store.set(layoutStateAtom, (layout) => {
    layout.showOperation = isShown;
  });

function Columns() {
  return (
    <div className="h-40" style={{ width: `calc(100vw - ${SIDE_BAR_WIDTH}px)` }}>
      <ResizablePanelGroup direction="horizontal">
        <ResizablePanel {...useSidePanel()} order={1} data-testid="side" />
        <ResizablePanel order={2} minSize={useAtomValue(brollPanelOpenAtom) ? 0 : 40} />
      </ResizablePanelGroup>
    </div>
  );
}

test("the side panel keeps its width while it is hidden, and beside found material", async () => {
  onTestFinished(() => store.set(sidePanelWidthAtom, SIDE_PANEL_MIN_WIDTH));
  await page.viewport(1440, 900);
  show(
    <Provider store={store}>
      <Columns />
    </Provider>,
  );
  const width = () => Math.round(page.getByTestId("side").element().getBoundingClientRect().width);
  await expect.poll(width).toBe(SIDE_PANEL_MIN_WIDTH);

  showPanel(false);
  await expect.poll(width).toBe(0);
  expect(store.get(sidePanelWidthAtom)).toBeCloseTo(SIDE_PANEL_MIN_WIDTH);
  showPanel(true);
  await expect.poll(width).toBe(SIDE_PANEL_MIN_WIDTH);

  store.set(brollPanelOpenAtom, true);
  await expect.poll(width).toBe(SIDE_PANEL_MIN_WIDTH + MATERIAL_PANEL_WIDTH);
  store.set(brollPanelOpenAtom, false);
  await expect.poll(width).toBe(SIDE_PANEL_MIN_WIDTH);

  // The same share of a smaller window would be too narrow, and material takes most of it.
  await page.viewport(1200, 900);
  await expect.poll(width).toBe(SIDE_PANEL_MIN_WIDTH);
  store.set(brollPanelOpenAtom, true);
  await expect.poll(width).toBe(SIDE_PANEL_MIN_WIDTH + MATERIAL_PANEL_WIDTH);
  store.set(brollPanelOpenAtom, false);

  // What a narrow window needed, a wide one doesn't.
  await page.viewport(1000, 900);
  await expect.poll(width).toBe(SIDE_PANEL_MIN_WIDTH);
  await page.viewport(1900, 900);
  await expect.poll(width).toBe(Math.round(0.26 * (1900 - SIDE_BAR_WIDTH)));
});
