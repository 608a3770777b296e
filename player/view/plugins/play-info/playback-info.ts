/*
 * Turns reports and heartbeats into the texts and curves that the panel shows. Each function takes
 * the former info and returns a new object, leaving its input untouched, so a caller can keep the
 * latest result as its state. Fields listed in ofSource belong to one film and are reset together;
 * the others outlive a change of source. Curves grow through addSample, which keeps them either
 * empty or 100 values long.
 */
import type { MediaInfoReport } from "#player/kernel";

/** The last 100 values, the newest at the end; none before the first one. */
export type Samples = readonly number[];

const WINDOW = 100;

/** What the panel shows. Texts that aren't known are empty. */
export interface PlaybackInfo {
  kernel: string;
  sessionId: string;
  streamHost: string;
  resolution: string;
  colorSpace: string;
  codecs: string;
  frames: string;
  gpu: string;
  /** Bytes. */
  totalReceive: number;
  /** ms of all tracks together, where the engine doesn't tell them apart. */
  buffered: Samples;
  videoBuffered: Samples;
  audioBuffered: Samples;
  /** Bytes in a second. */
  speed: Samples;
  date: string;
  mediaInfo?: MediaInfoReport;
}

/**
 * Its empty arrays are shared by all info objects made from it. That works because addSample
 * builds new arrays and doesn't push into old ones.
 */
const ofSource = {
  sessionId: "",
  streamHost: "",
  resolution: "",
  colorSpace: "",
  codecs: "",
  frames: "",
  totalReceive: 0,
  buffered: [],
  videoBuffered: [],
  audioBuffered: [],
  speed: [],
};

export const emptyInfo = (): PlaybackInfo => ({
  ...ofSource,
  kernel: "",
  gpu: "",
  date: new Date().toLocaleString(),
});

/**
 * The order of the spreads matters: ofSource comes last to overwrite the old film's values, while
 * kernel, gpu, date and mediaInfo stay.
 */
export const afterSourceChange = (info: PlaybackInfo): PlaybackInfo => ({ ...info, ...ofSource });

export function withMediaInfo(
  info: PlaybackInfo,
  report: MediaInfoReport,
  kernel: string,
): PlaybackInfo {
  // A field missing from the report becomes an empty text and replaces the former one, so a report
  // isn't merged with the one before.
  const { streamHost = "", colorSpace = "", sid: sessionId = "", gpu = "" } = report;
  const codecs = [report.videoCodec, report.audioCodec].filter(Boolean).join(",");
  const resolution = describePicture(report);
  const texts = { kernel, streamHost, colorSpace, sessionId, gpu, codecs, resolution };
  return { ...info, ...texts, mediaInfo: report };
}

function describePicture(report: MediaInfoReport): string {
  const { box, enhancedFlv, width, height, sar, fps } = report;
  return [
    report.coreType,
    box && enhancedFlv ? "enhanced-flv" : box,
    report.videoCodecType,
    report.videoDecoder,
    width && height && `${width}x${height}`,
    sar && `[SAR ${sar.width}:${sar.height}]`,
    fps && `@${fps.toFixed(2)}`,
  ]
    .filter(Boolean)
    .join(" ");
}

/** @param heartbeat fields that the engine doesn't know are missing */
export function withHeartbeat(
  info: PlaybackInfo,
  heartbeat: Readonly<Record<string, unknown>>,
): PlaybackInfo {
  const { decodedFPS, droppedFPS, decodedFrames, droppedFrames, totalReceive } = heartbeat;
  const videoBuffered = addSample(info.videoBuffered, heartbeat.videoBuffered);
  const audioBuffered = addSample(info.audioBuffered, heartbeat.audioBuffered);
  // One sample of either track is enough. From then on the joint curve stands still, until a new
  // source empties all three.
  const hasTracks = videoBuffered.length > 0 || audioBuffered.length > 0;
  // Current over dropped frame rate, with 0 for what is missing: 25 decoded and no dropped value
  // give "25/0".
  const rates = `${decodedFPS || 0}/${droppedFPS || 0}`;
  return {
    ...info,
    frames: decodedFrames ? `${rates} ${decodedFrames}/${droppedFrames || 0}` : info.frames,
    totalReceive: typeof totalReceive === "number" ? totalReceive : info.totalReceive,
    videoBuffered,
    audioBuffered,
    buffered: hasTracks ? info.buffered : addSample(info.buffered, heartbeat.buffered ?? 0),
    speed: addSample(info.speed, heartbeat.speed ?? 0),
    date: new Date().toLocaleString(),
  };
}

/**
 * Drops the oldest value for each new one. The first sample is filled up with 99 zeros in front,
 * so [] and 5 give 100 values ending in 0, 5.
 */
export function addSample(samples: Samples, sample: unknown): Samples {
  // Returning the same array keeps a track that the engine doesn't report empty, which
  // withHeartbeat relies on to tell whether there are tracks.
  if (typeof sample !== "number" || Number.isNaN(sample)) return samples;
  const former = samples.length > 0 ? samples.slice(1) : new Array<number>(WINDOW - 1).fill(0);
  return [...former, sample];
}
