/** Times as texts, on the editor's grid of 25 frames a second. */

import { getSafeFpsTime } from "./time-grid.ts";

/** The time of a frame, such as "00:01:23.20": with hours, like the times beside the transcript. */
export function secondToFrame(seconds: number): string {
  const hundredths = Math.round(getSafeFpsTime(Math.max(seconds, 0)) * 100);
  const clock = clockParts(Math.floor(hundredths / 100))
    .map(twoDigits)
    .join(":");
  return `${clock}.${twoDigits(hundredths % 100)}`;
}

/** The label of a tick of the ruler: "01:23", or "01:23.08" between whole seconds. */
export function secondToTimePoint(seconds: number): string {
  const hundredths = Math.round(Math.max(seconds, 0) * 100);
  const rest = hundredths % 100;
  const [hours, minutes, wholeSeconds] = clockParts(Math.floor(hundredths / 100));
  let text = `${twoDigits(minutes)}:${twoDigits(wholeSeconds)}`;
  if (hours > 0) text = `${hours}:${text}`;
  if (rest > 0) text += `.${twoDigits(rest)}`;
  return text;
}

/** "01:05", the length of a sound; one that is no longer than a second counts as one. */
export function formatClock(seconds: number): string {
  const whole = seconds > 0 && seconds <= 1 ? 1 : Math.round(seconds);
  return [Math.floor(whole / 60), whole % 60].map(twoDigits).join(":");
}

function clockParts(seconds: number): [hours: number, minutes: number, seconds: number] {
  return [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
}

function twoDigits(value: number): string {
  return String(value).padStart(2, "0");
}
