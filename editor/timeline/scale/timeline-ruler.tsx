import { useAtomValue } from "jotai";
import { type MouseEvent, useLayoutEffect, useRef } from "react";
import { getCssVariableColor } from "#app";
import { getSafeFpsTime } from "../../model/time-text.ts";
import { unitLengthAtom, unitNumAtom, unitTimeAtom } from "../../state/timeline.ts";
import { GUTTER, RULER_HEIGHT } from "../sizes.ts";
import { rulerTicks, type Tick } from "./ruler-ticks.ts";

interface TimelineRulerProps {
  contentLeft: number;
  contentWidth: number;
  width: number;
  /** Gets the time that was pressed, in seconds. */
  onSeek: (time: number) => void;
}

/** Pixels of the canvas for each pixel of the page. */
const RESOLUTION = 2;

/** The times of the timeline; a click moves the playhead there. */
export function TimelineRuler({ contentLeft, contentWidth, width, onSeek }: TimelineRulerProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const unitLength = useAtomValue(unitLengthAtom);
  const unitTime = useAtomValue(unitTimeAtom);
  const unitNum = useAtomValue(unitNumAtom);

  useLayoutEffect(() => {
    if (!canvas.current) return;
    const level = { unitLength, unitTime, unitNum };
    draw(canvas.current, width, rulerTicks({ level, contentLeft, contentWidth, width }));
  }, [unitLength, unitTime, unitNum, contentLeft, contentWidth, width]);

  const seek = ({ clientX, currentTarget }: MouseEvent) => {
    const { left } = currentTarget.getBoundingClientRect();
    const time = getSafeFpsTime((clientX - left - GUTTER + contentLeft) / unitLength);
    if (time > 0) onSeek(time);
  };
  return (
    <canvas
      ref={canvas}
      style={{ width, height: RULER_HEIGHT }}
      className="block shrink-0"
      onClick={seek}
    />
  );
}

function draw(canvas: HTMLCanvasElement, width: number, ticks: Tick[]): void {
  canvas.width = width * RESOLUTION;
  canvas.height = RULER_HEIGHT * RESOLUTION;
  const context = canvas.getContext("2d");
  if (!context) return;
  context.scale(RESOLUTION, RESOLUTION);
  context.strokeStyle = getCssVariableColor("--neutral-6");
  context.fillStyle = getCssVariableColor("--foreground-tertiary");
  context.font = "10px Arial";
  context.lineCap = "round";
  context.lineWidth = 0.75;
  context.beginPath();
  for (const { x, length, label } of ticks) {
    context.moveTo(x, 0);
    context.lineTo(x, length);
    if (label) context.fillText(label, x + 3, 16);
  }
  context.stroke();
}
