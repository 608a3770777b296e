import type { Logger } from "#logging";
import { CodecType, TrackType } from "#player/base";
import { HevcNalType } from "../codecs/shared/unit-types.ts";
import type { VideoSegment } from "../records/payloads.ts";
import type { Mp4VideoSample, VideoSample, VideoUnit } from "../records/samples.ts";
import type { VideoTrack } from "../records/tracks.ts";
import type { BrowserNeeds } from "./browser-needs.ts";
import { hasLengthPrefixes, LENGTH_PREFIX_SIZE, Mp4Writer } from "./mp4-writer.ts";
import { collectSideData, newVideoSideData } from "./side-data.ts";
import { type Timeline, toOutputTime, toUnits } from "./timeline.ts";

const TAG = "remuxer";
/** Seconds within which data is taken to follow the segment before. */
const MAX_OFFSET_ERROR = 0.1;
const MAX_START_ERROR = 0.2;
/** Seconds of sound behind the last picture that make it stay. */
const MAX_SOUND_TAIL = 0.5;
/** Seconds. */
const SUSPICIOUS_DURATION = 2;

interface VideoBatch {
  track: VideoTrack;
  /** Seconds on the output timeline. */
  offset: number;
  contiguous: boolean;
  accurateTimeOffset: boolean;
  flush: boolean;
  /** From the last sample to the one that is held back, in `inputTimescale` units. */
  lastDuration?: number;
  init?: Uint8Array;
}

/** Where a batch lies, in `inputTimescale` units of its track. */
interface Span {
  firstDTS: number;
  firstPTS: number;
  lastDTS: number;
  lastPTS: number;
  /** How far the first sample lay from where the batch had to begin. */
  delta: number;
  contiguous: boolean;
}

/** Writes the track's samples and empties it; answers nothing when that can't be done yet. */
export function writeVideoSegment(
  logger: Logger,
  timeline: Timeline,
  browser: BrowserNeeds,
  batch: VideoBatch,
): VideoSegment | undefined {
  const { track } = batch;
  const { samples, inputTimescale: timescale } = track;
  const { initPTS, initDTS } = timeline;
  if (samples.length === 0 || initPTS === undefined || initDTS === undefined || !timescale) {
    return undefined;
  }
  const contiguous = batch.contiguous || (browser.safari && follows(batch, timeline, initDTS));
  const reference = toUnits(contiguous ? (timeline.nextVideoDTS ?? 0) : batch.offset, timescale);
  rebase(track, initPTS, reference, browser.forceDTSPositive);

  const span = joinReference(logger, samples, timescale, reference, contiguous);
  if (browser.safari) spaceEvenly(samples, span);
  else keepAscending(samples, span.firstDTS);
  const first = samples[0];
  if (!contiguous && first.key && first.pts < first.dts) first.pts = first.dts;

  const durations = measureDurations(timeline, batch, span, browser.safari);
  const sideData = newVideoSideData();
  track.mp4Samples = samples.map((sample, i) => {
    const isCra = sample.key && track.codecType === CodecType.hevc && sample.units.some(isCraSlice);
    const keyTime = collectSideData(sample, timescale, sideData);
    if (keyTime && isCra) keyTime.cra = true;
    return layOut(track, sample, durations[i], sample.key && !isCra);
  });
  for (const { duration, cts } of track.mp4Samples) {
    const seconds = duration / timescale;
    if (seconds > SUSPICIOUS_DURATION || seconds <= 0.001) {
      logger.w(TAG, "sample duration exception.", batch.flush, duration, cts);
    }
  }
  const lastDuration = track.mp4Samples[samples.length - 1].duration;
  timeline.nextVideoDTS = (span.lastDTS + lastDuration) / timescale;
  timeline.lastPTS.video = span.lastPTS / timescale;
  if (browser.forceFirstIDR) {
    Object.assign(track.mp4Samples[0].flags, { dependsOn: 2, isNonSync: 0 });
  }

  const payload = Mp4Writer.videoMediaSegment(
    track.sequenceNumber++,
    Math.round(span.firstDTS),
    track,
    batch.init,
  );
  const segment: VideoSegment = {
    type: TrackType.VIDEO,
    payload,
    startPTS: Math.max(0, span.firstPTS) / timescale,
    endPTS: (span.lastPTS + lastDuration) / timescale,
    startDTS: span.firstDTS / timescale,
    endDTS: timeline.nextVideoDTS,
    adjustedStart: span.delta / timescale,
    originFirstDTS: first.originDTS / timescale,
    originFirstPTS: first.originPTS / timescale,
    firstParseTime: first.parseTime,
    fillDuration: track.fillDuration / timescale,
    droppedDuration: track.droppedDuration / timescale,
    droppedFrames: track.droppedFrames,
    sampleCount: samples.length,
    ...sideData,
  };
  track.fillDuration = 0;
  track.droppedDuration = 0;
  track.droppedFrames = 0;
  track.samples = [];
  track.mp4Samples = [];
  return segment;
}

/** Whether samples that were not announced as contiguous are so by their times. */
function follows(batch: VideoBatch, { nextVideoDTS }: Timeline, initDTS: number): boolean {
  if (!nextVideoDTS) return false;
  const { samples, inputTimescale } = batch.track;
  const start = samples[0].pts / inputTimescale - nextVideoDTS - initDTS;
  const isNearOffset = Math.abs(batch.offset - nextVideoDTS) < MAX_OFFSET_ERROR;
  return (batch.accurateTimeOffset && isNearOffset) || Math.abs(start) < MAX_START_ERROR;
}

/** Puts all samples on the output timeline, in decode order. */
function rebase(
  { samples, inputTimescale, sampleSorting }: VideoTrack,
  initPTS: number,
  reference: number,
  forceDTSPositive: boolean,
): void {
  for (const sample of samples) {
    sample.pts = toOutputTime(sample.pts, initPTS, inputTimescale, reference);
    sample.dts = toOutputTime(sample.dts, initPTS, inputTimescale, reference);
  }
  samples.sort(
    sampleSorting === "dts" ? (a, b) => a.dts - b.dts : (a, b) => a.dts - b.dts || a.pts - b.pts,
  );
  if (!forceDTSPositive) return;
  for (const sample of samples) {
    if (sample.dts >= 0) break;
    sample.dts = 0;
    sample.cts = sample.pts;
  }
}

/** Moves the start of contiguous samples to where the segment before ended. */
function joinReference(
  logger: Logger,
  samples: VideoSample[],
  timescale: number,
  reference: number,
  contiguous: boolean,
): Span {
  const first = samples[0];
  const delta = first.dts - reference;
  let firstDTS = first.dts;
  let firstPTS = Math.max(0, first.pts);
  if (contiguous && delta !== 0) {
    firstPTS -= delta;
    firstDTS = reference;
    first.dts = firstDTS;
    first.pts = firstPTS;
    if (delta < 0) pushOverlapping(samples, timescale / 1000);
    const toMs = 1000 / timescale;
    logger.v(TAG, `Video/PTS/DTS adjusted: ${firstPTS * toMs}/${firstDTS * toMs}`);
  }
  const last = samples[samples.length - 1];
  const lastPTS = Math.max(last.pts, 0, last.dts);
  return { firstDTS, firstPTS, lastDTS: last.dts, lastPTS, delta, contiguous };
}

function pushOverlapping(samples: VideoSample[], millisecond: number): void {
  for (let i = 1; i < samples.length && samples[i].dts <= samples[i - 1].dts; i++) {
    const dts = samples[i - 1].dts + millisecond;
    samples[i].pts += dts - samples[i].dts;
    samples[i].dts = dts;
  }
}

/** Safari wants decode times of one distance. */
function spaceEvenly(samples: VideoSample[], { firstDTS, lastDTS }: Span): void {
  const spacing = evenSpacing(samples.length, firstDTS, lastDTS);
  samples.forEach((sample, i) => {
    sample.dts = i === 0 ? firstDTS : firstDTS + i * spacing;
  });
}

function evenSpacing(count: number, firstDTS: number, lastDTS: number): number {
  return Math.round((lastDTS - firstDTS) / (count - 1));
}

function keepAscending(samples: VideoSample[], firstDTS: number): void {
  let earliest = firstDTS;
  for (const sample of samples) {
    sample.dts = Math.max(sample.dts, earliest);
    sample.pts = sample.dts + sample.cts;
    earliest = sample.dts + 1;
  }
}

/** How long each sample lasts. A successor that does not come later is moved behind it. */
function measureDurations(
  timeline: Timeline,
  batch: VideoBatch,
  { firstDTS, lastDTS, delta, contiguous }: Span,
  safari: boolean,
): number[] {
  const { samples, inputTimescale: timescale, sampleDuration } = batch.track;
  const spacing = safari ? evenSpacing(samples.length, firstDTS, lastDTS) : undefined;
  const durations: number[] = [];
  samples.forEach((sample, i) => {
    const next = samples.at(i + 1);
    let duration = spacing;
    duration ??= next
      ? Math.round(next.dts - sample.dts)
      : durationOfLast(timeline, batch, sample, durations.at(-1));
    if (!Number.isFinite(duration) || duration < 0) {
      const moved = contiguous && samples.length < 2 ? delta : 0;
      duration = Math.round(Math.max(sampleDuration - moved, timescale / 1000, 1));
      if (next) {
        next.dts = sample.dts + duration;
        next.pts = next.dts + next.cts;
      }
    }
    durations.push(duration);
  });
  return durations;
}

/** Of a sample whose successor is not known. */
function durationOfLast(
  { nextAudioPTS }: Timeline,
  { track, flush, lastDuration }: VideoBatch,
  { pts, duration }: VideoSample,
  previous = 0,
): number {
  const usual = lastDuration || track.sampleDuration || previous;
  if (!flush) return Math.round(usual);
  const own = duration ?? usual;
  const soundTail = (nextAudioPTS ?? 0) * track.inputTimescale - pts;
  const isLongTail = soundTail > MAX_SOUND_TAIL * track.inputTimescale;
  return Math.round(isLongTail ? Math.max(own, soundTail) : own);
}

function isCraSlice({ type }: VideoUnit): boolean {
  return type === HevcNalType.HEVC_NAL_CRA_NUT;
}

/** `isSync`: decoding can start at the sample. */
function layOut(
  track: VideoTrack,
  { units, dts, pts, auxiliaryInfo }: VideoSample,
  duration: number,
  isSync: boolean,
): Mp4VideoSample {
  const prefixSize = hasLengthPrefixes(track) ? LENGTH_PREFIX_SIZE : 0;
  return {
    len: units.reduce((size, { data }) => size + prefixSize + data.length, 0),
    units,
    duration: duration || 1,
    cts: Math.round(pts - dts),
    flags: {
      isLeading: 0,
      isDependedOn: 0,
      hasRedundancy: 0,
      degradPrio: 0,
      dependsOn: isSync ? 2 : 1,
      isNonSync: isSync ? 0 : 1,
    },
    auxiliaryInfo,
  };
}
