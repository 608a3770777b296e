import { toCome } from "../to-come.ts";

/** The time of the timeline's toolbar. */
export function secondToFrame(seconds: number): string {
  return toCome(seconds);
}

/** The label of a tick of the ruler. */
export function secondToTimePoint(seconds: number): string {
  return toCome(seconds);
}

/** The nearest time at which a frame begins. */
export function getSafeFpsTime(seconds: number): number {
  return toCome(seconds);
}
