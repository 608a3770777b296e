import {
  CodecType,
  Decoder,
  describeColorInfo,
  KEvents,
  MediaBox,
  StepType,
  VideoRendererType,
} from "#player/base";
import type { DecodeContext } from "#player/decode";
import type { KernelEvents } from "../../bus/kernel-events.ts";
import { askToPlay } from "../../context/ask-to-play.ts";
import { type CanvasCore, canvasCores } from "./canvas-cores.ts";
import type { MseCore } from "./mse-core.ts";

const TAG = "kernel-base-mse";
const USUAL_BIT_DEPTH = 8;

/** What the switch asks of the core around it. */
export interface CanvasSwitchHost
  extends Pick<MseCore<keyof DecodeContext | "loadRec" | "mse">, "context" | "emit" | "mediaInfo"> {
  readonly nextFrameTime: number;
  readonly prevFrameTime: number;
  /** The buffers may take media again. */
  controlDownload(): void;
  /** Loads anew where playback is. */
  reload(play: boolean): void;
  /** The loader is there already. */
  moveTo(sec: number): void;
  seekAndLoad(id: number): void;
}

/**
 * Lets a software decoder draw what the media element can't decode. The element goes on playing the
 * sound and keeping the time, so it has to wait whenever the decoder does.
 */
export class CanvasSwitch {
  core: CanvasCore | undefined;
  /** Who drew when the caller changed the level. */
  private rendererBefore: VideoRendererType | undefined;
  /** Puts the element's own functions back. */
  private unhook: (() => void) | undefined;
  /** The kernel pauses the element, not the viewer. */
  private isOwnPause = false;
  /** The element was made to tell that it waits. */
  private saidWaiting = false;
  private readonly context: CanvasSwitchHost["context"];

  constructor(private readonly host: CanvasSwitchHost) {
    this.context = host.context;
  }

  listen(): { destroy(): void }[] {
    const bus = this.context.evt.as("core");
    return [
      bus.on(KEvents.VIDEO_CODEC_DETECTED, (found) => this.onCodec(found)),
      bus.on(KEvents.RAW_DATA, (data) => this.onRaw(data)),
      bus.on(KEvents.DEC_VIDEO_READY, () => this.onReady()),
      bus.on(KEvents.DECODER_WAITING, () => this.onStarved()),
      bus.on(KEvents.RENDERER_WAITING_END, () => this.endWaiting()),
      bus.on(KEvents.DECODER_MEDIA_INFO, (format) => this.onFormat(format)),
      bus.on(KEvents.DECODER_SEEK, (seek) => this.onSeek(seek)),
      bus.on(KEvents.STEP, (step) => this.onStep(step)),
      bus.on(KEvents.VIDEO_RENDERER_CHANGE, (change) => this.onRenderer(change)),
    ];
  }

  /** The caller has chosen another level, which the element may be able to decode. */
  onLevelChange(): void {
    const { cOutput } = this.context;
    const { core } = this;
    if (!core) return;
    this.rendererBefore = cOutput.rendererType;
    cOutput.reset();
    this.drop();
    // Its pictures are awaited no more.
    this.goOn(core);
  }

  /** The load is given up, or begins anew. */
  leave(): void {
    if (!this.core) return;
    this.drop();
    this.showElementNext();
  }

  /** A new source. The canvas of a level that was given up is still shown. */
  forget(): void {
    const wasCanvas = this.rendererBefore === VideoRendererType.canvas;
    this.rendererBefore = undefined;
    if (wasCanvas) this.showElementNext();
  }

  onPlay(): void {
    const { core } = this;
    core?.start();
    if (!core?.waiting || !core.isCanvasRenderer) return;
    // The sound must not run ahead of the pictures.
    core.pausedOnWaiting = false;
    this.pause();
  }

  destroy(): void {
    this.drop();
    this.unhook?.();
    this.unhook = undefined;
  }

  private drop(): void {
    this.core?.destroy();
    this.core = undefined;
  }

  private onCodec(found: KernelEvents["videoCodecChange"]): void {
    const { logger, stat } = this.context;
    const { decoder, enabled, codecType, bitDepth, timeOffset = 0 } = found;
    logger.i(TAG, "video codec detected. dec:", found);
    if (decoder) stat.decoder = decoder;
    if (decoder === Decoder.buildin) {
      if (this.core) this.returnToElement(this.core, timeOffset);
      else this.showElement();
    } else if (enabled && decoder === Decoder.wasm) {
      this.begin("compressed", codecType, bitDepth);
      this.core?.decoderChange(Decoder.wasm, timeOffset);
    } else if (enabled && decoder === Decoder.none && stat.box === MediaBox.yuv)
      this.begin("raw", codecType, bitDepth);
  }

  /** Unless new pictures turn out to need a canvas too. */
  private showElementNext(): void {
    const type = VideoRendererType.video;
    // Whoever hears of it may end the kernel in the middle of a load.
    this.context.timer.nextTick(() => {
      if (!this.core) this.host.emit(KEvents.VIDEO_RENDERER_CHANGE, { enabled: true, type });
    });
  }

  /** The element decodes the whole stream, or the level that the caller has chosen. */
  private showElement(): void {
    const { config, cOutput, video } = this.context;
    const type = VideoRendererType.video;
    const wasCanvas = this.rendererBefore === VideoRendererType.canvas;
    this.rendererBefore = undefined;
    if (wasCanvas) this.host.emit(KEvents.VIDEO_RENDERER_CHANGE, { enabled: true, type });
    cOutput.updateRendererType(type);
    if (wasCanvas && !config.ensureVideo) this.reloadWithPictures(!video.paused);
  }

  /** The stream goes on with a codec that the element decodes. */
  private returnToElement(core: CanvasCore, timeOffset: number): void {
    const { config, cOutput, video } = this.context;
    core.decoderChange(Decoder.buildin, timeOffset);
    if (config.ensureVideo) {
      this.goOn(core);
      return;
    }
    cOutput.updateRendererType(VideoRendererType.video);
    this.reloadWithPictures(!video.paused || core.pausedOnWaiting === false);
  }

  /** The element's buffers had sound only. From now on they always get pictures too. */
  private reloadWithPictures(play: boolean): void {
    this.context.config.ensureVideo = true;
    this.host.reload(play);
  }

  private begin(
    kind: keyof typeof canvasCores,
    codecType: CodecType = CodecType.unknown,
    bitDepth = USUAL_BIT_DEPTH,
  ): void {
    const { context } = this;
    const { config, cOutput, logger, mse, stat } = context;
    logger.i(TAG, "init canvas renderer");
    if (this.core) return;
    // The sound waits for the decoder.
    mse?.setAppendEnabled(false);
    stat.mainThreadRendering = config.mainThreadRendering;
    const type = VideoRendererType.canvas;
    cOutput.updateRendererType(type);
    const core = new canvasCores[kind](context);
    this.core = core;
    this.rendererBefore = undefined;
    this.unhook ??= this.hookElement();
    core.init(codecType, bitDepth);
    if (mse?.ended()) core.endOfData();
    this.host.emit(KEvents.VIDEO_RENDERER_CHANGE, {
      enabled: true,
      type,
      canvas: cOutput.pageCanvas,
    });
  }

  private onReady(): void {
    this.context.logger.i(TAG, "wasm video ready");
    if (this.context.stat.isLive) this.host.controlDownload();
    else this.context.mse?.setAppendEnabled(true);
    this.endWaiting();
  }

  /** An element that goes on says so itself. */
  private endWaiting(): void {
    const { video } = this.context;
    if (this.saidWaiting && video.paused)
      for (const name of ["canplay", "timeupdate"]) video.dispatchEvent(new Event(name));
    this.saidWaiting = false;
  }

  private onRaw(data: KernelEvents["rawData"]): void {
    if (data.expired) return;
    this.core?.appendData(data);
    this.context.loadRec.onRaw(data);
  }

  /** The decoder knows better than the container. */
  private onFormat({ colorInfo, ...format }: KernelEvents["decoderMediaInfo"]): void {
    const { mediaInfo } = this.host;
    if (!this.core || !mediaInfo) return;
    Object.assign(mediaInfo, format);
    if (colorInfo)
      Object.assign(mediaInfo, { colorInfo, colorSpace: describeColorInfo(colorInfo) });
    this.core.setMediaInfo({ ...mediaInfo });
    this.host.emit(KEvents.MEDIA_INFO, mediaInfo);
  }

  /** Whoever asked for a change, callers hear of the renderer that is really in use. */
  private onRenderer(change: KernelEvents["videoRendererChange"]): void {
    const { cOutput } = this.context;
    if (!change) return;
    cOutput.updateRendererType(change.type);
    const { rendererType, pageCanvas } = cOutput;
    change.type = rendererType;
    change.canvas = rendererType === VideoRendererType.canvas ? pageCanvas : undefined;
  }

  private onStarved(): void {
    const { core } = this;
    const { video, logger } = this.context;
    logger.i(TAG, "h265 render buf empty. waiting.");
    if (video.ended || !core?.isCanvasRenderer) return;
    if (!video.paused) this.pause();
    video.dispatchEvent(new CustomEvent("waiting", { bubbles: true, cancelable: true }));
    this.saidWaiting = true;
  }

  private onStep({ type, time }: KernelEvents["step"]): void {
    const { host } = this;
    const sec = time / 1000;
    this.context.logger.i(TAG, "h265 step frame", type, sec);
    if (type === StepType.NEXT) host.moveTo(sec < 0 ? host.nextFrameTime : sec);
    else if (type === StepType.PREV && sec >= 0) host.moveTo(sec);
    else if (type === StepType.PREV) this.context.video.currentTime = host.prevFrameTime;
  }

  private onSeek({ id, hitCache, preventFollowUp }: KernelEvents["decoderSeek"]): void {
    this.context.logger.i(TAG, `seek[${id}]: decoder seek event.`, { hitCache, preventFollowUp });
    if (preventFollowUp) return;
    if (hitCache) this.host.controlDownload();
    else this.host.seekAndLoad(id);
  }

  private goOn(core: CanvasCore): void {
    const { video, logger } = this.context;
    if (core.pausedOnWaiting === false && !video.ended)
      askToPlay(video, logger, TAG, "custom waiting ended, call play() fail.");
  }

  private pause(): void {
    this.isOwnPause = true;
    this.context.video.pause();
  }

  /** While the decoder has no picture, the viewer's "play" and "pause" are only remembered. */
  private hookElement(): () => void {
    const { video } = this.context;
    const { play, pause } = video;
    const waitingCore = () =>
      this.core?.waiting && this.core.isCanvasRenderer ? this.core : undefined;
    video.pause = () => {
      pause.call(video);
      const core = waitingCore();
      if (core && !this.isOwnPause) core.pausedOnWaiting = true;
      this.isOwnPause = false;
    };
    video.play = () => {
      const core = waitingCore();
      if (!core) return play.call(video);
      core.pausedOnWaiting = false;
      return Promise.resolve();
    };
    return () => Object.assign(video, { play, pause });
  }
}
