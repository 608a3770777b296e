export interface SliderMark {
  value: number;
  label?: string;
}

/** A mark catches the thumb within this distance, in the slider's own units. */
const CATCH_DISTANCE = 3;

function nearestMark(marks: readonly SliderMark[], value: number): SliderMark | undefined {
  let nearest: SliderMark | undefined;
  for (const mark of marks) {
    const isNearer = !nearest || Math.abs(mark.value - value) < Math.abs(nearest.value - value);
    if (isNearer) nearest = mark;
  }
  return nearest;
}

/** The values that the slider shows and reports for those to which it was moved. */
export function catchByMark(marks: readonly SliderMark[], values: number[]): number[] {
  const [first] = values;
  if (first === undefined) return values;
  const mark = nearestMark(marks, first);
  return mark && Math.abs(mark.value - first) < CATCH_DISTANCE ? [mark.value] : values;
}
