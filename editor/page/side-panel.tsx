import { useAtom, useAtomValue } from "jotai";
import { useState } from "react";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";
import { StylePanel } from "../caption-style/style-panel.tsx";
import { MaterialPanel } from "../materials/material-panel.tsx";
import { MusicPanel } from "../materials/music-panel.tsx";
import { TextPanel } from "../materials/text-panel.tsx";
import { layoutStateAtom, sidePanelWidthAtom } from "../state/layout.ts";
import { brollPanelOpenAtom } from "../state/material.ts";
import { TranscriptPanel } from "../transcript/panel/transcript-panel.tsx";
import { SidePanelType } from "./side-panel-type.ts";

interface SidePanelProps {
  type: SidePanelType;
  /** Pauses the preview and moves the playhead, in seconds. */
  onSeek: (time: number) => void;
}

/** The chosen panel; found material opens beside it and leaves it its width. */
export function SidePanelContainer(props: SidePanelProps) {
  const panelWidth = useAtomValue(sidePanelWidthAtom);
  const isMaterialOpen = useAtomValue(brollPanelOpenAtom);
  const [width, setWidth] = useState(panelWidth);
  if (!isMaterialOpen && width !== panelWidth) setWidth(panelWidth);
  return (
    <div className="flex h-full">
      <div className="h-full shrink-0" style={{ width }}>
        <SidePanelSwitch {...props} />
      </div>
      <MaterialPanel onSeek={props.onSeek} />
    </div>
  );
}

function SidePanelSwitch({ type, onSeek }: SidePanelProps) {
  switch (type) {
    case SidePanelType.Transcription:
      return <TranscriptPanel onSeek={onSeek} />;
    case SidePanelType.Style:
      return <StylePanel />;
    case SidePanelType.Music:
      return <MusicPanel />;
    case SidePanelType.Text:
      return <TextPanel />;
  }
}

/** The tab at the side panel's right edge. */
export function SidePanelCollapseToggle() {
  const { t } = useTranslation();
  const [{ showOperation }, setLayout] = useAtom(layoutStateAtom);
  return (
    <div className="relative z-10 w-0">
      <button
        type="button"
        aria-label={showOperation ? t("Hide the side panel") : t("Show the side panel")}
        aria-expanded={showOperation}
        onClick={() =>
          setLayout((layout) => {
            layout.showOperation = !showOperation;
          })
        }
        className="absolute top-1/2 left-0 flex h-15 w-2.5 -translate-y-1/2 cursor-pointer items-center justify-center rounded-r-lg bg-neutral-4 text-foreground-tertiary outline-none hover:bg-neutral-5 hover:text-foreground focus-visible:ring-1 focus-visible:ring-ring"
      >
        <QIconComponent
          name="lumora_common_system_arrowright_tree"
          size={14}
          className={cn("shrink-0", showOperation && "rotate-180")}
        />
      </button>
    </div>
  );
}
