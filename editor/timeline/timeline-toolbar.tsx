import { useAtom, useAtomValue } from "jotai";
import type { MouseEvent, RefObject } from "react";
import { SHORTCUT_ACTIONS, useShortcut } from "#app";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { cn, QIconComponent, Slider, styled, ToolButton } from "#ui";
import {
  canDeleteAtom,
  canSplitAtom,
  deleteClip,
  selectAdjacentClip,
  splitClip,
} from "../edits/clip-edits.ts";
import { FRAME_DURATION } from "../model/time-grid.ts";
import { secondToFrame } from "../model/time-text.ts";
import { Direction } from "../model/tracks.ts";
import type { PreviewPlayerHandle } from "../preview/preview-player-handle.ts";
import {
  currentTimeAtom,
  durationAtom,
  playerStatusAtom,
  playheadAtom,
} from "../state/playback.ts";
import { zoomLevelAtom, zoomLevelCountAtom } from "../state/timeline.ts";
import { TOOLBAR_HEIGHT } from "./scale/sizes.ts";

interface TimelineToolbarProps {
  playerRef: RefObject<PreviewPlayerHandle | null>;
  isCollapse: boolean;
  onCollapse: (isCollapse: boolean) => void;
}

/** The timeline's commands; each has its key. */
export function TimelineToolbar({ playerRef, isCollapse, onCollapse }: TimelineToolbarProps) {
  const { t } = useTranslation();
  const canSplit = useAtomValue(canSplitAtom);
  const canDelete = useAtomValue(canDeleteAtom);
  useShortcut(SHORTCUT_ACTIONS.SPLIT_CLIP, splitClip);
  useShortcut(SHORTCUT_ACTIONS.DELETE_CLIP, deleteClip);
  useShortcut(SHORTCUT_ACTIONS.NEXT_CLIP, () => selectAdjacentClip(Direction.NEXT));
  useShortcut(SHORTCUT_ACTIONS.PREV_CLIP, () => selectAdjacentClip(Direction.PREV));

  const collapseText = t(isCollapse ? "Toggle expand" : "Toggle collapse");
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only leaves the focus alone
    <div
      data-clip-commands
      style={{ height: TOOLBAR_HEIGHT }}
      className="@container flex shrink-0 items-center justify-between gap-1 px-2 @xl:px-4"
      onMouseDown={dropFocus}
    >
      <div className="flex flex-1 gap-1">
        <Tool
          label={`${t("Split")} (S)`}
          icon="lumora_common_system_spilt"
          disabled={!canSplit}
          onClick={splitClip}
        />
        <Tool
          label={t("Delete")}
          tip={
            <span className="flex items-center">
              {t("Delete")} (&nbsp;
              <QIconComponent name="lumora_common_system_delete02" size={14} />
              &nbsp;)
            </span>
          }
          icon="lumora_common_system_delete"
          disabled={!canDelete}
          onClick={deleteClip}
        />
      </div>
      <PlaybackTools playerRef={playerRef} />
      <div className="flex flex-1 items-center justify-end gap-1">
        <ZoomTools />
        <Tool
          label={t("Toggle Collapse")}
          tip={collapseText}
          icon="lumora_common_system_collapse"
          className={cn(isCollapse && "rotate-180")}
          onClick={() => onCollapse(!isCollapse)}
        />
      </div>
    </div>
  );
}

function PlaybackTools({ playerRef }: Pick<TimelineToolbarProps, "playerRef">) {
  const { t } = useTranslation();
  const isPlaying = useAtomValue(playerStatusAtom) === "playing";

  const step = (by: number) => {
    playerRef.current?.pause();
    playerRef.current?.seek(store.get(playheadAtom) + by);
  };
  const stepBack = () => step(-FRAME_DURATION);
  const stepForward = () => step(FRAME_DURATION);
  const togglePlay = () => (isPlaying ? playerRef.current?.pause() : playerRef.current?.play());
  useShortcut(SHORTCUT_ACTIONS.SKIP_BACK, stepBack);
  useShortcut(SHORTCUT_ACTIONS.SKIP_FORWARD, stepForward);
  useShortcut(SHORTCUT_ACTIONS.PLAY_PAUSE, togglePlay);
  useShortcut(SHORTCUT_ACTIONS.TIMELINE_START, () => playerRef.current?.seek(0));
  useShortcut(SHORTCUT_ACTIONS.TIMELINE_END, () =>
    playerRef.current?.seek(store.get(durationAtom)),
  );

  return (
    <div className="flex items-center gap-1">
      <Tool
        label={t("Prev frame")}
        icon="lumora_common_system_previouskeyframe"
        iconSize={20}
        onClick={stepBack}
      />
      <Tool
        label={t(isPlaying ? "Pause" : "Play")}
        icon={isPlaying ? "lumora_common_system_pause" : "lumora_common_system_start_begin"}
        iconSize={20}
        onClick={togglePlay}
      />
      <Tool
        label={t("Next frame")}
        icon="lumora_common_system_nextkeyframe"
        iconSize={20}
        onClick={stepForward}
      />
      <Clock />
    </div>
  );
}

/** Apart from the rest, since it changes with every frame. */
function Clock() {
  const currentTime = useAtomValue(currentTimeAtom);
  const duration = useAtomValue(durationAtom);
  return (
    <div className="ml-2 flex items-center gap-2 text-foreground-secondary text-xs tabular-nums">
      {secondToFrame(currentTime)}
      <span className="h-3 w-px bg-border" />
      {secondToFrame(duration)}
    </div>
  );
}

function ZoomTools() {
  const { t } = useTranslation();
  const [level, setLevel] = useAtom(zoomLevelAtom);
  const last = useAtomValue(zoomLevelCountAtom) - 1;
  const zoomOut = () => setLevel(Math.max(level - 1, 0));
  const zoomIn = () => setLevel(Math.min(level + 1, last));
  useShortcut(SHORTCUT_ACTIONS.TIMELINE_ZOOM_OUT, zoomOut);
  useShortcut(SHORTCUT_ACTIONS.TIMELINE_ZOOM_IN, zoomIn);
  return (
    <>
      <Tool
        label={t("Zoom out")}
        icon="lumora_common_system_minus_substraction_zoomout"
        disabled={level === 0}
        onClick={zoomOut}
      />
      <div className="@max-2xl:hidden w-24">
        <Slider
          value={[level]}
          max={Math.max(last, 1)}
          disabled={last === 0}
          onValueChange={([next = 0]) => setLevel(next)}
          onPointerUp={dropFocus}
          aria-label={t("Timeline zoom")}
        />
      </div>
      <Tool
        label={t("Zoom in")}
        icon="lumora_common_system_add_o_zoomin"
        disabled={level >= last}
        onClick={zoomIn}
      />
    </>
  );
}

/** Beside found material, the smallest window leaves less room. */
const Tool = styled(ToolButton, "size-8 @max-lg:size-6");

/** A press takes the focus away from a text field, as anywhere, and keeps it from the button. */
function dropFocus(press: MouseEvent): void {
  press.preventDefault();
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
