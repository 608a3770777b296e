import type { Point } from "./geometry.ts";
import type { MaskLine } from "./mask-line.ts";

export interface HistoryStep {
  lines: readonly MaskLine[];
}

/** The strokes on the mask canvas, with what was there before. */
export interface Painting {
  lines: readonly MaskLine[];
  history: readonly HistoryStep[];
  /** The current one; -1 before the first. */
  step: number;
}

const MOST_STEPS = 20;

export const openPainting = (lines: readonly MaskLine[]): Painting => ({
  lines,
  history: [{ lines }],
  step: 0,
});

export const beginLine = (painting: Painting, line: MaskLine): Painting => ({
  ...painting,
  lines: [...painting.lines, line],
});

/** Goes on with the last stroke. */
export function extendLine(painting: Painting, { x, y }: Point): Painting {
  const last = painting.lines.at(-1);
  if (!last) return painting;
  const longer = { ...last, points: [...last.points, x, y] };
  return { ...painting, lines: [...painting.lines.slice(0, -1), longer] };
}

/** Makes the strokes the latest step. What was undone can't come back then. */
export function record({ history, step }: Painting, lines: readonly MaskLine[]): Painting {
  const kept = [...history.slice(0, step + 1), { lines }].slice(-MOST_STEPS);
  return { lines, history: kept, step: kept.length - 1 };
}

/** Before the first step there is nothing. */
export const undo = (painting: Painting) => goTo(painting, Math.max(-1, painting.step - 1));

export const redo = (painting: Painting) =>
  goTo(painting, Math.min(painting.history.length - 1, painting.step + 1));

const goTo = ({ history }: Painting, step: number): Painting => ({
  lines: history[step]?.lines ?? [],
  history,
  step,
});
