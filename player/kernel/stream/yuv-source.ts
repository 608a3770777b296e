/*
 * Turns received bytes into raw pictures with computed times and hands them, together with
 * generated silence, to a remuxer. Each part goes through take, which reads the parameters once,
 * queues the bytes, cuts as many whole pictures as there are and then calls putOut. Times come
 * from counting: begin derives the first picture's number from the fragment's start, and every cut
 * adds one. A reset empties the queue and both tracks, so that the next part begins anew. When the
 * length of the file is unknown, the duration stays 0 until the last part, and the frame list is
 * sent piece by piece.
 */
import type { Logger } from "#logging";
import {
  ChunkQueue,
  CodecType,
  ColorPrimaries,
  ColorRange,
  ColorSpace,
  ColorTransferCharacteristic,
  Decoder,
  DemuxerType,
  ErrorDetails,
  ErrorTypes,
  failureMessage,
  KEvents,
  PixelFormat,
  raiseError,
  type StreamType,
  VideoRendererType,
} from "#player/base";
import {
  AudioHelper,
  type AudioTrack,
  createAudioTrack,
  createVideoTrack,
  Remuxer,
  SilentAudioFiller,
  type VideoFrameInfo,
  type VideoTrack,
  type YuvPlane,
} from "#player/pipeline";
import type { KernelBus } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import type { YuvParams } from "../context/yuv-params.ts";
import { MediaCapabilities } from "../source/capabilities.ts";
import { ArrivalMeter } from "./arrival-meter.ts";
import type { Feeder, ReceivedPart } from "./feeder.ts";

const TAG = "yuv";

const chromaNames = {
  [PixelFormat.AV_PIX_FMT_MONO]: "mono",
  [PixelFormat.AV_PIX_FMT_YUV420P]: "4:2:0",
  [PixelFormat.AV_PIX_FMT_YUV422P]: "4:2:2",
  [PixelFormat.AV_PIX_FMT_YUV444P]: "4:4:4",
};

/** What pictures of more than 8 bits are taken for. */
const highRange = {
  colorRange: ColorRange.AVCOL_RANGE_JPEG,
  colourPrimaries: ColorPrimaries.AVCOL_PRI_BT2020,
  transferCharacteristics: ColorTransferCharacteristic.AVCOL_TRC_SMPTE2084,
  matrixCoefficients: ColorSpace.AVCOL_SPC_BT2020_CL,
};

/**
 * Cuts a file of raw pictures, which lie back to back, and sends them to the canvas over silence. It
 * stands in the place of the pipeline.
 */
export class YuvSource implements Feeder {
  /** It knows better itself. */
  totalDuration = 0;
  private readonly evt: KernelBus;
  private readonly logger: Logger;
  private readonly arrivals: ArrivalMeter;
  /**
   * Bytes that don't yet make a whole picture wait here for the next part.
   */
  private readonly queue = new ChunkQueue();
  private readonly remuxer: Remuxer;
  private readonly silence: SilentAudioFiller;
  private readonly video: VideoTrack;
  private readonly audio: AudioTrack;
  private params: YuvParams | undefined;
  /** ms of a picture. */
  private frameDuration = 0;
  /** Seconds; 0 while the length of the file is unknown. */
  private duration = 0;
  /** Number of the next picture. */
  private nextFrame = 0;
  /**
   * Pictures cut so far; a reset doesn't set it back, as it feeds the playback quality and not the
   * timing.
   */
  private shownFrames = 0;
  /** Where the current request begins, in seconds. */
  private start = -1;
  /**
   * Whether the next output follows on the one before; begin clears it, and putOut sets it after
   * remuxing.
   */
  private isContiguous = false;
  /** Counts the jumps. */
  private resets = 0;
  private isFirstOutput = true;
  private hasEnded = false;

  constructor(
    private readonly context: KernelContext,
    readonly id: StreamType,
  ) {
    const { evt, logger, stat } = context;
    this.evt = evt;
    this.logger = logger;
    this.arrivals = new ArrivalMeter(evt);
    this.silence = new SilentAudioFiller(logger);
    const { TYPE_SUPPORTED } = MediaCapabilities;
    this.remuxer = new Remuxer(logger, evt, context.getRemuxConfig(), TYPE_SUPPORTED, "");
    this.video = Object.assign(createVideoTrack(0), {
      active: true,
      outputRaw: true,
      codec: "yuv",
    });
    this.audio = Object.assign(createAudioTrack(0), { active: true });
    // The file has no sound of its own, so the audio track is prepared for being filled with
    // silence.
    AudioHelper.initAudioForFillSilent(logger, this.audio, stat.audioCodec);
  }

  /**
   * Nothing has to be detected here: the type is announced before any byte has come, and the
   * output is switched to the canvas if there is one.
   */
  init(): void {
    this.evt.emit(KEvents.DEMUXER_DETECTED, { type: DemuxerType.YUV });
    this.context.cOutput?.updateRendererType(VideoRendererType.canvas);
  }

  onFragProgress(part: ReceivedPart): void {
    this.take(part, false);
  }

  onFragLoaded(part: ReceivedPart): void {
    this.take(part, true);
  }

  /** The next bytes begin with another picture. */
  reset(jump: boolean): void {
    this.logger.i(TAG, "reset: ", jump);
    this.hasEnded = false;
    // No fragment starts at -1, so the next part runs begin even if it starts where the last one
    // did.
    this.start = -1;
    // Lets take notice that a reset happened while it was reading the parameters.
    this.resets++;
    this.isFirstOutput = false;
    this.queue.clear();
    this.video.samples = [];
    this.audio.samples = [];
    this.silence.reset();
  }

  end(): void {
    // LOAD_END goes out once; only a reset allows another.
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.evt.emit(KEvents.LOAD_END, {});
  }

  updateConfig(): void {}

  updateSuffix(): void {}

  destroy(): void {
    this.queue.clear();
    this.remuxer.destroy();
  }

  private take(part: ReceivedPart, isLast: boolean): void {
    this.arrivals.note(part);
    const { resets } = this;
    // Parameters that were found are kept, also over a reset, so the metadata events in readParams
    // aren't repeated after a jump.
    this.params ??= this.readParams();
    // Who hears how long the film is may jump at once: these bytes don't belong there.
    if (resets !== this.resets) return;
    const { params, queue } = this;
    if (!params || params.dataSize <= 0) {
      const { PARSING_ERROR, REMUX_ERROR } = ErrorDetails;
      const shown = JSON.stringify(params);
      if (params) this.fail(REMUX_ERROR, `yuv params error, can not get img size. ${shown}`);
      else this.fail(PARSING_ERROR, `yuv params error. ${shown}`);
      return;
    }
    // A part without a fragment counts as starting at 0. The parameters must have been read by
    // now, because begin divides by the duration of a picture.
    const { start = 0 } = part.context.frag ?? {};
    if (start !== this.start) this.begin(start);
    if (part.data) queue.put(part.data);
    // With pictures of 24 bytes, 60 unread bytes give two pictures and leave 12 in the queue.
    while (queue.unreadLen >= params.dataSize) this.cutPicture(params);
    this.context.updateVideoPlaybackQuality(this.shownFrames, 0);
    this.putOut(isLast);
    if (!isLast) return;
    this.arrivals.endFragment();
    if (this.duration > 0) return;
    // The number after the last picture is the count from the start of the film: 250 at 25 a
    // second make 10 seconds.
    this.duration = this.nextFrame / params.fps;
    this.evt.emit(KEvents.METADATA, { duration: this.duration });
  }

  private readParams(): YuvParams | undefined {
    const { evt, video } = this;
    const { yuvParams: params, loadRec } = this.context;
    if (!params) return undefined;
    const { bpp: bitDepth, chroma, dataSize, fps, width, height } = params;
    // Whole milliseconds, 40 at 25 pictures a second; all picture times are multiples of this.
    this.frameDuration = Math.round(1000 / fps);
    Object.assign(video, { codedWidth: width, codedHeight: height, fps, bitDepth });
    video.codecType = CodecType.rawvideo;
    video.chromaFormat = chromaNames[chroma];
    if (bitDepth > 8) video.colorInfo = highRange;
    // Without a known length the metadata go out empty and the duration stays 0, which makes
    // putOut list the frames as they come.
    if (loadRec.contentLen > 0 && dataSize > 0) {
      // Rounding down leaves out an incomplete picture at the end: 2412 bytes of 24 each give 100.
      const count = Math.floor(loadRec.contentLen / dataSize);
      const videoFramesInfo = this.listFrames(0, count);
      this.duration = count / fps;
      // Raw pictures don't depend on each other, so each is a place to seek to. Number 77 of 24
      // bytes lies at byte 1848.
      const keyframes = videoFramesInfo.map(({ pts: time, index }) => ({
        time,
        position: index * dataSize,
      }));
      evt.emit(KEvents.METADATA, { duration: this.duration, keyframes });
      evt.emit(KEvents.VIDEO_FRAME_INFO, { videoFramesInfo });
    } else evt.emit(KEvents.METADATA, {});
    evt.emit(KEvents.VIDEO_CODEC_DETECTED, {
      decoder: Decoder.none,
      enabled: true,
      codecType: CodecType.yuv,
      bitDepth,
      timeOffset: 0,
    });
    return params;
  }

  /** In seconds. */
  private listFrames(from: number, to: number): VideoFrameInfo[] {
    const duration = this.frameDuration / 1000;
    return Array.from({ length: Math.max(0, to - from) }, (_, offset) => {
      const index = from + offset;
      const pts = index * duration;
      return { index, dts: pts, pts, duration };
    });
  }

  private begin(start: number): void {
    // A start of 5 seconds at 100 ms a picture gives number 50; rounding takes the nearest picture
    // when the start is not an exact multiple.
    this.nextFrame = Math.round((1000 * start) / this.frameDuration);
    this.start = start;
    this.isContiguous = false;
    this.remuxer.resetInitSegment({ duration: this.duration, remuxId: 0 });
  }

  /**
   * Needs a whole picture in the queue, which the loop in take ensures. The planes lie one behind
   * the other, so the order y, u, v must not change.
   */
  private cutPicture(params: YuvParams): void {
    const { width, height, chromaWidth, chromaHeight, bpp: bits } = params;
    const cutPlane = (columns: number, rows: number): YuvPlane => {
      // Samples of more than 8 bits take two bytes: a row of 4 is 4 bytes long at 8 bits and 8 at
      // 10.
      const stride = columns * (bits > 8 ? 2 : 1);
      return { bytes: this.queue.get(stride * rows) ?? new Uint8Array(), stride, bits };
    };
    const y = cutPlane(width, height);
    const u = cutPlane(chromaWidth, chromaHeight);
    const v = cutPlane(chromaWidth, chromaHeight);
    const dts = this.nextFrame * this.frameDuration;
    // Nothing is coded or reordered, so decoding and presentation times are equal and every
    // picture is a key picture.
    this.video.samples.push({
      units: [],
      dts,
      pts: dts,
      cts: 0,
      originDTS: dts,
      originPTS: dts,
      key: true,
      size: 0,
      duration: this.frameDuration,
      yuv: { format: { ...params, pts: dts }, y, u, v },
    });
    this.nextFrame++;
    this.shownFrames++;
  }

  private putOut(isLast: boolean): void {
    const { audio, evt, remuxer, video, start } = this;
    // Silence comes first, since the checks below count its samples too.
    this.silence.update(audio, video);
    const count = video.samples.length;
    if (count === 0 && audio.samples.length === 0) {
      if (isLast) remuxer.flush();
      return;
    }
    // Before the last part, output waits for some sound and at least two pictures; what has been
    // cut stays in the tracks until then.
    if (!isLast && (audio.samples.length === 0 || count < 2)) return;
    if (this.isFirstOutput) {
      this.isFirstOutput = false;
      // With an unknown length, the start of the file is the one place to seek to that can be
      // named.
      if (this.duration === 0)
        evt.emit(KEvents.KEY_FRAME_INDEXS, { keyframes: [{ time: 0, position: 0 }] });
      evt.emit(KEvents.MEDIA_DEMUX, { type: DemuxerType.YUV });
    }
    if (this.duration === 0) {
      // The waiting pictures are the last ones counted: with 5 waiting and 12 as the next number,
      // these are 7 to 11.
      const videoFramesInfo = this.listFrames(this.nextFrame - count, this.nextFrame);
      evt.emit(KEvents.VIDEO_FRAME_INFO, { videoFramesInfo });
    }
    const isAccurate = this.isContiguous;
    try {
      remuxer.remux(audio, video, start, this.isContiguous, isAccurate, isLast);
    } catch (failure) {
      // A failure of the remuxer becomes an error event and isn't thrown at whoever delivered the
      // bytes.
      this.logger.e(TAG, failure);
      this.fail(ErrorDetails.REMUX_ERROR, failureMessage(failure));
    }
    this.isContiguous = true;
  }

  private fail(details: ErrorDetails, reason: string): void {
    raiseError(this.evt, ErrorTypes.MUX_ERROR, details, reason);
  }
}
