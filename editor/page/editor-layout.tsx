import { useAtom, useAtomValue } from "jotai";
import { useRef, useState } from "react";
import { cn } from "#ui";
import { PreviewMonitor } from "../preview/preview-monitor.tsx";
import type { PreviewPlayerHandle } from "../preview/preview-player-handle.ts";
import { EditorHeader } from "../saving/editor-header.tsx";
import { layoutStateAtom } from "../state/layout.ts";
import { brollPanelOpenAtom } from "../state/material.ts";
import { TimelinePanel } from "../timeline/timeline-panel.tsx";
import { NavRail } from "./nav-rail.tsx";
import { ResizableHandle, ResizablePanel, ResizablePanelGroup } from "./resizable.tsx";
import { SidePanelCollapseToggle, SidePanelContainer } from "./side-panel.tsx";
import { SidePanelType } from "./side-panel-type.ts";
import { usePanelSizes } from "./use-panel-sizes.ts";

interface EditorLayoutProps {
  onMonitorReady?: () => void;
}

/** The workspace: rail, side panel, and preview above the timeline. */
export function EditorLayout({ onMonitorReady }: EditorLayoutProps) {
  const [panelType, setPanelType] = useState<SidePanelType>(SidePanelType.Transcription);
  const [{ showOperation, isTimelineCollapse }, setLayout] = useAtom(layoutStateAtom);
  const isMaterialOpen = useAtomValue(brollPanelOpenAtom);
  const player = useRef<PreviewPlayerHandle>(null);
  const sizes = usePanelSizes();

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
    <div id="tessaly-container" className="flex size-full overflow-hidden bg-background">
      <NavRail active={panelType} onClick={choosePanel} />
      <div ref={sizes.columns} className="h-full min-w-0 flex-1">
        <ResizablePanelGroup id="group" direction="horizontal">
          <ResizablePanel
            ref={sizes.sidePanel}
            id="side-panel"
            order={1}
            defaultSize={Math.max(26, sizes.sidePanelMin)}
            minSize={showOperation ? sizes.sidePanelMin : 0}
            maxSize={showOperation ? 100 : 0}
            onResize={sizes.onSidePanelResize}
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
            defaultSize={74}
            minSize={isMaterialOpen ? 0 : 40}
            className="flex flex-col"
          >
            <EditorHeader />
            <div ref={sizes.rows} className="min-h-0 flex-1">
              <ResizablePanelGroup direction="vertical">
                <ResizablePanel
                  ref={sizes.monitor}
                  id="monitor"
                  order={1}
                  defaultSize={75}
                  minSize={40}
                  onResize={sizes.onMonitorResize}
                >
                  <PreviewMonitor playerRef={player} onMonitorReady={onMonitorReady} />
                </ResizablePanel>
                <ResizableHandle disabled={isTimelineCollapse} className="border-t" />
                <ResizablePanel id="timeline" order={2} minSize={isTimelineCollapse ? 10 : 20}>
                  <TimelinePanel playerRef={player} onSeek={seek} />
                </ResizablePanel>
              </ResizablePanelGroup>
            </div>
          </ResizablePanel>
        </ResizablePanelGroup>
      </div>
    </div>
  );
}
