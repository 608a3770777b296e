import type { Logger } from "#logging";
import {
  ChunkQueue,
  type DemuxerType,
  EngineConstants,
  type EngineEmitter,
  ErrorDetails,
  ErrorTypes,
  failureMessage,
  KEvents,
  raiseError,
} from "#player/base";
import { SAMPLES_PER_FRAME } from "../../codecs/aac/object-types.ts";
import type { Demuxer, SampleRemuxer } from "../../contracts.ts";
import type { PipelineEvents } from "../../records/payloads.ts";
import type { AudioSample, PictureTime, VideoSample } from "../../records/samples.ts";
import type { RemuxConfig, TransmuxData, TypeSupported } from "../../records/settings.ts";
import {
  type AudioTrack,
  createAudioTrack,
  createVideoTrack,
  type VideoTrack,
} from "../../records/tracks.ts";
import { findBrowserNeeds } from "../../remux/browser-needs.ts";
import { AudioHelper } from "../../remux/fill/audio-helper.ts";
import { SilentAudioFiller } from "../../remux/fill/silent-audio-filler.ts";
import { NalInspector } from "./nal-inspector.ts";

const TAG = "base-demuxer";

/** Fewer video samples than this wait for more. */
const MIN_VIDEO_SAMPLES = 3;
/** Seconds between the ends of the two tracks' output after which one no longer waits. */
const MAX_TRACK_DISTANCE = 5;

/** Where the first push of a batch of samples belongs. */
export interface RemuxParams {
  timeOffset: number;
  contiguous: boolean;
  accurateTimeOffset: boolean;
}

/**
 * What all demuxers share: the two tracks that they fill, which tracks take part, which samples
 * are left out, and when enough is collected for the remuxer.
 */
export abstract class BaseDemuxer implements Demuxer {
  protected videoTrack: VideoTrack;
  protected audioTrack: AudioTrack;
  /** Decode times seen last; kept by the demuxers that need them. */
  protected lastVideoDts: number | undefined;
  protected lastAudioDts: number | undefined;
  /** For demuxers that wait for more bytes. */
  protected readonly queue = new ChunkQueue();
  protected readonly nalInspector: NalInspector;
  /** Of the last reset. */
  protected transmuxData: TransmuxData | undefined;
  /** Whole groups of pictures are waited for. */
  protected gopHold: boolean;
  /** No batch went to the remuxer since the last reset. */
  firstRemux = true;
  /** Of the first append since the last remux. */
  protected pendingRemuxParams: RemuxParams | undefined;
  /** Sequence number of the fragment that is being read. */
  protected fragSn: number | undefined;
  /** `originPTS` of the last key sample. */
  protected lastKeyPts: number | undefined;
  /** The first picture since the last reset, if it isn't a key picture. */
  private lead: PictureTime | undefined;
  /** Seconds. */
  protected sourceDuration = Number.POSITIVE_INFINITY;
  protected readonly appleBrowser: boolean;
  /** Bytes of the samples in the video track. */
  private gatheredSize = 0;
  protected silentFiller: SilentAudioFiller | undefined;
  /** In the place of the source's sound while it is silent under software-decoded video. */
  private silentTrack: AudioTrack | undefined;

  /** What the batches' first event calls the source. */
  protected abstract readonly demuxerType: DemuxerType;

  constructor(
    protected readonly logger: Logger,
    protected readonly emitter: EngineEmitter<PipelineEvents>,
    protected readonly remuxer: SampleRemuxer,
    protected readonly config: RemuxConfig,
    protected readonly typeSupported: TypeSupported,
    vendor = "",
  ) {
    logger.i(TAG, "constructor", config);
    this.appleBrowser = findBrowserNeeds(vendor).safari;
    this.nalInspector = new NalInspector(logger, config, TAG);
    this.gopHold = config.gopRemux === true;
    this.videoTrack = createVideoTrack(this.sourceDuration);
    this.audioTrack = createAudioTrack(this.sourceDuration);
  }

  append(
    data: Uint8Array,
    timeOffset: number,
    contiguous: boolean,
    accurateTimeOffset: boolean,
    fragEnd = false,
    fragSn?: number,
  ): void {
    const place = { timeOffset, contiguous, accurateTimeOffset };
    this.pendingRemuxParams ??= place;
    this.fragSn = fragSn;
    this.take(data, fragEnd, place);
  }

  /** Reads the next bytes, which belong there. */
  protected abstract take(data: Uint8Array, fragEnd: boolean, place: RemuxParams): void;

  resetInitSegment(transmuxData: TransmuxData, _initSegment?: Uint8Array | null): void {
    this.logger.i(TAG, "reset init", transmuxData);
    this.transmuxData = transmuxData;
    const { videoWanted, audioWanted } = this;
    if (videoWanted !== undefined) this.videoTrack.active = videoWanted;
    if (audioWanted !== undefined) this.audioTrack.active = audioWanted;
    this.lastAudioDts = undefined;
    this.lastVideoDts = undefined;
    this.videoTrack.samples = [];
    this.audioTrack.samples = [];
    this.restartSilence();
    this.firstRemux = true;
    this.pendingRemuxParams = undefined;
    this.lastKeyPts = undefined;
    this.lead = undefined;
    this.fragSn = undefined;
    this.queue.clear();
    this.gopHold = this.config.gopRemux === true && videoWanted !== false;
  }

  resetTimeStamp(): void {}

  updateConfig(config: Partial<RemuxConfig>): void {
    Object.assign(this.config, config);
  }

  flush(): void {
    this.logger.i(TAG, "flush");
    this.remuxTracks(true);
    this.pendingRemuxParams = undefined;
  }

  destroy(): void {
    this.logger.i(TAG, "destroy");
    this.queue.clear();
  }

  /** Nothing while that is not known, which counts as wanted. */
  protected get videoWanted(): boolean | undefined {
    return this.config.videoEnabled === false ? false : this.transmuxData?.hasVideo;
  }

  protected get audioWanted(): boolean | undefined {
    return this.config.audioEnabled === false ? false : this.transmuxData?.hasAudio;
  }

  /** New records, for a source whose duration or timescale became known. */
  protected initTracks(
    seconds = Number.POSITIVE_INFINITY,
    timescale: number = EngineConstants.DEFAULT_TIMESCALE,
  ): void {
    this.videoTrack = createVideoTrack(seconds * timescale, timescale);
    this.audioTrack = createAudioTrack(seconds * timescale, timescale);
  }

  /**
   * Gives the collected samples to the remuxer if they are enough. `flush`: no more follow for now.
   * `pssh` are the payloads of an encrypted MP4's pssh boxes.
   */
  protected remuxTracks(flush: boolean, pssh?: Uint8Array[]): void {
    const { videoTrack } = this;
    if (!this.checkTracks(this.audioTrack, videoTrack)) return;
    const audioTrack = this.chooseSound();
    this.fillSilentAudio(audioTrack, videoTrack);
    if (!this.shouldRemux(audioTrack, videoTrack, flush)) return;
    this.callRemuxer(audioTrack, videoTrack, flush, this.demuxerType, pssh);
  }

  protected checkTracks(audio: AudioTrack, video: VideoTrack): boolean {
    if (video.outputRaw || video.active || audio.active) return true;
    const { videoEnabled, audioEnabled } = this.config;
    this.emitError(
      ErrorTypes.MEDIA_ERROR,
      ErrorDetails.NO_TRACKS_AVAILABLE,
      `no tracks available. config V: ${videoEnabled} A: ${audioEnabled}`,
    );
    return false;
  }

  /**
   * The source's sound, or silence under software-decoded video that has none. This has a track of its own:
   * what is known of sound that isn't played describes no silence.
   */
  private chooseSound(): AudioTrack {
    const { audioTrack, videoTrack } = this;
    const isSilent = this.needsSilence(audioTrack, videoTrack);
    if (isSilent !== (this.silentTrack !== undefined)) {
      this.renewInitSegment();
      this.silentTrack = isSilent ? createAudioTrack(Number.POSITIVE_INFINITY) : undefined;
    }
    return this.silentTrack ?? audioTrack;
  }

  /** Software-decoded video is paced by the sound. */
  private needsSilence(audio: AudioTrack, video: VideoTrack): boolean {
    return !this.transmuxData?.disableFillSlientForRaw && video.outputRaw === true && !audio.active;
  }

  protected fillSilentAudio(audio: AudioTrack, video: VideoTrack): void {
    if (this.needsSilence(audio, video)) this.addSilence(audio, video);
  }

  protected addSilence(audio: AudioTrack, video: VideoTrack): void {
    AudioHelper.initAudioForFillSilent(this.logger, audio, this.transmuxData?.audioCodec);
    this.silentFiller ??= new SilentAudioFiller(this.logger);
    this.silentFiller.update(audio, video);
  }

  /** The next pictures needn't follow those that the silence has reached. */
  protected restartSilence(): void {
    this.silentTrack = undefined;
    this.silentFiller?.reset();
  }

  protected shouldRemux(audio: AudioTrack, video: VideoTrack, flush: boolean): boolean {
    if (audio.samples.length === 0 && video.samples.length === 0) {
      if (flush) this.remuxer.flush();
      return false;
    }
    if (flush) return true;
    const isShortOfSamples =
      (audio.active && audio.samples.length === 0) ||
      (video.active && video.samples.length < MIN_VIDEO_SAMPLES);
    if (isShortOfSamples) return this.shouldRemuxOneTrack(audio, video);

    const { minRemuxSec = 0 } = this.config;
    if (minRemuxSec > 0 && !this.gopHold) {
      if (this.spanSec(video) < minRemuxSec && this.spanSec(audio) < minRemuxSec) return false;
    }
    // Safari needs to know how far the first pictures are apart.
    if (this.appleBrowser && this.firstRemux) return video.samples.some(({ dts }) => dts > 0);
    return true;
  }

  /** One track has nothing to put out: whether the other has waited for it long enough. */
  private shouldRemuxOneTrack(audio: AudioTrack, video: VideoTrack): boolean {
    const { enableRemuxBufferSecLimit, maxRemuxBufferSec, isLive } = this.config;
    const counts = `insufficient frame a: ${audio.samples.length} v: ${video.samples.length}`;
    if (!enableRemuxBufferSecLimit) {
      const last = this.remuxer.getLastDTS();
      if (last.video === undefined || last.audio === undefined) return false;
      const distance = last.video - last.audio;
      if (Math.abs(distance) <= MAX_TRACK_DISTANCE) return false;
      this.logger.i(TAG, `${counts} remuxer diff: ${distance} > ${MAX_TRACK_DISTANCE} remux now.`);
      return true;
    }

    const audioSec = audio.active && audio.configParsed ? this.audioSpanSec(audio) : 0;
    const videoSec = video.active && video.decConf ? this.spanSec(video) : 0;
    if (audioSec > maxRemuxBufferSec) {
      this.logger.i(TAG, `${counts} audio remux sec > ${maxRemuxBufferSec}, remux now.`);
      this.remuxTracks(true);
      return false;
    }
    const keys = isLive ? video.samples.filter(({ key }) => key).length : 0;
    if (videoSec > maxRemuxBufferSec || keys > 1) {
      this.logger.i(TAG, `${counts} video remux sec: ${videoSec} key: ${keys}, remux now.`);
      this.remuxTracks(true);
    }
    return false;
  }

  protected callRemuxer(
    audio: AudioTrack,
    video: VideoTrack,
    flush: boolean,
    type: DemuxerType,
    pssh?: Uint8Array[],
  ): void {
    if (this.firstRemux) {
      this.firstRemux = false;
      this.emitter.emit(KEvents.MEDIA_DEMUX, { type });
    }
    const {
      timeOffset = 0,
      contiguous = true,
      accurateTimeOffset = false,
    } = this.pendingRemuxParams ?? {};
    try {
      this.remuxer.remux(audio, video, timeOffset, contiguous, accurateTimeOffset, flush, pssh);
      this.pendingRemuxParams = undefined;
    } catch (failure) {
      this.logger.e(TAG, failure);
      this.emitError(ErrorTypes.MUX_ERROR, ErrorDetails.REMUX_ERROR, failureMessage(failure));
    }
  }

  protected emitError(type: ErrorTypes, details: ErrorDetails, reason: string, fatal = true): void {
    raiseError(this.emitter, type, details, reason, { fatal });
  }

  protected emitParsingError(reason: string, fatal = true): void {
    this.emitError(ErrorTypes.MUX_ERROR, ErrorDetails.PARSING_ERROR, reason, fatal);
  }

  /** The next samples are described anew: a track changed in the middle of the source. */
  protected renewInitSegment(): void {
    const { remuxer, transmuxData } = this;
    if (remuxer.iSGenerated && transmuxData) remuxer.resetInitSegment(transmuxData);
  }

  /** Adds a sample to the video track, unless it is to be left out. */
  protected pushVideoSample(sample: VideoSample): void {
    if (!sample.key) this.noteLead(sample);
    else {
      const { lead, videoTrack } = this;
      if (lead && this.lastKeyPts === undefined)
        sample.lead = { ...lead, sec: (sample.pts - lead.pts) / videoTrack.inputTimescale };
      this.lastKeyPts = sample.originPTS;
    }
    sample.keyframePTS = this.lastKeyPts;
    if (!this.acceptVideoSample(sample)) return;
    const { samples } = this.videoTrack;
    if (samples.length === 0) this.gatheredSize = 0;
    samples.push(sample);
    this.gatheredSize += sample.size;
  }

  /** A picture has come that may lack the key picture before it. */
  protected noteLead({ dts, pts }: PictureTime): void {
    if (this.lastKeyPts === undefined) this.lead ??= { dts, pts };
  }

  /** All of a fragment has been read. */
  protected emitParsed(): void {
    const lacksKey = this.lead !== undefined && this.lastKeyPts === undefined;
    const payload = { extra: this.transmuxData, ...(lacksKey && { lacksKey }) };
    this.emitter.emit(KEvents.PARSED_DATA, payload);
  }

  /** Whether so much video waits that it must be put out, whatever else is missing. */
  protected get isVideoFull(): boolean {
    const isFull = this.gatheredSize > EngineConstants.MAX_REMUX_BUFFER_BYTES;
    return isFull && this.videoTrack.samples.length > 0;
  }

  protected acceptVideoSample(sample: VideoSample): boolean {
    const { pushVSampleMode, dropVideo = [] } = this.transmuxData ?? {};
    if (pushVSampleMode === "disableAll") return false;
    if (sample.key) return true;
    if (pushVSampleMode === "keyframesOnly") return false;

    const { videoTrack: track, fragSn } = this;
    const drop = dropVideo.find(
      (group) =>
        sample.keyframePTS === Math.round(group.keyframePTS * track.inputTimescale) &&
        (group.fragSn === undefined || group.fragSn === fragSn),
    );
    if (!drop) return true;
    const pts = sample.originPTS / track.inputTimescale;
    this.logger.i(TAG, `drop sample pts: ${pts} frag sn: ${drop.fragSn}`);
    track.droppedFrames++;
    track.droppedDuration += sample.duration || track.sampleDuration;
    return false;
  }

  /** Seconds of AAC in the track. */
  protected audioSpanSec({ samples, samplerate }: AudioTrack): number {
    return samples.length === 0 ? 0 : (samples.length * SAMPLES_PER_FRAME) / samplerate;
  }

  /** Seconds from the first to the last sample. */
  protected spanSec(track: {
    samples: readonly (AudioSample | VideoSample)[];
    inputTimescale: number;
  }): number {
    const first = track.samples.at(0);
    const last = track.samples.at(-1);
    return first && last ? (last.dts - first.dts) / track.inputTimescale : 0;
  }
}
