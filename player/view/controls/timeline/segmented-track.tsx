/*
 * Draws the timeline as a slider and turns pointer and key input into positions in the film. While
 * a drag lasts, its fraction is kept in `dragged` and takes the place of the played share from the
 * progress store; once that is undefined again, the store decides. Drags are reported to the
 * parent through the two callbacks, whereas arrow keys seek through the progress store directly.
 */
import { type PointerEvent, useEffect, useRef, useState } from "react";
import { IS_MOBILE } from "../../base/platform.ts";
import { useStore } from "../../base/store.ts";
import { FloatLayer } from "../base/enums.ts";
import { fractionAlong } from "../base/pointer-fraction.ts";
import { roles } from "../base/roles.ts";
import { ControlsText } from "../base/texts.ts";
import { useControlBar } from "../state/control-bar.ts";
import { percentagesOf } from "../state/progress-context.ts";
import { clockText } from "./clock-text.ts";
import { TimelinePreview, usePreview } from "./timeline-preview.tsx";

/** Seconds that an arrow key moves. */
const STEP = 5;

interface SegmentedTrackProps {
  disabled: boolean;
  /** While it is dragged, as a share of the whole; a click is a drag too. */
  onChange(fraction: number): void;
  onChangeEnd(fraction: number): void;
}

/** The timeline: what is loaded, what is played, and a thumb to drag. */
export function SegmentedTrack({ disabled, onChange, onChangeEnd }: SegmentedTrackProps) {
  const { deps, panel, progress } = useControlBar();
  const state = useStore(progress);
  const isLayerOpen = useStore(panel).floatLayerId === FloatLayer.PREVIEW;
  const [dragged, setDragged] = useState<number>();
  const track = useRef<HTMLDivElement>(null);
  const preview = usePreview();
  const { currentTimePercent, bufferedPercent } = percentagesOf(state);
  // A live stream's endless duration is left out of the text but still counts as 3600 or more, so
  // 245 seconds read "0:04:05". While the duration is not a number, they read "4:05".
  const timeText = [state.currentTime, state.duration]
    .filter(Number.isFinite)
    .map((seconds) => clockText(seconds, state.duration >= 3600))
    .join(" / ");
  // Zero is a drag to the very start, so only undefined means that there is none.
  const played = dragged === undefined ? currentTimePercent : dragged * 100;

  // Another layer has opened, or the bar has gone: what was begun here is over.
  const wasLayerOpen = useRef(false);
  useEffect(() => {
    // Only the change from open to closed counts: the layer is also closed on the first render,
    // when nothing has begun.
    if (wasLayerOpen.current && !isLayerOpen) {
      setDragged(undefined);
      preview.cancel();
    }
    wasLayerOpen.current = isLayerOpen;
  }, [isLayerOpen, preview.cancel]);

  // The rectangle is the upright box around the track on the screen, which does not tell which way
  // a turned track runs; the rotation has to go along.
  const fractionAt = (event: PointerEvent<HTMLElement>) =>
    fractionAlong(
      event,
      event.currentTarget.getBoundingClientRect(),
      deps.pluginRotate?.outerRotate ?? 0,
    );
  const drag = (event: PointerEvent<HTMLElement>) => {
    const fraction = fractionAt(event);
    setDragged(fraction);
    preview.show(fraction);
    onChange(fraction);
  };

  return (
    <div
      ref={track}
      role="slider"
      tabIndex={disabled ? -1 : 0}
      aria-label={deps.text(ControlsText.PLAYBACK_POSITION)}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(played)}
      aria-valuetext={timeText}
      aria-disabled={disabled}
      data-xq-role="timeline"
      className={roles("timeline", "segmented-track", disabled && "disabled")}
      onPointerDown={(event) => {
        // The other buttons are for the menu.
        if (disabled || event.button !== 0) return;
        event.stopPropagation();
        // From here on the moves and the release reach the track even when the pointer has left
        // it.
        event.currentTarget.setPointerCapture(event.pointerId);
        drag(event);
      }}
      onPointerMove={(event) => {
        if (disabled) return;
        // Without a drag only a hovering mouse asks for the preview.
        if (dragged !== undefined) drag(event);
        else if (event.pointerType === "mouse") preview.show(fractionAt(event));
      }}
      onPointerUp={(event) => {
        if (dragged === undefined) return;
        setDragged(undefined);
        // After a release outside the track, nothing hovers there that the preview could belong
        // to.
        if (!event.currentTarget.matches(":hover")) preview.hide();
        onChangeEnd(fractionAt(event));
      }}
      onPointerCancel={() => setDragged(undefined)}
      onPointerLeave={() => {
        if (dragged === undefined) preview.hide();
      }}
      onKeyDown={(event) => {
        // Other keys give undefined and go on untouched to whoever else listens.
        const seconds = { ArrowRight: STEP, ArrowLeft: -STEP }[event.key];
        if (!seconds || disabled) return;
        event.preventDefault();
        event.stopPropagation();
        // Stays within the film: at 58 of 60 seconds, right leads to 60 instead of 63; at 3, left
        // leads to 0.
        progress.seek(Math.min(Math.max(0, state.currentTime + seconds), state.duration));
      }}
    >
      {!IS_MOBILE && <TimelinePreview shown={preview.shown} track={track} />}
      <div className={roles("segment-background")}>
        <div
          className={roles("segment-highlight-before")}
          style={{ width: `${Math.min(100, bufferedPercent)}%` }}
        />
        <div className={roles("segment-highlight-after")} style={{ width: `${played}%` }} />
      </div>
      {!disabled && (
        <div
          className={roles("thumb", dragged !== undefined && "thumb-drag")}
          style={{ left: `${played}%` }}
        />
      )}
    </div>
  );
}
