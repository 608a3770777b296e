import type { Size } from "#draft";
import { evenSize } from "../media/even-size.ts";

export interface FilmFormat {
  /** In pixels; made even, as codecs need it. */
  width: number;
  height: number;
  /** Frames for each second. */
  frameRate: number;
  vcodec: "h264" | "h265";
  /** Also the file's extension. */
  format: "mp4" | "mov";
  /** "standard" when absent. */
  quality?: "high" | "standard" | "small";
}

const encoders = { h264: "libx264", h265: "libx265" };
/** Some players know HEVC by this name only. */
const tags = { h264: "avc1", h265: "hvc1" };
/** How much the encoders may leave out. HEVC looks the same with more. */
const losses = { high: 17, standard: 20, small: 26 };
const moreLoss = { h264: 0, h265: 4 };

const LONGEST_SIDE = 8192;
const SHORTEST_SIDE = 32;

const SLOWEST_FRAME_RATE = 15;
const USUAL_FRAME_RATE = 25;

/**
 * The frame rate for a film in that of its source. A screen that stands still is recorded in few
 * pictures, but cuts and captions need more.
 */
export function frameRateLike(sourceRate: number): number {
  return sourceRate < SLOWEST_FRAME_RATE ? USUAL_FRAME_RATE : sourceRate;
}

/** ffmpeg's arguments that encode the pictures of a film. */
export function encoderOf({ vcodec, quality = "standard" }: FilmFormat): string[] {
  const loss = losses[quality] + moreLoss[vcodec];
  const encoder = ["-c:v", encoders[vcodec], "-preset", "veryfast", "-crf", String(loss)];
  return vcodec === "h265" ? [...encoder, "-x265-params", "log-level=error"] : encoder;
}

/** ffmpeg's arguments that put encoded pictures into the film's file. */
export function containerOf({ vcodec }: FilmFormat): string[] {
  return ["-c", "copy", "-tag:v", tags[vcodec], "-movflags", "+faststart"];
}

/** The size that the encoders take. A draft may ask for any ratio. */
export function sizeOf(format: FilmFormat): Size {
  const longest = Math.max(format.width, format.height);
  const { width, height } = evenSize(format, Math.min(1, LONGEST_SIDE / longest));
  return { width: Math.max(SHORTEST_SIDE, width), height: Math.max(SHORTEST_SIDE, height) };
}
