/** Seconds that may lie between two labels of the ruler. */
export const TICK_STEPS = [0.04, 0.1, 0.2, 0.5, 1, 2, 5, 10, 30, 60, 180, 300, 600, 1800];

/** The step that gives a screen of that many seconds ten to thirty labels. */
export function chooseTickStep(secondsOnScreen: number): number {
  const least = secondsOnScreen / 30;
  const most = secondsOnScreen / 10;
  const [smallest] = TICK_STEPS;
  const largest = TICK_STEPS[TICK_STEPS.length - 1];
  if (secondsOnScreen === 1 || most < smallest) return smallest;
  return (
    TICK_STEPS.findLast((step) => step >= least && step <= most) ??
    largest * Math.floor(most / largest)
  );
}
