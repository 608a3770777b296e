/*
 * Chooses an engine for the player's source, hands commands to it and turns what it reports into
 * events of the player. `createEngine` removes the old kernel, offers the source to the host app's
 * player and otherwise makes a new kernel. Commands look up the one `engine` field through getters
 * that tell the two kinds apart. Media events from the video element and from the host meet in
 * `onMediaEvent`, and sizes that an engine reports in `recordVideoSize`. `setSrc` only stores the
 * source, so `createEngine` has to follow it.
 */
import {
  KEvents,
  type KernelOptions,
  LiveShiftType,
  type PublicEvents,
  type Report,
  ReportTypes,
  VeskPlayerKernel,
  VideoRendererType,
} from "#player/kernel";
import type { AdaptiveSizeBox } from "../adaptive-size.ts";
import { MediaEvents, type PlayerError } from "../base/events.ts";
import { PLAYER_TAG } from "../base/log.ts";
import type { PlayerSettings, PlayerSource, WebPlayerOptions } from "../base/options.ts";
import { IS_MOBILE } from "../base/platform.ts";
import type { Layers } from "../layers.ts";
import { askToPlay } from "./ask-to-play.ts";
import {
  fatalHostErrors,
  type HostPlayer,
  type HostPlayerClass,
  type HostPlayerEvents,
  hostMediaEvents,
  hostPlayerClass,
} from "./host-player.ts";
import { KernelPlayback, type KernelPlaybackPlayer } from "./kernel-playback.ts";
import { Screenshots } from "./screenshots.ts";
import { isLiveFeedSource, NativeSourceParser, sourceOf, toKernelSource } from "./sources.ts";

export type EngineType = "unknown" | "pirel" | "vesk-player-kernel";

type MediaEvent = (typeof MediaEvents)[keyof typeof MediaEvents];

/** Beyond what a kernel needs: the settings that a host app's player starts with, and the picture's fit. */
interface PlaybackPlayer
  extends KernelPlaybackPlayer,
    Pick<
      PlayerSettings,
      | "defaultMuted"
      | "muted"
      | "defaultPlaybackRate"
      | "playbackRate"
      | "loop"
      | "disableAdaptive"
      | "bizData"
    > {
  readonly options: Pick<WebPlayerOptions, "logger">;
  readonly objectFit: string;
  applyObjectFit(): void;
}

interface Surroundings {
  player: PlaybackPlayer;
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

  /** That of the engine that was made last. */
  engineType: EngineType = "unknown";
  /** What the engine says; 0 until it does. */
  videoSize = { width: 0, height: 0 };

  /**
   * Holds a kernel's playback or the host's player, not both at once; undefined while there is no
   * source.
   */
  private engine: KernelPlayback | HostPlayer | undefined;
  /** Until it has broken, and then never again. */
  private isHostUsable = true;
  private startTimer = 0;
  readonly hostElement: HTMLElement | undefined;
  private readonly screenshots: Screenshots;
  /**
   * Its signal ties the listeners on the video element together, so that `destroy` removes them
   * with one call.
   */
  private readonly listening = new AbortController();

  constructor(private readonly view: Surroundings) {
    const { player, layers } = view;
    this.screenshots = new Screenshots(player.logger);
    // Only when the class was there before this player was made. Without the element
    // `startHostPlayer` declines, even if a class is handed over later.
    if (hostPlayerClass.current) this.hostElement = layers.addHostPlayerElement();
    const { signal } = this.listening;
    for (const event of Object.values(MediaEvents))
      layers.video.addEventListener(event, () => this.onMediaEvent(event), { signal });
  }

  setSrc(src: PlayerSource): void {
    // The preprocessing runs once, here: a function that is set later does not change a source
    // that is already stored.
    this.src = this.preprocessSrc ? this.preprocessSrc(src) : src;
    this.playbackRate = undefined;
  }

  get hasSource(): boolean {
    return Boolean(sourceOf(this));
  }

  /** What the kernel does, unless a host app's player has its place. */
  private get kernelPlayback(): KernelPlayback | undefined {
    return this.engine instanceof KernelPlayback ? this.engine : undefined;
  }

  get kernel(): VeskPlayerKernel | undefined {
    return this.kernelPlayback?.kernel;
  }

  get host(): HostPlayer | undefined {
    // The host's player is known by an interface only, which cannot be tested for at run time. So
    // what is not a `KernelPlayback` must be the host's, or undefined.
    return this.engine instanceof KernelPlayback ? undefined : this.engine;
  }

  get isLiveShift(): boolean {
    return this.kernelPlayback?.isLiveShift ?? false;
  }

  /** The engine of a new player waits for `startSoon`, so that the page can listen first. */
  createEngine({ start } = { start: true }): void {
    const { player, layers } = this.view;
    player.logger.i(PLAYER_TAG, "init kernel");
    layers.revealPoster();
    // The old kernel has to let go of the video element before another one gets it. A host's
    // player stays for now, as it may take the next source without being made anew.
    this.destroyKernel();
    this.reset();
    if (!this.hasSource) {
      this.destroyHostPlayer();
      // Removing the attribute does not stop the element by itself; `load` makes it drop the old
      // film.
      this.video.removeAttribute("src");
      this.video.load();
      return;
    }
    // A start still pending from `startSoon` looks up the engine when it fires, and would start
    // the new kernel a second time.
    if (start) clearTimeout(this.startTimer);
    if (this.startHostPlayer()) return;

    this.engineType = "vesk-player-kernel";
    player.logger.i(PLAYER_TAG, "kernel type", this.engineType);
    const kernel = new VeskPlayerKernel(this.video, this.kernelOptions());
    const playback = new KernelPlayback(kernel, this.video, player);
    // The engine is in its place and listened to before it starts, so that its first events find
    // both ready.
    this.engine = playback;
    this.listenTo(kernel);
    if (start) playback.start();
  }

  startSoon(): void {
    // Runs after the page's current script. By then the engine may be the host's, or gone, and
    // nothing is started.
    this.startTimer = window.setTimeout(() => this.kernelPlayback?.start());
  }

  private destroyKernel(): void {
    if (!this.kernelPlayback) return;
    this.kernelPlayback.destroy();
    this.engine = undefined;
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
    this.kernelPlayback?.load();
  }

  /** Loads the same source again, where it is. */
  refresh(): void {
    this.kernelPlayback?.refresh();
  }

  /** Resolves even when the browser refuses. */
  play(): Promise<void> {
    const { player } = this.view;
    player.logger.i(PLAYER_TAG, "call play", this.kernelPlayback?.phase);
    if (this.host) {
      // The element is asked as well, but its refusal is only logged: the caller gets the host's
      // promise.
      this.video.play().catch((reason) => {
        player.logger.i(PLAYER_TAG, "play, call play() fail.", reason);
      });
      return this.host.play();
    }
    // Without an engine the element itself is asked.
    return this.kernelPlayback?.play() ?? askToPlay(this.video, player, "play, call play() fail.");
  }

  pause(): void {
    this.view.player.logger.i(PLAYER_TAG, "call pause", this.kernelPlayback?.isLive);
    // Without a source it is the element that plays.
    (this.engine ?? this.video).pause();
  }

  jumpToLive(): void {
    this.kernelPlayback?.jumpToLive();
  }

  setLevel(when: "current" | "next", index: number): void {
    // With a host's player, or without a source, the request is logged and has no further effect.
    const { kernelPlayback } = this;
    this.view.player.logger.i(PLAYER_TAG, `call set ${when}Level`, index, kernelPlayback?.phase);
    kernelPlayback?.setLevel(when, index);
  }

  screenshot(): Promise<ImageData | undefined> {
    const { logger } = this.view.player;
    const { kernel } = this;
    if (this.host) {
      logger.i(PLAYER_TAG, "screenshot pirel");
      return this.host.screenshot();
    }
    // The kernel answers through an event rather than a return value. The id is what leads that
    // answer back to this request, in `listenTo`.
    if (kernel) return this.screenshots.request((id) => kernel.screenshot({ id }));
    logger.i(PLAYER_TAG, "screenshot player not ready.");
    return Promise.resolve(undefined);
  }

  private get video(): HTMLVideoElement {
    return this.view.layers.video;
  }

  private kernelOptions(): KernelOptions {
    const { player } = this.view;
    this.config ??= {};
    // What follows the page's config wins over it, so the page cannot set these three there.
    // Adaptive playback needs an explicit false in `disableAdaptive`; undefined leaves it off.
    const options: KernelOptions = {
      ...this.config,
      adaptive: player.disableAdaptive === false,
      liveShiftType: player.liveShiftType,
      ntp: false,
    };
    const source = sourceOf(this);
    if (isLiveFeedSource(source)) {
      player.logger.i(PLAYER_TAG, "live feed to media desc");
      options.src = toKernelSource(source, IS_MOBILE);
    } else options.src = source;
    if (this.preprocessUrl) options.preprocessUrl = this.preprocessUrl;
    // Only a default, unlike the line below: a value from the page's config stays.
    if (IS_MOBILE) options.nativeFirst ??= true;
    if (player.liveShiftType !== LiveShiftType.NONE) options.catchUpPausedLive = false;
    if (player.options.logger) options.logger = player.options.logger;
    return options;
  }

  private reset(): void {
    // The canvas, the error and the size belong to the last source and must not show with the
    // next.
    this.view.layers.showCanvas(undefined);
    this.view.setError(undefined);
    this.videoSize = { width: 0, height: 0 };
  }

  private listenTo(kernel: VeskPlayerKernel): void {
    const { player, setError } = this.view;
    kernel
      .on(KEvents.VIDEO_RENDERER_CHANGE, (change) => this.onRendererChange(change))
      .on(KEvents.MANIFEST_PARSED, (manifest) => {
        player.logger.i(PLAYER_TAG, KEvents.MANIFEST_PARSED);
        player.emit("manifestparsed", manifest);
      })
      .on(KEvents.LEVEL_SWITCHING, (level) => player.emit("levelswitching", level))
      .on(KEvents.LEVEL_SWITCHED, (level) => player.emit("levelswitched", level))
      .on(KEvents.LEVEL_SWITCH_PLAYING, (level) => player.emit("levelswitchplaying", level))
      .on(KEvents.LEVEL_SWITCH_FAILED, () => player.emit("levelswitchfailed"))
      .on(KEvents.LEVEL_UPDATED, (level) => player.emit("levelupdated", level))
      .on(KEvents.AUDIO_TRACK_SWITCHING, (track) => player.emit("audiotrackswitching", track))
      .on(KEvents.AUDIO_TRACK_SWITCHED, (track) => player.emit("audiotrackswitched", track))
      .on(KEvents.ERROR, ({ code, reason }) => setError({ code, message: reason }))
      .on(KEvents.REPORT, (report) => this.onReport(report))
      .on(KEvents.SCREENSHOT, (result) => {
        const image = "image" in result ? result.image : undefined;
        // As text, an id of 0 becomes "0" and still counts as one; only a missing id becomes
        // empty.
        const id = result.id === undefined ? "" : `${result.id}`;
        player.logger.i(
          PLAYER_TAG,
          `screenshot[${id}] kernel evt. id: ${id}  img: ${Boolean(image)}`,
        );
        // Also without an image, or whoever asked would wait on. A result without an id belongs to
        // no request here.
        if (id) this.screenshots.settle(id, image);
      });
  }

  private onRendererChange(change: PublicEvents["videoRendererChange"]): void {
    const { player, layers } = this.view;
    // Any renderer but a canvas, or none, takes the canvas away. The fit is applied after that,
    // once it is settled what shows the picture.
    layers.showCanvas(change?.type === VideoRendererType.canvas ? change.canvas : undefined);
    player.applyObjectFit();
    player.emit("videorendererchange", change);
  }

  private onReport(report: Report): void {
    const { player } = this.view;
    if (report.type === ReportTypes.MEDIA_INFO) {
      // Missing sizes count as 0. Before anything is known this equals the stored size, and
      // nothing happens.
      const { width = 0, height = 0 } = report.value;
      this.recordVideoSize(width, height);
      const { liveShiftType } = report.value;
      // The stream's own answer replaces the player's setting, which the choice of the next engine
      // and the options of the next kernel read.
      if (liveShiftType) player.liveShiftType = liveShiftType;
    }
    player.emit("report", report);
  }

  private recordVideoSize(width: number, height: number): void {
    const { videoSize } = this;
    // Reports may repeat a size; only a new one reaches the box and the listeners.
    if (width === videoSize.width && height === videoSize.height) return;
    this.videoSize = { width, height };
    this.view.sizeBox.updateVideoSize(width, height);
    // With a plain video element its own "resize" event tells the player's listeners, who would
    // otherwise hear it twice.
    if (this.view.layers.canvas || this.host) this.view.player.emit("resize");
  }

  /** Of the video element, or of the host's player in its place. */
  private onMediaEvent(event: MediaEvent): void {
    const { player, layers, sizeBox } = this.view;
    const { video } = layers;
    // These steps come before the event is passed on, so the player's listeners find them done.
    switch (event) {
      case "loadstart":
        // Undefined leaves the element with the rate it has after loading.
        if (this.playbackRate) video.playbackRate = this.playbackRate;
        break;
      case "loadeddata":
        // Data has come, so a failure is over; otherwise the next `play` would load the source
        // again.
        this.kernelPlayback?.recover();
        break;
      case "playing":
        if (!IS_MOBILE) layers.hidePoster();
        break;
      case "timeupdate":
        // On mobile "playing" does not remove the poster. It stays until time passes while the
        // element has enough data and is not paused.
        if (layers.isPosterShown && isRunning(video)) layers.hidePoster();
        break;
      case "resize":
        // While a canvas shows the picture, the engine alone knows its size.
        if (layers.canvas) return;
        // A width that the engine has reported comes before the element's own.
        if (!this.videoSize.width) sizeBox.updateVideoSize(video.videoWidth, video.videoHeight);
        break;
    }
    player.emit(event);
    // Corrects what `pause` or `jumpToLive` had assumed. As it comes after the emit,
    // "liveshiftchange" follows "seeked".
    if (event === "seeked") this.kernelPlayback?.readLiveShift();
  }

  /** Answers whether the host's player took the source. */
  private startHostPlayer(): boolean {
    const { player } = this.view;
    const HostPlayer = hostPlayerClass.current;
    // Each condition alone rules the host's player out: no mobile platform, an earlier fatal
    // error, or a live stream that can be sought back.
    const mayPlay = IS_MOBILE && this.isHostUsable && player.liveShiftType === LiveShiftType.NONE;
    const source = mayPlay ? NativeSourceParser(this.src) : undefined;
    if (!HostPlayer || !this.hostElement || !source) {
      // A host's player that served the last source has to make room for the kernel that follows.
      this.destroyHostPlayer();
      return false;
    }
    // `createEngine` has removed any kernel by now, so `engine` is either empty or the host's
    // player, which is used again.
    const host = this.host ?? this.createHostPlayer(HostPlayer, this.hostElement);
    host.src = source;
    player.emit("attribute:change:muted");
    return true;
  }

  private createHostPlayer(HostPlayer: HostPlayerClass, element: HTMLElement): HostPlayer {
    const { player } = this.view;
    player.logger.i(PLAYER_TAG, "pirel new instance.");
    const { defaultMuted, muted, defaultPlaybackRate, playbackRate, autoplay, loop } = player;
    // These are starting values, read once from the player. The source is not among them:
    // `startHostPlayer` sets it afterwards, on a new instance as on an old one.
    const host = new HostPlayer(element, player.logger, {
      defaultMuted,
      muted,
      defaultPlaybackRate,
      playbackRate,
      autoplay,
      loop,
      objectFit: player.objectFit || "contain",
      biz: player.bizData,
    });
    this.engine = host;
    this.engineType = "pirel";
    this.listenToHostPlayer(host);
    return host;
  }

  private listenToHostPlayer(host: HostPlayer): void {
    // These names are the same as the element's, so both go one way. "resize" is handled apart,
    // because the host sends the size along with it.
    for (const event of hostMediaEvents) host.on(event, () => this.onMediaEvent(event));
    host.on("loadedmetadata", () => {
      this.view.player.emit("loadedmetadata");
      // The host has no event of its own for the duration, which is taken to be known along with
      // the metadata.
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
      // What the host tells overrides the defaults: an error with only the code 3 becomes code 3
      // with an empty message.
      this.view.setError({ code: 0, message: "", ...originalError });
      return;
    }
    // Read first, because `createEngine` destroys this host.
    const wasAboutToPlay = host.actionOnReady === "play";
    // Has to be false before `createEngine` runs, which would otherwise give the source to the
    // same broken player again.
    this.isHostUsable = false;
    this.createEngine();
    // The new kernel starts by itself only with autoplay, so a film that was about to play is
    // asked for here.
    if (wasAboutToPlay) this.play();
  }

  private destroyHostPlayer(): void {
    // With a kernel in place this is undefined, so the kernel is left alone.
    if (!this.host) return;
    this.host.destroy();
    this.engine = undefined;
  }
}

function isRunning(video: HTMLVideoElement): boolean {
  // The highest ready state: the browser expects to play on without a stop.
  return video.readyState === video.HAVE_ENOUGH_DATA && !video.paused;
}
