import type { SpriteSheet, TrackClip } from "../../model/track-model.ts";

/** One of the small pictures side by side along a film. */
export interface SpriteFrame {
  /** Its place in the row. */
  slot: number;
  /** Address of the sheet, and the picture's place in it. */
  url: string;
  column: number;
}

/** Pixels in which a film of some seconds is shown. */
interface Stretch {
  duration: number;
  /** Pixels for each second. */
  scale: number;
  /** Of the pictures, in pixels. */
  height: number;
}

export function thumbnailWidth({ unitWidth, unitHeight }: SpriteSheet, height: number): number {
  return (unitWidth / unitHeight) * height;
}

/** The pictures between two places of a film, which are pixels from its beginning. */
export function findSpriteFrameRange(
  sheets: readonly SpriteSheet[],
  { duration, scale, height }: Stretch,
  from: number,
  to: number,
): SpriteFrame[] {
  const [sheet] = sheets;
  const width = sheet ? thumbnailWidth(sheet, height) : 0;
  if (!(width > 0 && to > from)) return [];
  const length = duration * scale;
  const first = Math.max(Math.floor(from / width), 0);
  const last = Math.min(Math.ceil(to / width), Math.ceil(length / width));
  return Array.from({ length: Math.max(last - first, 0) }, (_, index) => {
    const slot = first + index;
    return { slot, ...pictureAt(sheets, ((slot + 0.5) * width) / length) };
  });
}

/**
 * The pictures between two places of the main track, which are pixels from its beginning, across all cuts:
 * each is of the moment in its middle.
 */
export function spriteFramesAcrossCuts(
  sheets: readonly SpriteSheet[],
  clips: readonly TrackClip[],
  { scale, height }: Omit<Stretch, "duration">,
  from: number,
  to: number,
): SpriteFrame[] {
  const [sheet] = sheets;
  const width = sheet ? thumbnailWidth(sheet, height) : 0;
  if (!(width > 0 && to > from)) return [];
  const first = Math.floor(from / width);
  return Array.from({ length: Math.ceil(to / width) - first }, (_, index) => {
    const slot = first + index;
    const time = ((slot + 0.5) * width) / scale;
    const { base } = (clips[clipIndexAt(clips, time)] ?? clips[clips.length - 1]).base;
    const filmTime = base.clipRange.startTime + time - base.displayRange.startTime;
    return { slot, ...pictureAt(sheets, filmTime / base.duration) };
  });
}

/** Position of the clip that lies at a time of its track; −1 where there is none. */
export function clipIndexAt(clips: readonly TrackClip[], time: number): number {
  return clips.findIndex(({ base }) => {
    const { startTime, endTime } = base.base.displayRange;
    return startTime <= time && time < endTime;
  });
}

/** @param share of the film that lies before the picture's moment */
function pictureAt(sheets: readonly SpriteSheet[], share: number) {
  const { column } = sheets[0];
  const pictures = sheets.length * column;
  const picture = Math.min(Math.floor(share * pictures), pictures - 1);
  return { url: sheets[Math.floor(picture / column)].url, column: picture % column };
}
