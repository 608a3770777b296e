import { useAtomValue } from "jotai";
import { type MouseEvent, useLayoutEffect, useRef, useState } from "react";
import { getCssVariableColor } from "#app";
import { getSafeFpsTime } from "../../model/time-grid.ts";
import { unitLengthAtom, unitNumAtom, unitTimeAtom } from "../../state/timeline.ts";
import { rulerTicks, type Tick } from "./ruler-ticks.ts";
import { GUTTER, RULER_HEIGHT } from "./sizes.ts";

interface TimelineRulerProps {
  contentLeft: number;
  contentWidth: number;
  width: number;
  /** Gets the time that was pressed, in seconds. */
  onSeek: (time: number) => void;
}

/** Pixels of the canvas for each pixel of the page. */
const RESOLUTION = 2;
const LABEL_MARGIN = 3;
const LABEL_BASELINE = 16;
/** Of a tick whose label has no room. */
const UNLABELLED_LENGTH = 4;

/** The times of the timeline; a click moves the playhead there. */
export function TimelineRuler({ contentLeft, contentWidth, width, onSeek }: TimelineRulerProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const unitLength = useAtomValue(unitLengthAtom);
  const unitTime = useAtomValue(unitTimeAtom);
  const unitNum = useAtomValue(unitNumAtom);

  // Read once: the browser would have to lay out the page anew for each frame.
  const [colours] = useState(() => ({
    tick: getCssVariableColor("--neutral-6"),
    label: getCssVariableColor("--foreground-tertiary"),
  }));

  useLayoutEffect(() => {
    const context = canvas.current?.getContext("2d");
    const level = { unitLength, unitTime, unitNum };
    if (context) draw(context, rulerTicks({ level, contentLeft, contentWidth, width }), colours);
  }, [unitLength, unitTime, unitNum, contentLeft, contentWidth, width, colours]);

  const seek = ({ clientX, currentTarget }: MouseEvent) => {
    const { left } = currentTarget.getBoundingClientRect();
    const time = getSafeFpsTime((clientX - left - GUTTER + contentLeft) / unitLength);
    if (time > 0) onSeek(time);
  };
  return (
    <canvas
      ref={canvas}
      width={width * RESOLUTION}
      height={RULER_HEIGHT * RESOLUTION}
      style={{ width, height: RULER_HEIGHT }}
      className="block shrink-0"
      onClick={seek}
    />
  );
}

interface Colours {
  tick: string;
  label: string;
}

function draw(context: CanvasRenderingContext2D, ticks: Tick[], { tick, label }: Colours): void {
  context.setTransform(RESOLUTION, 0, 0, RESOLUTION, 0, 0);
  context.clearRect(0, 0, context.canvas.width, RULER_HEIGHT);
  context.strokeStyle = tick;
  context.fillStyle = label;
  context.font = "10px Arial";
  context.lineCap = "round";
  context.lineWidth = 0.75;
  context.beginPath();
  /** Where the last label ends. */
  let end = 0;
  for (const { x, length, label: text } of ticks) {
    const hasRoom = x >= end;
    context.moveTo(x, 0);
    context.lineTo(x, hasRoom ? length : Math.min(length, UNLABELLED_LENGTH));
    if (!text || !hasRoom) continue;
    context.fillText(text, x + LABEL_MARGIN, LABEL_BASELINE);
    end = x + context.measureText(text).width + 2 * LABEL_MARGIN;
  }
  context.stroke();
}
