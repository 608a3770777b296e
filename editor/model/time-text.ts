/** Times as texts, on the editor's grid of 25 frames a second. */

import { FRAME_DURATION } from "./constants.ts";

const FRAMES_PER_SECOND = Math.round(1 / FRAME_DURATION);

/** The time of the timeline's toolbar, such as "01:23:05": minutes, seconds and frames. */
export function secondToFrame(seconds: number): string {
  const frames = Math.round(Math.max(seconds, 0) * FRAMES_PER_SECOND);
  return `${clock(Math.floor(frames / FRAMES_PER_SECOND))}:${twoDigits(frames % FRAMES_PER_SECOND)}`;
}

/** The label of a tick of the ruler: "01:23", or "01:23.08" between whole seconds. */
export function secondToTimePoint(seconds: number): string {
  const hundredths = Math.round(Math.max(seconds, 0) * 100);
  const rest = hundredths % 100;
  return `${clock(Math.floor(hundredths / 100))}${rest ? `.${twoDigits(rest)}` : ""}`;
}

/** The nearest time at which a frame begins. */
export function getSafeFpsTime(seconds: number): number {
  return Math.round(seconds * FRAMES_PER_SECOND) / FRAMES_PER_SECOND;
}

/** Hours only when there are some. */
function clock(seconds: number): string {
  const parts = [Math.floor(seconds / 60) % 60, seconds % 60].map(twoDigits);
  const hours = Math.floor(seconds / 3600);
  return (hours > 0 ? [String(hours), ...parts] : parts).join(":");
}

function twoDigits(value: number): string {
  return String(value).padStart(2, "0");
}
