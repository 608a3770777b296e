import type { Logger } from "#logging";
import { CodecType, TrackType } from "#player/base";
import { SAMPLES_PER_FRAME as AAC_FRAME_SAMPLES } from "../codecs/aac/object-types.ts";
import type { AudioSegment } from "../records/payloads.ts";
import type { AudioSample, Mp4SampleFlags, SampleAacPriv } from "../records/samples.ts";
import type { AudioTrack } from "../records/tracks.ts";
import { correctDrift, fillGaps } from "./audio-drift.ts";
import { Mp4Writer } from "./mp4-writer.ts";
import { type Timeline, toOutputTime, toUnits } from "./timeline.ts";

const OTHER_FRAME_SAMPLES = 1152;
/** Seconds within which data is taken to follow the segment before. */
const MAX_OFFSET_ERROR = 0.1;
const MAX_START_ERROR_FRAMES = 20;
/** Seconds. More in one batch are jumps of the source's clock, not missing sound. */
const MAX_FILLED_GAP = 100;

/** Sound needs no other sample; all audio samples share the record. */
const audioFlags: Mp4SampleFlags = {
  isLeading: 0,
  isDependedOn: 0,
  hasRedundancy: 0,
  degradPrio: 0,
  dependsOn: 1,
  isNonSync: 0,
};

interface AudioBatch {
  track: AudioTrack;
  /** Seconds on the output timeline. */
  offset: number;
  contiguous: boolean;
  accurateTimeOffset: boolean;
  maxFramesDrift: number;
  /** Seconds of pictures that came with it. */
  pictureSpan: number;
  /** Software-decoded pictures stand still where it is missing. */
  pacesPictures: boolean;
  /** The frames go out bare, without MP4 around them. */
  bareMpeg: boolean;
  init?: Uint8Array;
}

/** Writes the track's samples and empties it; answers nothing when no sample is left to write. */
export function writeAudioSegment(
  logger: Logger,
  timeline: Timeline,
  batch: AudioBatch,
): AudioSegment | undefined {
  const { track } = batch;
  const { initPTS } = timeline;
  if (track.samples.length === 0 || initPTS === undefined) return undefined;
  const { inputTimescale: timescale } = track;
  const scale = timescale / track.timescale;
  const frameSamples = track.codecType === CodecType.aac ? AAC_FRAME_SAMPLES : OTHER_FRAME_SAMPLES;

  const samples = placeSamples(logger, timeline, batch, initPTS, frameSamples * scale);
  track.samples = [];
  if (samples.length === 0) return undefined;
  track.mp4Samples = [];
  const aacPriv = layOut(track, samples, scale, frameSamples);

  const first = samples[0];
  const last = samples[samples.length - 1];
  const lastDuration = track.mp4Samples[samples.length - 1].duration;
  timeline.nextAudioPTS = (last.pts + scale * lastDuration) / timescale;
  timeline.lastPTS.audio = last.pts / timescale;

  const payload = batch.bareMpeg
    ? Mp4Writer.audioRawMpeg(track)
    : Mp4Writer.audioMediaSegment(
        track.sequenceNumber++,
        Math.round(first.pts / scale),
        track,
        batch.init,
      );
  const segment: AudioSegment = {
    type: TrackType.AUDIO,
    payload,
    startPTS: first.pts / timescale,
    endPTS: timeline.nextAudioPTS,
    startDTS: first.pts / timescale,
    endDTS: timeline.nextAudioPTS,
    originFirstDTS: first.originDTS / timescale,
    originFirstPTS: first.originPTS / timescale,
    firstParseTime: first.parseTime,
    fillDuration: track.fillDuration / timescale,
    droppedDuration: track.droppedDuration / timescale,
    sampleCount: samples.length,
  };
  if (aacPriv.length > 0) segment.aacPriv = aacPriv;
  if (batch.bareMpeg) segment.updateTimestampOffset = true;
  track.mp4Samples = [];
  track.fillDuration = 0;
  track.droppedDuration = 0;
  return segment;
}

/** The samples that are to be written, at their output times in `inputTimescale` units. */
function placeSamples(
  logger: Logger,
  timeline: Timeline,
  batch: AudioBatch,
  initPTS: number,
  frameDuration: number,
): AudioSample[] {
  const { track, offset, accurateTimeOffset } = batch;
  const { inputTimescale: timescale, codecType } = track;
  const contiguous = batch.contiguous || follows(batch, timeline, initPTS, frameDuration);
  const { nextAudioPTS } = timeline;
  const start = toUnits(offset, timescale);
  const end =
    contiguous && nextAudioPTS !== undefined ? toUnits(nextAudioPTS, timescale) : undefined;
  for (const sample of track.samples) {
    sample.pts = toOutputTime(sample.pts, initPTS, timescale, end ?? start);
    sample.dts = sample.pts;
  }
  track.samples = track.samples.filter(({ pts }) => pts >= 0);
  const first = track.samples.at(0);
  if (!first) return [];
  const { maxFramesDrift } = batch;
  // What is missing under pictures that are there is no jump of the clock.
  const maxGap = (MAX_FILLED_GAP + batch.pictureSpan) * timescale;

  if (codecType !== CodecType.aac) {
    const expected = end ?? first.pts;
    if (!batch.pacesPictures) return track.samples;
    return fillGaps(logger, track, expected, maxFramesDrift, maxGap);
  }
  const expected = end ?? (accurateTimeOffset ? start : first.pts);
  return correctDrift(logger, track, expected, frameDuration, maxFramesDrift, maxGap);
}

/** Whether samples that were not announced as contiguous are so by their times. */
function follows(
  { track, offset, accurateTimeOffset }: AudioBatch,
  { nextAudioPTS }: Timeline,
  initPTS: number,
  frameDuration: number,
): boolean {
  if (!nextAudioPTS) return false;
  if (accurateTimeOffset && Math.abs(offset - nextAudioPTS) < MAX_OFFSET_ERROR) return true;
  const start = track.samples[0].pts - (nextAudioPTS + initPTS) * track.inputTimescale;
  return Math.abs(start) < MAX_START_ERROR_FRAMES * frameDuration;
}

/** Fills the track's `mp4Samples`. Each sample lasts until the next one begins. */
function layOut(
  track: AudioTrack,
  samples: AudioSample[],
  scale: number,
  frameSamples: number,
): SampleAacPriv[] {
  const aacPriv: SampleAacPriv[] = [];
  for (let i = 0; i < samples.length; i++) {
    const sample = samples[i];
    const next = samples.at(i + 1);
    const own = Math.round((sample.duration ?? 0) / scale);
    let duration = own || frameSamples;
    if (next) duration = Math.max(0, Math.round((next.pts - sample.pts) / scale));
    track.mp4Samples.push({
      len: sample.unit.length,
      unit: sample.unit,
      duration,
      cts: 0,
      flags: audioFlags,
      auxiliaryInfo: sample.auxiliaryInfo,
    });
    if (sample.aacPriv) aacPriv.push(...sample.aacPriv);
  }
  return aacPriv;
}
