/**
 * The parts of a player in the order in which they hear an event of its bus. A part may change the
 * payload for those after it. Listeners of one part hear an event in the order of their coming.
 */
export const hearingOrder = [
  /** The fallback rules: what they get over is no failure for the others. */
  "recovery",
  /** What leads to the workers. It notes what they have found before anybody asks for it. */
  "pipeline",
  /** What loads the stream and chooses its level. */
  "stream",
  /** What fills the media element. */
  "core",
  /** The kernel with its clocks, and whoever doesn't say which part it is. */
  "kernel",
  /** Reports, and the events for callers. They tell what the parts before have made of an event. */
  "reports",
  /** What acts on an event once everybody knows of it, and may raise the next. */
  "follow-up",
] as const;

export type HearingPart = (typeof hearingOrder)[number];
