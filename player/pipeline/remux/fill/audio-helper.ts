import type { Logger } from "#logging";
import { CodecType, readUserAgent } from "#player/base";
import { AacParser } from "../../codecs/aac/aac-parser.ts";
import type { SampleRemuxer } from "../../contracts.ts";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import { fillSample, getSilentFrame, silenceOf } from "./silent-frames.ts";

const TAG = "audio-helper";
/** Seconds that video may go on after the last sound before a frame marks the end. */
const MAX_SILENT_TAIL = 1;

/** At once: some hours. A damaged time stamp may lie a day away. */
const MAX_FRAMES = 300_000;

/** AAC-LC, 22050 Hz, stereo. */
const silentConfig = { objectType: 2, sampleingIndex: 7, chanelConfig: 2 };

function defaultCodec(): string {
  return readUserAgent().toLowerCase().includes("firefox") ? "mp4a.40.2" : "mp4a.40.5";
}

function isOtherCodec({ codecType }: AudioTrack): boolean {
  return codecType !== CodecType.unknown && codecType !== CodecType.aac;
}

/** Sound of other codecs than AAC keeps its gaps, unless software-decoded video is paced by it. */
function keepsGaps(audioTrack: AudioTrack, videoTrack: VideoTrack): boolean {
  return isOtherCodec(audioTrack) && !videoTrack.outputRaw;
}

/** Makes a track that has no codec yet an AAC track that can hold silence. */
function initAudioForFillSilent(logger: Logger, audioTrack: AudioTrack, codec = ""): void {
  if (audioTrack.codec || isOtherCodec(audioTrack)) return;
  // The manifest may speak of sound that isn't played.
  const isKnown = getSilentFrame(codec, silentConfig.chanelConfig) !== undefined;
  AacParser.updateAACTrack(
    logger,
    audioTrack,
    { ...silentConfig },
    isKnown ? codec : defaultCodec(),
  );
  audioTrack.codecType = CodecType.aac;
}

/**
 * Appends `count` silent frames in the codec of the track. All times are in seconds; answers where the
 * silence ends.
 */
function fillAACFrameByCount(
  logger: Logger,
  audioTrack: AudioTrack,
  start: number,
  count: number,
  originStart = 0,
  codec = "",
): number {
  initAudioForFillSilent(logger, audioTrack, codec);
  const silence = silenceOf(audioTrack);
  if (!silence || !(count > 0)) return start;
  count = Math.min(count, MAX_FRAMES);

  const { unit, length } = silence;
  const { inputTimescale, samplerate, samples } = audioTrack;
  const duration = (length * inputTimescale) / samplerate;
  const first = start * inputTimescale || 0;
  const originFirst = originStart * inputTimescale;
  for (let i = 0; i < count; i++) {
    samples.push(fillSample(unit, first + i * duration, originFirst + i * duration, duration));
  }
  audioTrack.fillDuration += count * duration;
  return (first + count * duration) / inputTimescale;
}

/** Gives video without sound a first silent frame, and one at its end when that is far behind. */
function ensureAudioFrame(
  logger: Logger,
  audioTrack: AudioTrack,
  videoTrack: VideoTrack,
  codec: string | undefined,
  flush: boolean,
): void {
  const { samples, inputTimescale } = videoTrack;
  const first = samples.at(0);
  const last = samples.at(-1);
  if (!first || !last || keepsGaps(audioTrack, videoTrack)) return;
  const fillAt = (time: number, originTime: number) =>
    fillAACFrameByCount(
      logger,
      audioTrack,
      time / inputTimescale,
      1,
      originTime / inputTimescale,
      codec,
    );

  const isSilent = audioTrack.samples.length === 0;
  if (isSilent) {
    logger.i(
      TAG,
      `fill audio before remux frame @${first.dts / inputTimescale}. ` +
        `audio sample num:${audioTrack.samples.length} video sample num:${samples.length}`,
    );
    // That of software-decoded video may be decoded before the output begins.
    if (videoTrack.outputRaw) fillAt(first.pts, first.originPTS);
    else fillAt(first.dts, first.originDTS);
  }
  // Software-decoded pictures that didn't wait for sound are not to wait for the next ones either.
  if (!flush && !(isSilent && videoTrack.outputRaw)) return;
  const lastAudio = audioTrack.samples.at(-1);
  const heardUntil = lastAudio
    ? lastAudio.dts / audioTrack.inputTimescale
    : first.dts / inputTimescale;
  const silence = last.dts / inputTimescale - heardUntil;
  if (silence > MAX_SILENT_TAIL) {
    logger.i(TAG, `fill audio @end:${last.dts / inputTimescale}. diff:${silence}`);
    fillAt(last.dts, last.originDTS);
  }
}

/** Puts a silent frame where the video starts; the remuxer fills what remains up to the sound. */
function alignStartByVideo(logger: Logger, audioTrack: AudioTrack, videoTrack: VideoTrack): void {
  const firstVideo = videoTrack.samples.at(0);
  const firstAudio = audioTrack.samples.at(0);
  if (!firstVideo || !firstAudio || !audioTrack.active) return;
  if (keepsGaps(audioTrack, videoTrack)) return;
  const toAudio = audioTrack.inputTimescale / videoTrack.inputTimescale;
  const start = firstVideo.pts * toAudio;
  const gap = firstAudio.pts - start;
  const silence = silenceOf(audioTrack);
  if (!silence) return;
  const { unit, length } = silence;
  const duration = (length * audioTrack.inputTimescale) / audioTrack.samplerate;
  if (!(gap >= duration)) return;
  logger.i(TAG, `align start by video. fill audio ${start}. gap:${gap}`);
  audioTrack.samples.unshift(fillSample(unit, start, firstVideo.originDTS * toAudio, duration));
  audioTrack.fillDuration += duration;
}

/**
 * Lets the sound under software-decoded video reach as far as the video does. The output timeline begins
 * at `initPTS` of the source.
 */
function alignEndByRemuxer(
  logger: Logger,
  audioTrack: AudioTrack,
  videoTrack: VideoTrack,
  remuxer: Pick<SampleRemuxer, "getLastPTS">,
  initPTS = 0,
): void {
  if (!videoTrack.outputRaw) return;
  const { audio, video } = remuxer.getLastPTS();
  if (audio === undefined || video === undefined || audio >= video) return;
  const silence = silenceOf(audioTrack);
  if (!silence) return;
  logger.i(TAG, `raw audio end: ${audio} video end: ${video} fill audio.`);
  const frame = silence.length / audioTrack.samplerate;
  const count = Math.ceil((video - audio) / frame);
  fillAACFrameByCount(logger, audioTrack, initPTS + audio + frame, count);
}

/** Silent AAC frames where a source gives no sound. */
export const AudioHelper = {
  initAudioForFillSilent,
  fillAACFrameByCount,
  ensureAudioFrame,
  alignStartByVideo,
  alignEndByRemuxer,
};
