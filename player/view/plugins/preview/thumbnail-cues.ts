import { readWebVttTime } from "#player/kernel";

/** A part of a picture that shows the film from `start` to `end`, both in seconds and inclusive. */
export interface ThumbnailCue {
  start: number;
  end: number;
  x: number;
  y: number;
  w: number;
  h: number;
  url: string;
}

/**
 * Reads a WebVTT file whose texts are addresses like "sprite.jpg#xywh=0,0,160,90". They are relative to
 * the file's own, which must be absolute.
 */
export function parseThumbnails(text: string, address: string): ThumbnailCue[] {
  if (!text.startsWith("WEBVTT")) throw new Error("Not webVTT");
  const cues: ThumbnailCue[] = [];
  let current: ThumbnailCue | undefined;
  for (const line of text.trim().split(/\r\n|\n\r|\n|\r/)) {
    if (line.includes("-->")) {
      current = readTiming(line);
      continue;
    }
    const [, x, y, w, h] = /#xywh=(\d+),(\d+),(\d+),(\d+)/.exec(line) ?? [];
    if (!current || h === undefined) continue;
    const url = new URL(line, address);
    url.hash = "";
    const place = { x: Number(x), y: Number(y), w: Number(w), h: Number(h) };
    Object.assign(current, place, { url: url.href });
    cues.push(current);
  }
  return cues;
}

function readTiming(line: string): ThumbnailCue | undefined {
  const at = line.indexOf("-->");
  const start = readTime(line);
  const end = readTime(line.slice(at + 3).trim());
  if (start === undefined || end === undefined) return undefined;
  return { start, end, x: 0, y: 0, w: 0, h: 0, url: "" };
}

/** Whatever stands behind the time, such as settings, doesn't count. */
const readTime = (text: string) =>
  readWebVttTime(/^(\d+:)?\d{1,2}:\d{1,2}(\.\d+)?/.exec(text)?.[0] ?? "");

/** The cues rise in time. */
export function findThumbnail(
  cues: readonly ThumbnailCue[],
  seconds: number,
): ThumbnailCue | undefined {
  let from = 0;
  let to = cues.length - 1;
  while (from <= to) {
    const middle = Math.floor((from + to) / 2);
    const cue = cues[middle];
    if (!cue) return undefined;
    if (seconds < cue.start) to = middle - 1;
    else if (seconds > cue.end) from = middle + 1;
    else return cue;
  }
  return undefined;
}
