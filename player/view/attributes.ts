import type { LogSink } from "#logging";
import { LiveShiftType } from "#player/base";
import type { KernelOptions, LevelTimeInfo, VeskPlayerKernel } from "#player/kernel";
import type { PlayerError, PlayerEvent } from "./base/events.ts";
import type {
  BizData,
  LiveTime,
  PlayerSource,
  StoredAttributes,
  WebPlayerOptions,
} from "./base/options.ts";
import { redact } from "./base/redact.ts";
import { type EngineType, TAG } from "./engine/playback.ts";
import { MediaAttributes } from "./media-attributes.ts";

/** Attributes that are only kept, each with the event that tells of a change. */
const storedAttributes = {
  previewUrl: "attribute:change:previewurl",
  maskUrl: "attribute:change:maskurl",
  disableMask: "attribute:change:disablemask",
  disableDownload: "attribute:change:disabledownload",
  disableAdaptive: "attribute:change:disableadaptive",
  productName: undefined,
  prefetch: "attribute:change:prefetch",
  showProgress: "attribute:change:showprogress",
  showTime: "attribute:change:showtime",
  disableHotkey: "attribute:change:disablehotkey",
  disableDanmaku: "attribute:change:disabledanmaku",
  danmakuRendering: "attribute:change:danmakurendering",
  showInfoPanel: "attribute:change:showinfopanel",
  showNext: "attribute:change:shownext",
  showPrev: "attribute:change:showprev",
} as const satisfies { [Name in keyof StoredAttributes]: PlayerEvent | undefined };

/** What a player has besides: attributes of its engine, its own, and those that it only keeps. */
export abstract class PlayerAttributes extends MediaAttributes {
  declare previewUrl: StoredAttributes["previewUrl"];
  declare maskUrl: StoredAttributes["maskUrl"];
  declare disableMask: StoredAttributes["disableMask"];
  declare disableDownload: StoredAttributes["disableDownload"];
  declare disableAdaptive: StoredAttributes["disableAdaptive"];
  declare productName: StoredAttributes["productName"];
  declare prefetch: StoredAttributes["prefetch"];
  declare showProgress: StoredAttributes["showProgress"];
  declare showTime: StoredAttributes["showTime"];
  declare disableHotkey: StoredAttributes["disableHotkey"];
  declare disableDanmaku: StoredAttributes["disableDanmaku"];
  declare danmakuRendering: StoredAttributes["danmakuRendering"];
  declare showInfoPanel: StoredAttributes["showInfoPanel"];
  declare showNext: StoredAttributes["showNext"];
  declare showPrev: StoredAttributes["showPrev"];

  static {
    for (const [name, event] of Object.entries(storedAttributes)) {
      Object.defineProperty(PlayerAttributes.prototype, name, {
        get(this: PlayerAttributes) {
          return Reflect.get(this.options, name);
        },
        set(this: PlayerAttributes, value: unknown) {
          this.logWrite(name, value);
          Reflect.set(this.options, name, value);
          if (event) this.emit(event);
        },
      });
    }
  }

  /** The page's own record, which also holds the attributes that are only kept. */
  abstract readonly options: WebPlayerOptions;
  protected lastError: PlayerError | undefined;

  // Of the engine

  get src(): PlayerSource {
    this.logRead("src");
    return this.playback?.src ?? "";
  }

  /** Loads anew, also when the source is the same. */
  set src(src: PlayerSource) {
    this.logWrite("src", src);
    this.playback?.setSrc(src);
    this.emit("attribute:change:src");
    this.playback?.createEngine();
  }

  get config(): KernelOptions | undefined {
    this.logger.i(TAG, "call get config");
    return this.playback?.config;
  }

  set config(config: KernelOptions | undefined) {
    this.logWrite("config", config);
    if (!this.playback) return;
    this.playback.config = config;
    if (this.host) return;
    this.playback.createEngine();
    this.emit("attribute:change:config");
  }

  get currentLevel(): number {
    return this.kernel?.currentLevel ?? 0;
  }

  /** Switches at once; -1 leaves the choice to the engine. */
  set currentLevel(index: number) {
    this.playback?.setLevel("current", index);
  }

  get nextLevel(): number {
    return this.kernel?.nextLevel ?? 0;
  }

  /** Switches where the new level follows without a stop. */
  set nextLevel(index: number) {
    this.playback?.setLevel("next", index);
  }

  get audioTrack(): number {
    return this.kernel?.audioTrack ?? -1;
  }

  set audioTrack(index: number) {
    this.logWrite("audioTrack", index);
    if (!this.kernel) return;
    this.kernel.audioTrack = index;
    this.emit("attribute:change:audiotrack");
  }

  get currentVideoFrame(): number {
    return this.kernel?.currentVideoFrame ?? 0;
  }

  set currentVideoFrame(index: number) {
    this.logWrite("currentVideoFrame", index);
    if (!this.kernel) return;
    this.kernel.currentVideoFrame = index;
    this.emit("attribute:change:currentframe");
  }

  get totalVideoFrames(): number {
    return this.kernel?.totalVideoFrames ?? 0;
  }

  get currentLevelTimeInfo(): LevelTimeInfo | undefined {
    return this.kernel?.currentLevelTimeInfo;
  }

  /** The engine's own record: what is written into it is reported. */
  get audienceStat(): Record<string, unknown> | undefined {
    return this.kernel?.getAudienceStat();
  }

  get videoFrameCallbackActivated(): boolean {
    return !this.host && (this.kernel?.videoFrameCallbackActivated ?? false);
  }

  get kernel(): VeskPlayerKernel | undefined {
    return this.playback?.kernel;
  }

  get kernelType(): EngineType {
    return this.playback?.engineType ?? "unknown";
  }

  // Of the player itself

  /** The last one, until another source comes. */
  get error(): PlayerError | undefined {
    this.logger.i(TAG, "call get error");
    return this.lastError;
  }

  /** The live stream plays behind its live edge. */
  get isLiveShift(): boolean {
    return this.playback?.isLiveShift ?? false;
  }

  get liveShiftType(): LiveShiftType {
    return this.options.liveShiftType ?? LiveShiftType.NONE;
  }

  set liveShiftType(type: LiveShiftType) {
    this.logWrite("liveShiftType", type);
    this.options.liveShiftType = type;
    this.emit("liveshifttypechange");
  }

  get liveTime(): LiveTime | undefined {
    const { liveTime } = this.options;
    return liveTime && { start: liveTime.start, end: liveTime.end };
  }

  set liveTime(time: LiveTime | undefined) {
    this.logger.i(TAG, "set live time", time);
    this.options.liveTime = time && { start: time.start, end: time.end };
    this.emit("attribute:change:livetime");
  }

  get bizData(): BizData | undefined {
    return this.options.bizData;
  }

  set bizData(data: BizData | undefined) {
    this.logger.i(TAG, "set biz data", redact(data));
    this.options.bizData = data;
    if (data) this.host?.updateUserConfig({ biz: JSON.parse(JSON.stringify(data)) });
    this.emit("attribute:change:bizdata");
  }

  get videoId(): string | undefined {
    return this.options.videoId;
  }

  set videoId(id: string | undefined) {
    this.options.videoId = id;
    this.emit("attribute:change:videoid");
  }

  /** That of the container's style, which the page may also set there. */
  get objectFit(): string {
    return this.layers?.objectFit ?? "";
  }

  set objectFit(value: string) {
    this.logWrite("objectFit", value);
    if (this.mainContainer) this.mainContainer.style.objectFit = value;
    this.applyObjectFit();
  }

  get outputLogger(): LogSink | undefined {
    return this.logger.getOutput();
  }

  /** For the engine there is now; the next one logs to the `logger` of the options. */
  set outputLogger(sink: LogSink | undefined) {
    this.logger.i(TAG, "call set output logger");
    this.logger.setOutput(sink);
    if (this.kernel) this.kernel.outputLog = sink;
  }

  /** While the engine decodes in software. */
  get canvas(): HTMLCanvasElement | undefined {
    return this.layers?.canvas;
  }

  /** Where a host app's own player draws. */
  get pirelDom(): HTMLElement | undefined {
    return this.playback?.hostElement;
  }

  get mainContainer(): HTMLElement | undefined {
    return this.layers?.container;
  }

  get videoLayer(): HTMLElement | undefined {
    return this.layers?.videoLayer;
  }

  get videoInteractiveLayer(): HTMLElement | undefined {
    return this.layers?.interactiveLayer;
  }

  /** Takes over what the page has written into the container's style. */
  applyObjectFit(): void {
    const { layers, host, objectFit } = this;
    if (!layers) return;
    this.logger.i(TAG, `apply objectFit: ${objectFit}`);
    layers.applyObjectFit();
    if (host) host.objectFit = objectFit || "contain";
    this.emit("objectfitchange");
    if (this.poster) layers.drawPoster(this.poster);
  }
}
