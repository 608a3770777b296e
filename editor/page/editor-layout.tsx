import { useAtom, useAtomValue } from "jotai";
import { type MouseEvent, useRef, useState } from "react";
import { cn } from "#ui";
import { FrameMenus } from "../preview/frame/frame-menus.tsx";
import { PreviewMonitor } from "../preview/preview-monitor.tsx";
import type { PreviewPlayerHandle } from "../preview/preview-player-handle.ts";
import { layoutStateAtom } from "../state/layout.ts";
import { brollPanelOpenAtom } from "../state/material.ts";
import { TimelinePanel } from "../timeline/timeline-panel.tsx";
import { EditorHeader } from "./editor-header.tsx";
import { NavRail } from "./nav-rail.tsx";
import { ResizableHandle, ResizablePanel, ResizablePanelGroup } from "./resizable.tsx";
import { SidePanelCollapseToggle, SidePanelContainer } from "./side-panel.tsx";
import { SidePanelType } from "./side-panel-type.ts";
import { useMonitorPanel } from "./use-monitor-panel.ts";
import { useSidePanel } from "./use-side-panel.ts";

/** The workspace: rail, side panel, and preview above the timeline. */
export function EditorLayout() {
  const [panelType, setPanelType] = useState<SidePanelType>(SidePanelType.Transcription);
  const [{ showOperation, isTimelineCollapse }, setLayout] = useAtom(layoutStateAtom);
  const isMaterialOpen = useAtomValue(brollPanelOpenAtom);
  const player = useRef<PreviewPlayerHandle>(null);
  const sidePanel = useSidePanel();
  const { rows, monitorPanel, timelineMinSize } = useMonitorPanel();

  const seek = (time: number) => {
    player.current?.pause();
    player.current?.seek(time);
  };
  const choosePanel = (type: SidePanelType) => {
    setPanelType(type);
    setLayout((layout) => {
      layout.showOperation = true;
    });
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it only hears of presses by mouse
    <div
      id="tessaly-container"
      onClick={leaveChoice}
      // What Ctrl A marks, the browser would drag in place of a clip.
      className="flex size-full select-none overflow-hidden bg-background"
    >
      <NavRail active={panelType} onClick={choosePanel} />
      <ResizablePanelGroup id="group" direction="horizontal" className="min-w-0 flex-1">
        <ResizablePanel
          {...sidePanel}
          id="side-panel"
          order={1}
          className={cn(!showOperation && "opacity-0")}
        >
          <SidePanelContainer type={panelType} onSeek={seek} />
        </ResizablePanel>
        <ResizableHandle
          disabled={!showOperation}
          className={cn(showOperation ? "border-l" : "after:hidden")}
        />
        <SidePanelCollapseToggle />
        <ResizablePanel
          id="stage"
          order={2}
          minSize={isMaterialOpen ? 0 : 40}
          className="flex flex-col"
        >
          <EditorHeader />
          <div ref={rows} className="min-h-0 flex-1">
            <ResizablePanelGroup direction="vertical">
              <ResizablePanel
                {...monitorPanel}
                id="monitor"
                order={1}
                minSize={40}
                className="flex flex-col"
              >
                <FrameMenus />
                <div className="min-h-0 flex-1">
                  <PreviewMonitor playerRef={player} />
                </div>
              </ResizablePanel>
              <ResizableHandle disabled={isTimelineCollapse} className="border-t" />
              <ResizablePanel id="timeline" order={2} minSize={timelineMinSize}>
                <TimelinePanel playerRef={player} onSeek={seek} />
              </ResizablePanel>
            </ResizablePanelGroup>
          </div>
        </ResizablePanel>
      </ResizablePanelGroup>
    </div>
  );
}

/** After a choice by mouse the arrow keys step through the film, not on through the choices. */
function leaveChoice({ target, currentTarget, detail }: MouseEvent): void {
  if (detail === 0 || !(target instanceof Element) || !currentTarget.contains(target)) return;
  target.closest<HTMLElement>("[role=tab], [role=radio]")?.blur();
}
