import {
  KEvents,
  type KernelOptions,
  LiveShiftType,
  type MediaInfoReport,
  type PublicEvents,
  type Report,
  ReportTypes,
  VeskPlayerKernel,
  VideoRendererType,
} from "#player/kernel";
import type { AdaptiveSizeBox } from "../adaptive-size.ts";
import { MediaEvents, type PlayerError } from "../base/events.ts";
import type { PlayerSource } from "../base/options.ts";
import { IS_MOBILE } from "../base/platform.ts";
import type { Layers } from "../layers.ts";
import type { WebPlayer } from "../web-player.ts";
import {
  fatalHostErrors,
  type HostPlayer,
  type HostPlayerEvents,
  hostMediaEvents,
  hostPlayerClass,
} from "./host-player.ts";
import { Screenshots } from "./screenshots.ts";
import { isLiveFeed, toHostPlayerSource, toKernelSource } from "./sources.ts";

export const TAG = "vesk-player";

export type EngineType = "unknown" | "pirel" | "vesk-player-kernel";

type MediaEvent = (typeof MediaEvents)[keyof typeof MediaEvents];

interface Surroundings {
  player: WebPlayer;
  layers: Layers;
  sizeBox: AdaptiveSizeBox;
  setError(error: PlayerError | undefined): void;
}

/**
 * Plays the player's source through one engine at a time: a kernel on the video element, made anew
 * for every source, or the player that a host app brings.
 */
export class Playback {
  /** As it was given, but for the page's own preprocessing. */
  src: PlayerSource = "";
  config: KernelOptions | undefined;
  preprocessSrc: ((src: PlayerSource) => PlayerSource) | undefined;
  preprocessUrl: KernelOptions["preprocessUrl"];
  /** What the page has set for this source: the element forgets it whenever it loads. */
  playbackRate: number | undefined;

  kernel: VeskPlayerKernel | undefined;
  host: HostPlayer | undefined;
  engineType: EngineType = "unknown";
  /** What the engine says; 0 until it does. */
  videoSize = { width: 0, height: 0 };
  /** The live stream plays behind its live edge. */
  isLiveShift = false;

  private mediaInfo: MediaInfoReport | undefined;
  private isLoaded = false;
  /** The kernel has given up, until it is asked again. */
  private hasFailed = false;
  /** Somebody has paused this source, which no longer starts by itself. */
  private wasPaused = false;
  /** Stays until the next kernel: a live stream that was paused once is refreshed by every `play`. */
  private isLivePaused = false;
  private isHostUsable = true;
  private startTimer = 0;
  readonly hostElement: HTMLElement | undefined;
  private readonly screenshots: Screenshots;
  private readonly listening = new AbortController();

  constructor(private readonly view: Surroundings) {
    const { player, layers } = view;
    this.screenshots = new Screenshots(player.logger, TAG);
    if (hostPlayerClass.current) this.hostElement = layers.addHostPlayerElement();
    const { signal } = this.listening;
    for (const event of Object.values(MediaEvents))
      layers.video.addEventListener(event, () => this.onMediaEvent(event), { signal });
  }

  setSrc(src: PlayerSource): void {
    this.src = this.preprocessSrc ? this.preprocessSrc(src) : src;
    this.playbackRate = undefined;
  }

  get hasSource(): boolean {
    return Boolean(this.src || this.config?.src);
  }

  /** The live stream can be sought back. */
  get isInLiveShiftMode(): boolean {
    return this.view.player.liveShiftType !== LiveShiftType.NONE;
  }

  /** The engine of a new player waits for `startSoon`, so that the page can listen first. */
  createEngine({ start } = { start: true }): void {
    const { player, layers } = this.view;
    player.logger.i(TAG, "init kernel");
    layers.revealPoster();
    this.destroyKernel();
    this.reset();
    if (!this.hasSource) {
      this.destroyHostPlayer();
      this.video.removeAttribute("src");
      this.video.load();
      return;
    }
    if (start) clearTimeout(this.startTimer);
    if (this.startHostPlayer()) return;

    this.engineType = "vesk-player-kernel";
    player.logger.i(TAG, "kernel type", this.engineType);
    this.kernel = new VeskPlayerKernel(this.video, this.kernelOptions());
    this.listenTo(this.kernel);
    if (start) this.start(this.kernel);
  }

  startSoon(): void {
    this.startTimer = window.setTimeout(() => this.kernel && this.start(this.kernel));
  }

  destroyKernel(): void {
    if (!this.kernel) return;
    this.pause();
    this.kernel.destroy();
    this.kernel = undefined;
  }

  /** Those who wait for a picture must not wait on. */
  stopWaiting(): void {
    clearTimeout(this.startTimer);
    this.screenshots.destroy();
  }

  destroy(): void {
    this.destroyKernel();
    this.listening.abort();
    this.destroyHostPlayer();
  }

  load(): void {
    this.hasFailed = false;
    this.kernel?.load();
    this.isLoaded = true;
  }

  /** Loads the same source again, where it is. */
  refresh(): void {
    this.hasFailed = false;
    this.kernel?.refresh();
  }

  /** Resolves even when the browser refuses. */
  play(): Promise<void> {
    const { logger } = this.view.player;
    logger.i(TAG, "call play", this.isLoaded, this.isLivePaused);
    if (this.host) {
      this.video.play().catch((reason) => logger.i(TAG, "play, call play() fail.", reason));
      return this.host.play();
    }
    const isBehind = this.isLivePaused && !this.isInLiveShiftMode;
    if (isBehind || this.hasFailed) this.refresh();
    else if (!this.isLoaded) this.load();
    return this.video.paused ? this.askToPlay("play, call play() fail.") : Promise.resolve();
  }

  /** A live stream also stops loading: it goes on at its live edge. */
  pause(): void {
    const { logger } = this.view.player;
    const isLive = this.mediaInfo?.isLive;
    logger.i(TAG, "call pause", isLive);
    this.wasPaused = true;
    if (this.host) {
      this.host.pause();
      return;
    }
    if (this.isInLiveShiftMode) this.markLiveShift(true);
    else if (this.kernel && isLive) {
      logger.i(TAG, "live stop load");
      this.kernel.stopLoad();
      this.isLivePaused = true;
    }
    this.video.pause();
  }

  jumpToLive(): void {
    if (!this.kernel || !this.isInLiveShiftMode) return;
    const edge = this.video.duration - this.kernel.liveShiftDelaySec;
    if (!Number.isFinite(edge)) return;
    this.video.currentTime = edge;
    // The engine corrects it once the seek is over.
    this.markLiveShift(true);
  }

  /** At once, or where the new level follows without a stop. */
  setLevel(when: "current" | "next", index: number): void {
    const { player } = this.view;
    const attribute = `${when}Level` as const;
    const { kernel, isLivePaused, video } = this;
    player.logger.i(TAG, `call set ${attribute}`, index, kernel !== undefined, isLivePaused);
    if (!kernel) return;
    const wasPlaying = !video.paused;
    if (isLivePaused) {
      kernel.refresh();
      kernel.currentLevel = index;
    } else {
      kernel[attribute] = index;
      player.emit(`attribute:change:${when}level`);
    }
    if (!wasPlaying || !video.paused) return;
    player.logger.i(TAG, when === "next" ? "set next level. play" : "set level. play");
    this.askToPlay(`set ${when} level, call play() fail.`);
  }

  screenshot(): Promise<ImageData | undefined> {
    const { logger } = this.view.player;
    const { kernel } = this;
    if (this.host) {
      logger.i(TAG, "screenshot pirel");
      return this.host.screenshot();
    }
    if (kernel) return this.screenshots.request((id) => kernel.screenshot({ id }));
    logger.i(TAG, "screenshot player not ready.");
    return Promise.resolve(undefined);
  }

  private get video(): HTMLVideoElement {
    return this.view.layers.video;
  }

  private kernelOptions(): KernelOptions {
    const { player } = this.view;
    this.config ??= {};
    const options: KernelOptions = {
      ...this.config,
      adaptive: player.disableAdaptive === false,
      liveShiftType: player.liveShiftType,
      ntp: false,
    };
    if (isLiveFeed(this.src)) {
      player.logger.i(TAG, "live feed to media desc");
      options.src = toKernelSource(this.src, IS_MOBILE);
    } else if (this.src) options.src = this.src;
    if (this.preprocessUrl) options.preprocessUrl = this.preprocessUrl;
    if (IS_MOBILE) options.nativeFirst ??= true;
    if (this.isInLiveShiftMode) options.catchUpPausedLive = false;
    if (player.options.logger) options.logger = player.options.logger;
    return options;
  }

  private start(kernel: VeskPlayerKernel): void {
    const { autoplay, preload } = this.view.player;
    // A page may have asked already, and loading anew would stop what plays.
    if (!this.isLoaded && (autoplay || preload !== "none")) this.load();
    if (autoplay && !this.wasPaused) this.playUnasked(kernel);
  }

  /** Browsers often allow it without sound only, before the user has touched the page. */
  private async playUnasked(kernel: VeskPlayerKernel): Promise<void> {
    try {
      await this.video.play();
    } catch (reason) {
      // A source that has come meanwhile starts by itself.
      if (kernel !== this.kernel || this.wasPaused) return;
      this.view.player.logger.i(TAG, "autoplay fail, retry.", reason);
      if (reason instanceof DOMException && reason.name === "NotAllowedError")
        this.video.muted = true;
      await this.askToPlay("autoplay fail.");
    }
  }

  private async askToPlay(refusal: string): Promise<void> {
    const { player } = this.view;
    // An element whose buffers nobody fills any more would never answer.
    let giveUp = () => {};
    const failure = new Promise<void>((resolve) => {
      giveUp = resolve;
    });
    player.once("error", giveUp);
    try {
      await Promise.race([this.video.play(), failure]);
    } catch (reason) {
      player.logger.i(TAG, refusal, reason);
    } finally {
      player.off("error", giveUp);
    }
  }

  private reset(): void {
    this.view.layers.showCanvas(undefined);
    this.view.setError(undefined);
    this.mediaInfo = undefined;
    this.videoSize = { width: 0, height: 0 };
    this.isLiveShift = false;
    this.isLoaded = false;
    this.isLivePaused = false;
    this.hasFailed = false;
    this.wasPaused = false;
  }

  private listenTo(kernel: VeskPlayerKernel): void {
    const { player, setError } = this.view;
    kernel
      .on(KEvents.VIDEO_RENDERER_CHANGE, (change) => this.onRendererChange(change))
      .on(KEvents.MANIFEST_PARSED, (manifest) => {
        player.logger.i(TAG, KEvents.MANIFEST_PARSED);
        player.emit("manifestparsed", manifest);
      })
      .on(KEvents.LEVEL_SWITCHING, (level) => player.emit("levelswitching", level))
      .on(KEvents.LEVEL_SWITCHED, (level) => player.emit("levelswitched", level))
      .on(KEvents.LEVEL_SWITCH_PLAYING, (level) => player.emit("levelswitchplaying", level))
      .on(KEvents.LEVEL_SWITCH_FAILED, () => player.emit("levelswitchfailed"))
      .on(KEvents.LEVEL_UPDATED, (level) => player.emit("levelupdated", level))
      .on(KEvents.AUDIO_TRACK_SWITCHING, (track) => player.emit("audiotrackswitching", track))
      .on(KEvents.AUDIO_TRACK_SWITCHED, (track) => player.emit("audiotrackswitched", track))
      .on(KEvents.ERROR, ({ code, reason }) => {
        this.hasFailed = true;
        setError({ code, message: reason });
      })
      .on(KEvents.REPORT, (report) => this.onReport(report))
      .on(KEvents.SCREENSHOT, (result) => {
        const image = "image" in result ? result.image : undefined;
        const id = result.id === undefined ? "" : `${result.id}`;
        player.logger.i(TAG, `screenshot[${id}] kernel evt. id: ${id}  img: ${Boolean(image)}`);
        if (id) this.screenshots.settle(id, image);
      });
  }

  private onRendererChange(change: PublicEvents["videoRendererChange"]): void {
    const { player, layers } = this.view;
    layers.showCanvas(change?.type === VideoRendererType.canvas ? change.canvas : undefined);
    player.applyObjectFit();
    player.emit("videorendererchange", change);
  }

  private onReport(report: Report): void {
    const { player } = this.view;
    if (report.type === ReportTypes.MEDIA_INFO) {
      const { width = 0, height = 0 } = report.value;
      this.recordVideoSize(width, height);
      this.mediaInfo = report.value;
      const { liveShiftType } = report.value;
      if (liveShiftType) player.liveShiftType = liveShiftType;
    }
    player.emit("report", report);
  }

  private recordVideoSize(width: number, height: number): void {
    const { videoSize } = this;
    if (width === videoSize.width && height === videoSize.height) return;
    this.videoSize = { width, height };
    this.view.sizeBox.updateVideoSize(width, height);
    if (this.view.layers.canvas || this.host) this.view.player.emit("resize");
  }

  /** Of the video element, or of the host's player in its place. */
  private onMediaEvent(event: MediaEvent): void {
    const { player, layers, sizeBox } = this.view;
    const { video } = layers;
    if (event === "loadstart" && this.playbackRate) video.playbackRate = this.playbackRate;
    // A quality that is chosen after a failure loads the film again, too.
    if (event === "loadeddata") this.hasFailed = false;
    if (event === "playing" && !IS_MOBILE) layers.hidePoster();
    if (event === "timeupdate" && layers.isPosterShown) {
      const isRunning = video.readyState === video.HAVE_ENOUGH_DATA && !video.paused;
      if (isRunning) layers.hidePoster();
    }
    if (event === "resize") {
      // While a canvas shows the picture, the engine alone knows its size.
      if (layers.canvas) return;
      if (!this.videoSize.width) sizeBox.updateVideoSize(video.videoWidth, video.videoHeight);
    }
    player.emit(event);
    if (event === "seeked" && this.kernel) this.markLiveShift(this.kernel.liveShift);
  }

  private markLiveShift(isShifted: boolean): void {
    if (this.isLiveShift === isShifted) return;
    this.isLiveShift = isShifted;
    this.view.player.emit("liveshiftchange");
  }

  /** Answers whether the host's player took the source. */
  private startHostPlayer(): boolean {
    const { player } = this.view;
    const HostPlayer = hostPlayerClass.current;
    if (!IS_MOBILE || !this.isHostUsable || this.isInLiveShiftMode || !HostPlayer) {
      this.destroyHostPlayer();
      return false;
    }
    player.logger.i(TAG, "pirel init");
    const source = toHostPlayerSource(this.src);
    if (!this.hostElement || !source) {
      this.destroyHostPlayer();
      return false;
    }
    if (this.host) player.logger.i(TAG, "pirel instance already exists. try update conf");
    else {
      player.logger.i(TAG, "pirel new instance.");
      const { defaultMuted, muted, defaultPlaybackRate, playbackRate, autoplay, loop } = player;
      this.host = new HostPlayer(this.hostElement, player.logger, {
        ...{ defaultMuted, muted, defaultPlaybackRate, playbackRate, autoplay, loop },
        objectFit: player.objectFit || "contain",
        biz: player.bizData,
      });
      this.listenToHostPlayer(this.host);
      this.engineType = "pirel";
    }
    this.host.src = source;
    player.emit("attribute:change:muted");
    return true;
  }

  private listenToHostPlayer(host: HostPlayer): void {
    for (const event of hostMediaEvents) host.on(event, () => this.onMediaEvent(event));
    host.on("loadedmetadata", () => {
      this.view.player.emit("loadedmetadata");
      this.view.player.emit("durationchange");
    });
    host.on("resize", ({ data }) => this.recordVideoSize(data.width, data.height));
    host.on("error", ({ data }) => this.onHostError(host, data));
  }

  private onHostError(
    host: HostPlayer,
    { type, originalError }: HostPlayerEvents["error"]["data"],
  ) {
    if (!fatalHostErrors.includes(type)) {
      this.view.setError({ code: 0, message: "", ...originalError });
      return;
    }
    const wasAboutToPlay = host.actionOnReady === "play";
    this.isHostUsable = false;
    this.createEngine();
    if (wasAboutToPlay) this.play();
  }

  private destroyHostPlayer(): void {
    this.host?.destroy();
    this.host = undefined;
  }
}
