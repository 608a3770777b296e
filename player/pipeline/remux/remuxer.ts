import type { Logger } from "#logging";
import {
  CodecType,
  type EngineEmitter,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  RawDataType,
  raiseError,
} from "#player/base";
import type { SampleRemuxer, TrackTimes } from "../contracts.ts";
import type {
  AudioSegment,
  MediaSegment,
  ParsingInitSegmentPayload,
  PipelineEvents,
  RemuxedTrackInfo,
  VideoSegment,
  VideoTrackMetadata,
} from "../records/payloads.ts";
import type { AudioSample, VideoSample } from "../records/samples.ts";
import type { RemuxConfig, TransmuxData, TypeSupported } from "../records/settings.ts";
import type { AudioTrack, VideoTrack } from "../records/tracks.ts";
import { writeAudioSegment } from "./audio-segment.ts";
import { type BrowserNeeds, findBrowserNeeds } from "./browser-needs.ts";
import { AudioHelper } from "./fill/audio-helper.ts";
import { type FillTiming, FillVideo } from "./fill/fill-video.ts";
import { Mp4Writer } from "./mp4-writer.ts";
import { collectSideData, newVideoSideData } from "./side-data.ts";
import { type Timeline, toOutputTime } from "./timeline.ts";
import { describeAudio, describeVideo } from "./track-info.ts";
import { writeVideoSegment } from "./video-segment.ts";

const TAG = "remuxer";
/** Seconds of sound after which a source without pictures gets black ones. */
const MIN_SOUND_FOR_FILL = 1;
/** Seconds between two pictures. */
const CLOCK_JUMP = 100;

/** Where one call of `remux` puts its samples, as the demuxer knows it. */
interface Placement {
  /** Seconds on the output timeline. */
  timeOffset: number;
  contiguous: boolean;
  accurateTimeOffset: boolean;
  flush: boolean;
  /** Seconds that the pictures fill. */
  pictureSpan: number;
}

/**
 * Turns the samples of the two tracks into what the page consumes: descriptions of the tracks,
 * segments of fragmented MP4, and raw access units for software decoding. Keeps the output
 * timeline, on which segments follow each other without gap or overlap whatever the source does.
 */
export class Remuxer implements SampleRemuxer {
  private readonly browser: BrowserNeeds;
  private readonly timeline: Timeline = { lastPTS: {} };
  /** The results belong to this load. */
  private extra: TransmuxData | undefined;

  /** What was described since the last reset. */
  private isDescribed = { audio: false, video: false };
  /** Written in front of the next segment of their kind. */
  private pendingInit: { audio?: Uint8Array; video?: Uint8Array } = {};
  private pssh: Uint8Array[] = [];
  private lastVideoCodec = "";
  /** The element has a buffer for pictures since, and waits whenever that has none. */
  private hasPutOutVideo = false;
  /** The last video segment was one of black pictures. */
  private isFillingVideo = false;

  private lastVideoTrack: VideoTrack | undefined;
  private lastAudioTrack: AudioTrack | undefined;
  /** The last video sample waits for its successor, which says how long it lasts. */
  private heldSample: VideoSample | undefined;
  private prevSampleDuration: number | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly emitter: EngineEmitter<PipelineEvents>,
    private readonly config: RemuxConfig,
    private readonly typeSupported: TypeSupported,
    vendor: string,
  ) {
    this.browser = findBrowserNeeds(vendor);
    const { safari, forceFirstIDR, forceDTSPositive } = this.browser;
    logger.i(
      TAG,
      `constructor safari: ${safari}, forceFirstIDR: ${forceFirstIDR} ` +
        `forceDTSPositive: ${forceDTSPositive}`,
    );
  }

  get iSGenerated(): boolean {
    return this.isDescribed.audio || this.isDescribed.video;
  }

  getLastDTS(): TrackTimes {
    return { video: this.timeline.nextVideoDTS, audio: this.timeline.nextAudioPTS };
  }

  getLastPTS(): TrackTimes {
    return this.timeline.lastPTS;
  }

  resetTimeStamp(time?: number): void {
    this.logger.i(TAG, "reset timestamp");
    this.timeline.initPTS = time;
    this.timeline.initDTS = time;
  }

  resetInitSegment(extra: TransmuxData): void {
    this.logger.i(TAG, "reset init segment.");
    this.extra = extra;
    this.isDescribed = { audio: false, video: false };
    this.pendingInit = {};
    this.pssh = [];
    this.lastVideoCodec = "";
    this.isFillingVideo = false;
    this.heldSample = undefined;
    this.prevSampleDuration = undefined;
  }

  destroy(): void {}

  computeInitPTSDTS(
    timeOffset: number,
    audioSample?: Pick<AudioSample, "pts">,
    videoSample?: Pick<VideoSample, "pts" | "dts">,
    audioTimescale = 1,
    videoTimescale = 1,
  ): { initPTS: number; initDTS: number } {
    let initPTS = Number.POSITIVE_INFINITY;
    let initDTS = Number.POSITIVE_INFINITY;
    if (audioSample) {
      initPTS = audioSample.pts / audioTimescale - timeOffset;
      initDTS = initPTS;
    }
    if (videoSample) {
      initPTS = Math.min(initPTS, videoSample.pts / videoTimescale - timeOffset);
      initDTS = Math.min(initDTS, videoSample.dts / videoTimescale - timeOffset);
    }
    return { initPTS, initDTS };
  }

  remux(
    audioTrack: AudioTrack,
    videoTrack: VideoTrack,
    timeOffset: number,
    contiguous: boolean,
    accurateTimeOffset: boolean,
    flush = false,
    pssh?: Uint8Array[],
  ): void {
    const pictureSpan = measurePictures(videoTrack);
    const placement = { timeOffset, contiguous, accurateTimeOffset, flush, pictureSpan };
    if (pssh) this.pssh = pssh;
    this.lastVideoTrack = videoTrack;
    this.lastAudioTrack = audioTrack;
    if (!contiguous) this.forgetEnds();
    if (videoTrack.active && !videoTrack.outputRaw) this.holdLastSample(videoTrack, placement);
    if (audioTrack.active) {
      const codec = this.extra?.audioCodec;
      AudioHelper.ensureAudioFrame(this.logger, audioTrack, videoTrack, codec, flush);
    }

    let rawInfo: RemuxedTrackInfo<VideoTrackMetadata> | undefined;
    let rawSamples: VideoSample[] = [];
    let fillTrack: VideoTrack | undefined;
    if (videoTrack.active) {
      if (!this.isDescribed.video && videoTrack.outputRaw) rawInfo = describeVideo(videoTrack);
      if (!contiguous) AudioHelper.alignStartByVideo(this.logger, audioTrack, videoTrack);
      if (videoTrack.outputRaw && videoTrack.samples.length > 0) {
        rawSamples = videoTrack.samples;
        videoTrack.samples = [];
        videoTrack.mp4Samples = [];
      }
      fillTrack = this.fillVideo(audioTrack, videoTrack, placement, rawSamples);
    }
    const outputVideo = fillTrack ?? videoTrack;
    this.lastVideoCodec = outputVideo.codec;

    if (this.isFillingVideo && !fillTrack && outputVideo.samples.length > 0) {
      this.isFillingVideo = false;
      this.isDescribed.video = false;
    }
    const videoSamples = rawSamples.length > 0 ? rawSamples : outputVideo.samples;
    const isFill = fillTrack !== undefined;
    this.describeNewTracks(audioTrack, outputVideo, videoSamples, timeOffset, isFill, rawInfo);
    const firstVideo = outputVideo.samples.at(0);
    if (!contiguous && this.browser.safari && firstVideo) firstVideo.pts = firstVideo.dts;
    if (!this.iSGenerated) return;

    this.putOutSegments(audioTrack, outputVideo, placement);
    if (fillTrack) this.isFillingVideo = true;
    if (rawSamples.length > 0) this.putOutRaw(videoTrack, rawSamples, timeOffset);
  }

  flush(emit = true): VideoSegment | undefined {
    this.logger.i(TAG, "flush ", this.heldSample !== undefined);
    const track = this.lastVideoTrack;
    if (!this.heldSample || !track) return undefined;
    const waiting = track.samples;
    track.samples = [this.heldSample];
    this.heldSample = undefined;
    const segment = this.writeVideo(track, this.timeline.nextVideoDTS ?? 0, {
      contiguous: true,
      accurateTimeOffset: false,
      flush: true,
    });
    track.samples = waiting;
    if (segment && emit) this.emitSegments([segment]);
    return segment;
  }

  /**
   * The source has no more. Software-decoded pictures are shown as long as there is sound, which may have
   * ended before them.
   */
  end(): void {
    const { extra, isDescribed, lastAudioTrack: audio, lastVideoTrack: video } = this;
    if (!audio || !video || !isDescribed.audio || extra?.disableFillSlientForRaw) return;
    const waiting = audio.samples;
    audio.samples = [];
    AudioHelper.alignEndByRemuxer(this.logger, audio, video, this, this.timeline.initPTS);
    const placement = { contiguous: true, accurateTimeOffset: false, pictureSpan: 0 };
    const segment = this.writeAudio(audio, 0, placement);
    audio.samples = waiting;
    if (segment) this.emitSegments([segment]);
  }

  private forgetEnds(): void {
    const { timeline } = this;
    timeline.nextVideoDTS = undefined;
    timeline.nextAudioPTS = undefined;
    timeline.lastPTS.video = undefined;
    timeline.lastPTS.audio = undefined;
  }

  private holdLastSample(track: VideoTrack, { contiguous, flush }: Placement): void {
    const { samples } = track;
    if (this.heldSample && contiguous) samples.unshift(this.heldSample);
    this.heldSample = undefined;
    if (this.config.gopRemux || flush || samples.length < 2) return;
    this.heldSample = samples.pop();
    const before = samples.at(-1);
    if (this.heldSample && before) {
      // The MPEG clock may run over between the two.
      const distance = this.heldSample.dts - before.dts;
      this.prevSampleDuration = toOutputTime(distance, 0, track.inputTimescale, 0);
    }
  }

  /** Black video where the media-source buffer would get no picture; nothing when it needs none. */
  private fillVideo(
    audioTrack: AudioTrack,
    videoTrack: VideoTrack,
    { contiguous, flush }: Placement,
    rawSamples: VideoSample[],
  ): VideoTrack | undefined {
    if (rawSamples.length > 0) {
      if (!this.config.ensureVideo && !this.hasPutOutVideo) return undefined;
      const { inputTimescale } = videoTrack;
      // The sound may be a stream of its own.
      const timing = this.extra?.disableFillSlientForRaw
        ? { inputTimescale, samples: rawSamples }
        : audioTrack;
      return this.makeFillTrack(timing, videoTrack, "fill black video. raw output.");
    }
    if (audioTrack.samples.length === 0 || !audioTrack.samplerate) return undefined;
    const hasVideo = videoTrack.outputRaw || videoTrack.samples.length > 0;
    if (hasVideo || !flush || (contiguous && !this.config.isLive)) return undefined;
    const first = audioTrack.samples[0];
    const last = audioTrack.samples[audioTrack.samples.length - 1];
    const span = (last.pts - first.pts) / audioTrack.inputTimescale;
    if (this.iSGenerated && span < MIN_SOUND_FOR_FILL) return undefined;
    return this.makeFillTrack(audioTrack, videoTrack, "fill black video, no video samples.");
  }

  private makeFillTrack(
    timing: FillTiming,
    videoTrack: VideoTrack,
    reason: string,
  ): VideoTrack | undefined {
    const copy = { ...videoTrack, codecType: CodecType.h264, samples: [], mp4Samples: [] };
    const fillTrack = FillVideo.getFillTrackBySamples(copy, timing);
    if (!fillTrack) return undefined;
    this.logger.i(TAG, reason);
    // The segment of the copy reports what was counted up to now.
    Object.assign(videoTrack, { fillDuration: 0, droppedDuration: 0, droppedFrames: 0 });
    this.isDescribed.video = fillTrack.codec === this.lastVideoCodec;
    return fillTrack;
  }

  /**
   * Describes the tracks whose first samples have come, one perhaps later than the other, and
   * prepares the bytes that go in front of their next segments.
   */
  private describeNewTracks(
    audioTrack: AudioTrack,
    videoTrack: VideoTrack,
    videoSamples: VideoSample[],
    timeOffset: number,
    isFillVideo: boolean,
    rawVideo: RemuxedTrackInfo<VideoTrackMetadata> | undefined,
  ): void {
    const { isDescribed } = this;
    const firstAudio = audioTrack.samples.at(0);
    const firstVideo = videoTrack.codec ? videoSamples.at(0) : undefined;
    const isAudioNew = firstAudio !== undefined && !isDescribed.audio;
    const isVideoNew = firstVideo !== undefined && !isDescribed.video;
    if (this.iSGenerated && !isAudioNew && !isVideoNew) return;

    const tracks: ParsingInitSegmentPayload["tracks"] = {};
    if (isAudioNew) tracks.audio = this.initialiseAudio(audioTrack);
    if (isVideoNew) {
      videoTrack.timescale = videoTrack.inputTimescale;
      if (videoTrack.duration <= 0) {
        this.logger.i(TAG, "video track duration is 0");
        videoTrack.duration = 1;
      }
      if (!videoTrack.outputRaw) {
        this.pendingInit.video = Mp4Writer.moov([videoTrack], this.pssh);
        tracks.video = describeVideo(videoTrack);
        tracks.video.metadata.isFillVideo = isFillVideo;
        this.hasPutOutVideo = true;
      }
    } else if (videoTrack.codec && !videoTrack.active) {
      tracks.video = { ...describeVideo(videoTrack), active: false };
      tracks.video.metadata.isFillVideo = isFillVideo;
    }
    if (rawVideo) tracks.rawVideo = rawVideo;

    if (Object.keys(tracks).length === 0) {
      const reason = "no audio/video samples found";
      raiseError(this.emitter, ErrorTypes.MUX_ERROR, ErrorDetails.PARSING_ERROR, reason, {
        fatal: false,
      });
      return;
    }
    if (this.timeline.initPTS === undefined && (firstAudio || firstVideo)) {
      const { initPTS, initDTS } = this.computeInitPTSDTS(
        timeOffset,
        firstAudio,
        firstVideo?.lead ?? firstVideo,
        audioTrack.inputTimescale,
        videoTrack.inputTimescale,
      );
      this.timeline.initPTS = initPTS;
      this.timeline.initDTS = initDTS;
      this.logger.i(TAG, `init pts:${initPTS} dts:${initDTS} offset:${timeOffset}`);
    }
    isDescribed.audio ||= isAudioNew;
    isDescribed.video ||= isVideoNew;
    this.emitter.emit(KEvents.PARSING_INIT_SEGMENT, { tracks });
  }

  private initialiseAudio(track: AudioTrack) {
    track.timescale = track.samplerate;
    this.logger.v(TAG, `audio sampling rate : ${track.samplerate}`);
    if (this.isBareMpeg(track)) return describeAudio(track, "audio/mpeg", "");
    if (track.codecType === CodecType.mp3 && this.typeSupported.mp3) track.codec = "mp3";
    if (track.codecType === CodecType.opus) track.codec = "opus";
    const duration = (track.duration / track.inputTimescale) * track.timescale;
    this.pendingInit.audio = Mp4Writer.moov([{ ...track, duration }], this.pssh);
    return describeAudio(track, "audio/mp4", track.codec);
  }

  private isBareMpeg({ codecType }: AudioTrack): boolean {
    return codecType === CodecType.mp3 && this.typeSupported.mpeg === true;
  }

  private putOutSegments(
    audioTrack: AudioTrack,
    videoTrack: VideoTrack,
    placement: Placement,
  ): void {
    const offsets = startOffsets(audioTrack, videoTrack, placement);
    const audio = this.writeAudio(audioTrack, offsets.audio, placement);
    const video = this.writeVideo(videoTrack, offsets.video, placement);
    const segments = [audio, video].filter((segment) => segment !== undefined);
    if (segments.length > 0) this.emitSegments(segments);
  }

  private emitSegments(segments: MediaSegment[]): void {
    this.emitter.emit(KEvents.PARSING_DATA, { segments, extra: this.extra });
  }

  private writeAudio(
    track: AudioTrack,
    offset: number,
    { contiguous, accurateTimeOffset, pictureSpan }: Omit<Placement, "timeOffset" | "flush">,
  ): AudioSegment | undefined {
    const segment = writeAudioSegment(this.logger, this.timeline, {
      track,
      offset,
      contiguous,
      accurateTimeOffset,
      maxFramesDrift: this.config.maxAudioFramesDrift,
      pictureSpan,
      pacesPictures: this.lastVideoTrack?.outputRaw === true,
      bareMpeg: this.isBareMpeg(track),
      init: this.pendingInit.audio,
    });
    if (segment) this.pendingInit.audio = undefined;
    return segment;
  }

  private writeVideo(
    track: VideoTrack,
    offset: number,
    { contiguous, accurateTimeOffset, flush }: Omit<Placement, "timeOffset" | "pictureSpan">,
  ): VideoSegment | undefined {
    const segment = writeVideoSegment(this.logger, this.timeline, this.browser, {
      track,
      offset,
      contiguous,
      accurateTimeOffset,
      flush,
      lastDuration: this.prevSampleDuration,
      init: this.pendingInit.video,
    });
    if (segment) this.pendingInit.video = undefined;
    // Fill video is written from a copy of the track.
    if (this.lastVideoTrack) this.lastVideoTrack.sequenceNumber = track.sequenceNumber;
    return segment;
  }

  /** Turns the times of the samples into seconds, in place, and hands them on. */
  private putOutRaw(track: VideoTrack, samples: VideoSample[], timeOffset: number): void {
    const { inputTimescale, colorInfo, rotation, fps, sar } = track;
    const { initPTS = 0, lastPTS } = this.timeline;
    const sideData = newVideoSideData();
    const reference = (lastPTS.video ?? timeOffset) * inputTimescale;
    let last = Number.NEGATIVE_INFINITY;
    for (const sample of samples) {
      sample.dts = toOutputTime(sample.dts, initPTS, inputTimescale, reference) / inputTimescale;
      sample.cts /= inputTimescale;
      sample.pts = sample.dts + sample.cts;
      sample.originDTS /= inputTimescale;
      sample.originPTS /= inputTimescale;
      last = Math.max(last, sample.pts);
      collectSideData(sample, 1, sideData);
    }
    lastPTS.video = last;
    this.emitter.emit(KEvents.RAW_DATA, {
      type: RawDataType.videoFrame,
      samples,
      extra: this.extra,
      ...sideData,
      mediaInfo: { colorInfo, rotation, fps, sar },
    });
  }
}

/** In seconds. Where the source's clock jumps there are none. */
function measurePictures({ samples, inputTimescale }: VideoTrack): number {
  let span = 0;
  for (let i = 1; i < samples.length; i++) {
    const distance = (samples[i].dts - samples[i - 1].dts) / inputTimescale;
    if (distance > 0 && distance < CLOCK_JUMP) span += distance;
  }
  return span;
}

/**
 * Where sound and pictures of one batch begin, in seconds on the output timeline. Whichever comes
 * later begins as much later there.
 */
function startOffsets(
  audioTrack: AudioTrack,
  videoTrack: VideoTrack,
  { timeOffset, contiguous, accurateTimeOffset }: Placement,
): { audio: number; video: number } {
  const firstAudio = audioTrack.samples.at(0);
  const firstVideo = videoTrack.samples.at(0);
  if (!firstAudio || !firstVideo) return { audio: timeOffset, video: timeOffset };
  const audioStart = firstAudio.pts / audioTrack.inputTimescale;
  const videoLead = audioStart - firstVideo.pts / videoTrack.inputTimescale;
  if (!contiguous && accurateTimeOffset && videoLead < 0) {
    firstVideo.pts = audioStart * videoTrack.inputTimescale;
    firstVideo.dts = firstVideo.pts - firstVideo.cts;
    return { audio: timeOffset, video: timeOffset };
  }
  return {
    audio: timeOffset + Math.max(0, videoLead),
    video: timeOffset + Math.max(0, -videoLead),
  };
}
