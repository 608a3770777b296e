import {
  alignMainTrack,
  type BMVideoProjectModel,
  PaddingAreaOptionsType,
  type Size,
} from "#draft";
import type { MediaFacts } from "../media/media-facts.ts";
import { type FilmFormat, frameRateLike } from "../render/film-format.ts";
import type { Stretch } from "../speech/sound.ts";

/** What shows beside a film that doesn't fill the frame: the film itself, out of focus. */
const background = {
  currentType: PaddingAreaOptionsType.FRAME,
  currentFrameBlurOptions: { type: 1, gaussianBlurRadius: 0.025 },
};

/** Stretches of a film, one after another. */
export function draftClip(
  film: string,
  duration: number,
  stretches: readonly Stretch[],
): BMVideoProjectModel {
  const draft = {
    trackAssets: stretches.map(({ start, end }, index) => ({
      path: film,
      base: {
        base: { id: index + 1, duration, clipRange: { startTime: start, endTime: end } },
        volume: 1,
        speed: 1,
        paddingAreaOptions: background,
      },
    })),
  };
  alignMainTrack(draft);
  return draft;
}

/** Frames that users may choose beside the film's own. */
const aspectRatios = new Map([
  ["16:9", { width: 16, height: 9 }],
  ["9:16", { width: 9, height: 16 }],
]);

const MOST_LINES = 1080;
const HIGHEST_FRAME_RATE = 60;

/** A clip is as fine as its film, within what phones and pages play smoothly. */
export function formatOfClip(
  ratio: string | null,
  { width, height, frameRate }: MediaFacts,
): FilmFormat {
  const frame: Size = aspectRatios.get(ratio ?? "") ?? { width, height };
  const scale = Math.min(MOST_LINES, width, height) / Math.min(frame.width, frame.height);
  return {
    width: frame.width * scale,
    height: frame.height * scale,
    frameRate: Math.min(HIGHEST_FRAME_RATE, frameRateLike(frameRate)),
    vcodec: "h264",
    format: "mp4",
  };
}
