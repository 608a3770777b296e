import { secondToTimePoint } from "../../model/time-text.ts";
import type { ZoomLevel } from "./levels.ts";
import { GUTTER } from "./sizes.ts";

export interface Tick {
  /** From the ruler's left edge. */
  x: number;
  length: number;
  /** The time, beside every tenth tick. */
  label?: string;
}

interface RulerView {
  level: Pick<ZoomLevel, "unitLength" | "unitNum" | "unitTime">;
  contentLeft: number;
  contentWidth: number;
  /** Of the ruler. */
  width: number;
}

const LABELLED_LENGTH = 16;
const MIDDLE_LENGTH = 4;
const SMALL_LENGTH = 2;

/** The ticks that are in view. */
export function rulerTicks({ level, contentLeft, contentWidth, width }: RulerView): Tick[] {
  const { unitLength, unitTime } = level;
  const distance = unitLength * unitTime;
  const first = Math.max(0, Math.ceil((contentLeft - GUTTER) / distance));
  const last = Math.floor(Math.min(contentWidth, width + contentLeft - GUTTER) / distance);
  const drawn = drawnTicks(level);
  const ticks: Tick[] = [];
  for (let tick = first; tick <= last; tick++) {
    const x = tick * distance - contentLeft + GUTTER;
    if (tick % 10 === 0)
      ticks.push({ x, length: LABELLED_LENGTH, label: secondToTimePoint(tick * unitTime) });
    else if (tick % drawn === 0)
      ticks.push({ x, length: tick % 5 === 0 ? MIDDLE_LENGTH : SMALL_LENGTH });
  }
  return ticks;
}

/** Each how manyth tick is drawn: between two frames there is nothing to point at. */
function drawnTicks({ unitNum, unitTime }: RulerView["level"]): number {
  if (unitTime < 0.02) return 10;
  return unitTime < 0.05 || unitNum === 5 ? 2 : 1;
}
