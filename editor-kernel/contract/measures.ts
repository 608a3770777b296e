/** Sizes, places and spans that the other files of this contract use. */

export interface SecondsRange {
  start: number;
  end: number;
}

export interface SourceSize {
  width: number;
  height: number;
}

/** The box around a text in percent of the frame, its scale included, and the scale and rotation of its transform. */
export interface OuterBound {
  size: Vector;
  center: Vector;
  scale: Vector;
  /** Degrees, clockwise as seen. */
  rotate: number;
}

export interface Vector {
  x: number;
  y: number;
}
