/** The scales among which the timeline can be zoomed. */

import { chooseTickStep } from "./tick-steps.ts";

export interface ZoomLevel {
  /** 10 for few ticks, 5 for many. */
  unitNum: 5 | 10;
  /** Seconds between two ticks; every tenth has a label. */
  unitTime: number;
  /** Pixels for each second. */
  unitLength: number;
  /** It shows the whole project. */
  isOneScreen: boolean;
}

/** In seconds. A shorter project can't be zoomed, and is shown at the scale of a longer one. */
const SHORTEST_ZOOMED = 0.8;
const SPAN_OF_SHORT = 96;
/** Share of the screen that the whole project fills. */
const FILLED = 0.8;
const MOST_LEVELS = 10;

export function canZoom(duration: number): boolean {
  return duration >= SHORTEST_ZOOMED;
}

/** From the whole project on a screen of that many pixels to one second on it. */
export function computeLevels(duration: number, width: number): ZoomLevel[] {
  const whole = (canZoom(duration) ? duration : SPAN_OF_SHORT) / FILLED;
  return spansFrom(whole, duration < 1 ? 1 : MOST_LEVELS).map((span) => {
    const step = chooseTickStep(span);
    const labels = Math.ceil(span / step);
    const unitTime = step / 10;
    const unitLength = Math.round((width / (labels * 10) / unitTime) * 1e4) / 1e4;
    return { unitNum: labels < 20 ? 10 : 5, unitTime, unitLength, isOneScreen: span === whole };
  });
}

/** Seconds on the screen, halved from level to level. */
function spansFrom(whole: number, count: number): number[] {
  const spans = [whole];
  while (spans.length < count) {
    const half = Math.floor(spans[spans.length - 1] / 2);
    if (half < 2 || spans.length === MOST_LEVELS - 1) return [...spans, 1];
    spans.push(half);
  }
  return spans;
}

/** Puts the scale that the user has chosen among newly computed ones, so that an edit doesn't zoom. */
export function keepLevel(
  levels: ZoomLevel[],
  chosen: ZoomLevel,
): { levels: ZoomLevel[]; index: number } {
  const next = levels.findIndex(({ unitLength }) => unitLength >= chosen.unitLength);
  if (levels[next]?.unitLength === chosen.unitLength) return { levels, index: next };
  const index = next < 0 ? levels.length : next;
  const kept = { ...chosen, isOneScreen: false };
  return { levels: levels.toSpliced(index, 0, kept), index };
}
