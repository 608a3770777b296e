import type { Logger, LogSink } from "#logging";
import { LiveShiftType, TypedEmitter } from "#player/base";
import type { KernelOptions, LevelTimeInfo, VeskPlayerKernel } from "#player/kernel";
import { type EngineType, type Playback, TAG } from "./engine/playback.ts";
import type { PlayerError, PlayerEvent, PlayerEventPayloads } from "./events.ts";
import type { Layers } from "./layers.ts";
import type {
  BizData,
  Controls,
  LiveTime,
  PlayerSource,
  Preload,
  StoredAttributes,
  WebPlayerOptions,
} from "./options.ts";
import { redact } from "./redact.ts";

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

/**
 * The attributes of a player: those of a media element under the same names, and more. A write is
 * told by an "attribute:change:..." event. A host app's own player answers in the element's place
 * while it plays.
 */
export abstract class PlayerAttributes extends TypedEmitter<PlayerEventPayloads> {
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

  abstract readonly logger: Logger;
  /** The page's own record, which also holds the attributes that are only kept. */
  abstract readonly options: WebPlayerOptions;
  /** Neither is there when the container wasn't found. */
  protected layers: Layers | undefined;
  protected playback: Playback | undefined;
  protected lastError: PlayerError | undefined;

  private storedAutoplay = false;
  private storedPreload: Preload = "none";
  private storedPoster = "";
  private storedControls: Controls = "default";

  constructor() {
    super(30);
  }

  // Of the media element

  get crossOrigin(): string | null {
    this.logRead("crossOrigin");
    return this.video?.crossOrigin ?? null;
  }

  set crossOrigin(value: string | null) {
    this.logWrite("crossOrigin", value);
    if (this.video) this.video.crossOrigin = value;
    this.emit("attribute:change:crossorigin");
  }

  get networkState(): number {
    this.logRead("networkState");
    return this.video?.networkState ?? 0;
  }

  get preload(): Preload {
    this.logRead("preload");
    return this.storedPreload;
  }

  set preload(value: Preload) {
    this.logWrite("preload", value);
    this.storedPreload = value;
    if (this.video) this.video.preload = value;
    this.emit("attribute:change:preload");
  }

  get buffered(): TimeRanges | undefined {
    return this.host ? undefined : this.video?.buffered;
  }

  get played(): TimeRanges | undefined {
    return this.host ? undefined : this.video?.played;
  }

  get seekable(): TimeRanges | undefined {
    return this.host ? undefined : this.video?.seekable;
  }

  get readyState(): number {
    return this.media?.readyState ?? 0;
  }

  get seeking(): boolean {
    return this.media?.seeking ?? false;
  }

  get currentTime(): number {
    return this.media?.currentTime ?? 0;
  }

  /** What can't be sought is ignored. */
  set currentTime(seconds: number) {
    this.logWrite("currentTime", seconds);
    try {
      if (this.host) this.host.currentTime = seconds;
      if (this.video) this.video.currentTime = seconds;
    } catch (error) {
      this.logger.w(TAG, "set currentTime fail.", error);
    }
    this.emit("attribute:change:currenttime");
  }

  get duration(): number {
    return this.media?.duration ?? Number.NaN;
  }

  get paused(): boolean {
    return this.media?.paused ?? true;
  }

  get ended(): boolean {
    return this.media?.ended ?? false;
  }

  get defaultPlaybackRate(): number {
    this.logRead("defaultPlaybackRate");
    return this.video?.defaultPlaybackRate ?? 1;
  }

  set defaultPlaybackRate(rate: number) {
    this.logWrite("defaultPlaybackRate", rate);
    for (const media of this.players) media.defaultPlaybackRate = rate;
    this.emit("attribute:change:defaultplaybackrate");
  }

  get playbackRate(): number {
    return this.video?.playbackRate ?? 1;
  }

  set playbackRate(rate: number) {
    this.logWrite("playbackRate", rate);
    for (const media of this.players) media.playbackRate = rate;
    this.emit("attribute:change:playbackrate");
  }

  get autoplay(): boolean {
    return this.storedAutoplay;
  }

  /** The element never plays by itself: the engine starts it. */
  set autoplay(value: boolean) {
    this.logWrite("autoplay", value);
    this.storedAutoplay = value;
    if (this.host) this.host.autoplay = value;
    this.emit("attribute:change:autoplay");
  }

  get loop(): boolean {
    return this.media?.loop ?? false;
  }

  set loop(value: boolean) {
    this.logWrite("loop", value);
    if (this.video) this.video.loop = value;
    this.emit("attribute:change:loop");
  }

  /** For the control bar; the element never shows controls of its own. */
  get controls(): Controls {
    return this.storedControls;
  }

  set controls(value: Controls) {
    this.logWrite("controls", value);
    this.storedControls = value;
    this.emit("attribute:change:controls");
  }

  get volume(): number {
    return this.host ? 1 : (this.video?.volume ?? 1);
  }

  /** What lies outside 0 to 1 is brought within. */
  set volume(value: number) {
    if (!this.video) return;
    this.video.volume = Math.min(1, Math.max(0, value));
    this.emit("attribute:change:volume");
  }

  get muted(): boolean {
    return this.media?.muted ?? false;
  }

  set muted(value: boolean) {
    this.logger.i(TAG, `call set muted: ${value}, hasVideo: ${this.video !== undefined}`);
    for (const media of this.players) media.muted = value;
    this.emit("attribute:change:muted");
  }

  get defaultMuted(): boolean {
    return this.media?.defaultMuted ?? false;
  }

  set defaultMuted(value: boolean) {
    this.logWrite("defaultMuted", value);
    for (const media of this.players) media.defaultMuted = value;
    this.emit("attribute:change:defaultmuted");
  }

  get videoWidth(): number {
    return this.playback?.videoSize.width || (this.video?.videoWidth ?? 0);
  }

  get videoHeight(): number {
    return this.playback?.videoSize.height || (this.video?.videoHeight ?? 0);
  }

  get poster(): string {
    return this.storedPoster;
  }

  set poster(address: string) {
    this.logWrite("poster", address);
    this.storedPoster = address;
    this.layers?.drawPoster(address);
    this.emit("attribute:change:poster");
  }

  get disablePictureInPicture(): boolean {
    return this.host !== undefined || (this.video?.disablePictureInPicture ?? false);
  }

  set disablePictureInPicture(value: boolean) {
    this.logWrite("disablePictureInPicture", value);
    if (this.host) return;
    if (this.video) this.video.disablePictureInPicture = value;
    this.emit("attribute:change:disablepictureinpicture");
  }

  get disableRemotePlayback(): boolean {
    return this.host !== undefined || (this.video?.disableRemotePlayback ?? false);
  }

  set disableRemotePlayback(value: boolean) {
    this.logWrite("disableRemotePlayback", value);
    if (this.video && !this.host) this.video.disableRemotePlayback = value;
  }

  get playsinline(): boolean {
    return this.video?.hasAttribute("playsinline") ?? false;
  }

  /** Phones would else play in fullscreen; older ones know it by other names. */
  set playsinline(value: boolean) {
    this.logWrite("playsinline", value);
    const { video } = this;
    if (!video) return;
    Reflect.set(video, "webKitPlaysInline", value);
    for (const name of ["playsinline", "webkit-playsinline", "x5-playsinline"]) {
      if (value) video.setAttribute(name, name);
      else video.removeAttribute(name);
    }
    this.emit("attribute:change:playsinline");
  }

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

  get video(): HTMLVideoElement | undefined {
    return this.layers?.video;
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
    if (this.storedPoster) layers.drawPoster(this.storedPoster);
  }

  protected get host() {
    return this.playback?.host;
  }

  /** What plays. */
  private get media() {
    return this.host ?? this.video;
  }

  /** What takes settings: the element also keeps those of a host app's player. */
  private get players() {
    return [this.host, this.video].filter((player) => player !== undefined);
  }

  private logRead(attribute: string): void {
    this.logger.v(TAG, `call get ${attribute}`);
  }

  private logWrite(attribute: string, value: unknown): void {
    this.logger.i(TAG, `call set ${attribute}`, redact(value));
  }
}
