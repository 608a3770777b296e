import { type Logger, LogLevel, printVersion } from "#logging";
import type { KernelOptions } from "#player/kernel";
import { AdaptiveSizeBox } from "./adaptive-size.ts";
import { PlayerAttributes } from "./attributes.ts";
import { type FullscreenType, PlayerErrorCode, SubContainerType } from "./base/enums.ts";
import type { PlayerError, PlayerEventPayloads } from "./base/events.ts";
import { PlayerIdCounter } from "./base/identity.ts";
import { createPlayerLogger } from "./base/log.ts";
import type { PlayerSource, WebPlayerOptions } from "./base/options.ts";
import { redact } from "./base/redact.ts";
import { type HostPlayerClass, hostPlayerClass } from "./engine/host-player.ts";
import { Playback, TAG } from "./engine/playback.ts";
import { FullscreenController } from "./fullscreen.ts";
import { Layers } from "./layers.ts";
import type { Plugin, PluginClass } from "./plugin/player-plugin.ts";
import { PluginBase } from "./plugin/registry.ts";

const VERSION = "1.1.0";

/** Written as attributes where the page gives them. */
const plainOptions = [
  "autoplay",
  "loop",
  "controls",
  "muted",
  "defaultMuted",
  "disablePictureInPicture",
  "disableRemotePlayback",
  "disableAdaptive",
  "playsinline",
  "liveShiftType",
] as const;

/**
 * A player that behaves like a media element inside a container of the page. It shows the picture
 * alone: all else is drawn by plugins.
 */
export class WebPlayer extends PlayerAttributes {
  static readonly version = VERSION;
  static readonly packVersion = VERSION;

  readonly version = VERSION;
  readonly packVersion = VERSION;
  readonly instanceId = PlayerIdCounter.next();
  readonly logger: Logger;

  private readonly plugins = new PluginBase();
  private readonly fullscreen: FullscreenController;
  private readonly sizeBox: AdaptiveSizeBox | undefined;
  private readonly styleObserver = new MutationObserver(() => this.applyObjectFit());

  /** @param container an element, or a selector that finds it */
  constructor(
    container: string | HTMLElement,
    readonly options: WebPlayerOptions = {},
  ) {
    super();
    this.logger = createPlayerLogger(this.instanceId, options.logger);
    const level = this.logger.getLevel();
    if (level !== LogLevel.NONE && level !== LogLevel.ERROR) printVersion(TAG, VERSION);
    this.logger.i(TAG, VERSION, VERSION, this.instanceId, `${container}`, redact(options));

    if (options.controls !== undefined) this.controls = options.controls;
    this.fullscreen = new FullscreenController(this.logger, (change) =>
      this.emit("fullscreenchange", change),
    );
    const isSelector = typeof container === "string";
    const element = isSelector ? document.querySelector<HTMLElement>(container) : container;
    if (!element) {
      const message = `container not found.${container}`;
      this.logger.e(TAG, message);
      this.setError({ code: PlayerErrorCode.CTOR_ERROR, message });
      return;
    }
    const id = isSelector ? container : `xq_${Math.floor(Math.random() * 1000)}`;
    this.sizeBox = new AdaptiveSizeBox(this.logger, element);
    this.layers = new Layers(element, id);
    this.playback = new Playback({
      ...{ player: this, layers: this.layers, sizeBox: this.sizeBox },
      setError: (error) => this.setError(error),
    });
    this.styleObserver.observe(element, { attributeFilter: ["style"] });
    this.applyObjectFit();

    this.plugins.initialize(options.plugins);
    this.plugins.beforeInstallPlugins(this, options.plugins);
    this.applyOptions(this.playback);
    const { hasSource } = this.playback;
    if (hasSource) this.playback.createEngine({ start: false });
    this.plugins.afterInstallPlugins(this, options.plugins);
    if (hasSource) this.playback.startSoon();
    this.logger.i(TAG, "constructor completed.");
  }

  /** For all players made afterwards. */
  static register(plugin: PluginClass, position?: string): void {
    PluginBase.register(plugin, position);
  }

  static deregister(plugin: string | PluginClass): void {
    PluginBase.deregister(plugin);
  }

  /** A host app hands over its own player, which then plays on mobile devices. */
  static setPirel(playerClass: HostPlayerClass | undefined): void {
    hostPlayerClass.current = playerClass;
  }

  // Playback

  load(): void {
    this.logger.i(TAG, "call load");
    this.playback?.load();
  }

  /** Resolves even when the browser refuses. */
  async play(): Promise<void> {
    await this.playback?.play();
  }

  pause(): void {
    this.playback?.pause();
  }

  /** Loads the same source again. */
  refresh(): void {
    this.logger.i(TAG, "call refresh");
    this.playback?.refresh();
  }

  jumpToLive(): void {
    this.logger.i(TAG, `call jumpToLive type: ${this.liveShiftType}`);
    this.playback?.jumpToLive();
  }

  /** The stream's own time stamp for a media time, both in ms; 0 when it isn't known. */
  getStreamTime(mediaMs: number): number {
    return (!this.host && this.kernel?.getStreamTime(mediaMs)) || 0;
  }

  /** The picture of this moment; nothing when none comes in time. */
  async screenshot(): Promise<ImageData | undefined> {
    return this.playback?.screenshot();
  }

  /** 0 when there is nothing to wait for. */
  requestVideoFrameCallback(callback: VideoFrameRequestCallback): number {
    return (!this.host && this.kernel?.requestVideoFrameCallback(callback)) || 0;
  }

  cancelVideoFrameCallback(id: number): void {
    if (!this.host) this.kernel?.cancelVideoFrameCallback(id);
  }

  /** Rewrites every source that comes from now on. */
  setPreprocessSrcFunc(process: (src: PlayerSource) => PlayerSource): void {
    if (this.playback) this.playback.preprocessSrc = process;
  }

  /** Rewrites the addresses that are requested, from the next source on. */
  setPreprocessURL(process: KernelOptions["preprocessUrl"]): void {
    if (this.playback) this.playback.preprocessUrl = process;
  }

  // Fullscreen and picture in picture

  /** Can be passed on as it is. */
  readonly requestFullscreen = (type?: FullscreenType): void => {
    this.logger.i(TAG, "requestFullscreen");
    const { host, mainContainer } = this;
    if (!mainContainer || this.isFullscreen(type)) return;
    if (host) host.fullScreen("portrait");
    else this.fullscreen.requestFull(mainContainer, type);
  };

  readonly exitFullscreen = (type?: FullscreenType): void => {
    this.logger.i(TAG, "exitFullscreen");
    if (!this.mainContainer) return;
    if (this.host) this.host.exitFullScreen();
    else if (this.fullscreen.isFull(type)) this.fullscreen.exitFull(type);
  };

  isFullscreen(type?: FullscreenType): boolean {
    return this.host ? this.host.isFullscreen() : this.fullscreen.isFull(type);
  }

  isFullscreenAvailable(type?: FullscreenType): boolean {
    return this.host !== undefined || this.fullscreen.isFullscreenAvailable(type);
  }

  async requestPictureInPicture(): Promise<PictureInPictureWindow> {
    this.logger.i(TAG, "call requestPictureInPicture");
    if (this.host) throw new Error("not support requestPictureInPicture. pirel");
    if (!this.video || !this.isPictureInPictureAvailable())
      throw new Error("not support requestPictureInPicture");
    return this.video.requestPictureInPicture();
  }

  isPictureInPictureAvailable(): boolean {
    return !this.host && "requestPictureInPicture" in HTMLVideoElement.prototype;
  }

  // Plugins

  /** A new element for a plugin to draw in. */
  createSubContainer(type: SubContainerType = SubContainerType.DEFAULT): HTMLDivElement {
    if (!this.layers) throw new Error("cteate sub container error. no parent found.");
    return this.layers.createSubContainer(type);
  }

  removeSubContainer(element: HTMLElement): void {
    element.remove();
  }

  getPluginInstance(label: string): Plugin | undefined {
    return this.plugins.getPlugin(label);
  }

  getAllPlugins(): Plugin[] {
    return this.plugins.getAllPlugins();
  }

  override removeAllListeners(event?: keyof PlayerEventPayloads): this {
    this.logger.i(TAG, "call removeAllListeners");
    return super.removeAllListeners(event);
  }

  /** The container keeps its shape, its class and its role. */
  destroy(): void {
    this.logger.i(TAG, "call destroy");
    this.styleObserver.disconnect();
    this.playback?.stopWaiting();
    this.plugins.beforeUninstallPlugins(this);
    super.removeAllListeners();
    this.playback?.destroy();
    this.sizeBox?.destroy();
    this.fullscreen.destroy();
    this.leavePictureInPicture();
    this.layers?.destroy();
    this.removeAllListeners();
    this.plugins.afterUninstallPlugins(this);
    // Nothing that is written from now on may start an engine.
    this.playback = undefined;
    this.layers = undefined;
  }

  /** Its own small window would outlive the film in it. */
  private async leavePictureInPicture(): Promise<void> {
    if (!this.video || document.pictureInPictureElement !== this.video) return;
    try {
      await document.exitPictureInPicture();
    } catch (reason) {
      this.logger.i(TAG, "picture in picture can't be left", reason);
    }
  }

  /** Through the setters, so that plugins hear of each. */
  private applyOptions(playback: Playback): void {
    const { options } = this;
    this.logger.i(TAG, "parse data.", redact(options));
    if (options.src) playback.setSrc(options.src);
    if (options.config) playback.config = options.config;
    const { defaultPlaybackRate, playbackRate, volume } = options;
    if (options.crossOrigin) this.crossOrigin = options.crossOrigin;
    if (options.preload !== undefined) this.preload = options.preload;
    if (isNumber(defaultPlaybackRate)) this.defaultPlaybackRate = defaultPlaybackRate;
    if (isNumber(playbackRate)) this.playbackRate = playbackRate;
    if (isNumber(volume)) this.volume = volume;
    for (const name of plainOptions)
      if (options[name] !== undefined) Reflect.set(this, name, options[name]);
    this.poster = options.poster ?? "";
  }

  /** Later, so that those who listen right after the constructor hear of it. */
  private setError(error: PlayerError | undefined): void {
    this.lastError = error;
    if (!error) return;
    setTimeout(() => {
      // Another source has come meanwhile.
      if (!this.lastError) return;
      try {
        this.emit("error", error);
      } catch (failure) {
        this.logger.e(TAG, "an error listener failed", failure);
      }
    });
  }
}

function isNumber(value: number | undefined): value is number {
  return Number.isFinite(value);
}
