import { Provider } from "jotai";
import { expect, onTestFinished, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { layoutStateAtom } from "../state/layout.ts";
import { LEAST_PANEL_HEIGHT } from "../timeline/scale/sizes.ts";
import { ResizableHandle, ResizablePanel, ResizablePanelGroup } from "./resizable.tsx";
import { useMonitorPanel } from "./use-monitor-panel.ts";

const fold = (isFolded: boolean) =>
  store.set(layoutStateAtom, (layout) => {
    layout.isTimelineCollapse = isFolded;
  });

function Rows() {
  const { rows, monitorPanel, timelineMinSize } = useMonitorPanel();
  return (
    <div ref={rows} className="h-screen">
      <ResizablePanelGroup direction="vertical">
        <ResizablePanel {...monitorPanel} order={1} minSize={40} data-testid="monitor" />
        <ResizableHandle />
        <ResizablePanel order={2} minSize={timelineMinSize} />
      </ResizablePanelGroup>
    </div>
  );
}

test("the preview has its share again after a low window and a folded timeline", async () => {
  onTestFinished(() => fold(false));
  await page.viewport(1200, 1000);
  show(
    <Provider store={store}>
      <Rows />
    </Provider>,
  );
  const height = () => page.getByTestId("monitor").element().getBoundingClientRect().height;
  /** Without the handle. */
  const HANDLE = 6;
  const lowAndHighAgain = async (share: number) => {
    await page.viewport(1200, 400);
    await expect.poll(height).toBeCloseTo(((400 - HANDLE) * (400 - LEAST_PANEL_HEIGHT)) / 400, 0);
    fold(true);
    await expect.poll(height).toBeCloseTo((400 - HANDLE) * 0.88, 0);
    await page.viewport(1200, 1000);
    fold(false);
    await expect.poll(height).toBeCloseTo((1000 - HANDLE) * share, 0);
  };
  await lowAndHighAgain(0.75);
  // Each press moves the line by a tenth.
  await userEvent.tab();
  await userEvent.keyboard("{ArrowUp}");
  await expect.poll(height).toBeCloseTo((1000 - HANDLE) * 0.65, 0);
  await lowAndHighAgain(0.65);
});
