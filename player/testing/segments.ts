import type { AudioSegment, VideoSegment } from "#player/pipeline";

const second = {
  payload: new Uint8Array(),
  startPTS: 0,
  endPTS: 1,
  startDTS: 0,
  endDTS: 1,
  originFirstDTS: 0,
  originFirstPTS: 0,
  fillDuration: 0,
  droppedDuration: 0,
  sampleCount: 1,
};

/** One second of video as the pipeline puts it out, but for what the test is about. */
export function videoSegment(fields: Partial<VideoSegment> = {}): VideoSegment {
  const empty = { adjustedStart: 0, droppedFrames: 0, keyTime: [], sei: [], privNal: [] };
  return { type: "video", ...second, ...empty, ...fields };
}

export function audioSegment(fields: Partial<AudioSegment> = {}): AudioSegment {
  return { type: "audio", ...second, ...fields };
}
