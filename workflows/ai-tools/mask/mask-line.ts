/** One stroke of the brush. It is never changed once it is a step of the history. */
export interface MaskLine {
  /** x and y of each point in turn, in the layer's units. */
  points: readonly number[];
  color: string;
  width: number;
  opacity: number;
  /** "destination-out" takes away what was painted before. */
  globalCompositeOperation: "source-over" | "destination-out";
}
