import { type Logger, LogLevel, printVersion } from "#logging";
import { TypedEmitter } from "#player/base";
import type { KernelOptions } from "#player/kernel";
import { AdaptiveSizeBox } from "./adaptive-size.ts";
import {
  attributeEntries,
  defineAttributes,
  type PlayerAttributes,
  tryToSet,
} from "./attributes.ts";
import { type FullscreenType, PlayerErrorCode, SubContainerType } from "./base/enums.ts";
import type { PlayerError, PlayerEventPayloads } from "./base/events.ts";
import { PlayerIdCounter } from "./base/identity.ts";
import { createPlayerLogger, PLAYER_TAG } from "./base/log.ts";
import type { PlayerSource, WebPlayerOptions } from "./base/options.ts";
import { redact } from "./base/redact.ts";
import { type HostPlayerClass, hostPlayerClass } from "./engine/host-player.ts";
import { Playback } from "./engine/playback.ts";
import { FullscreenController } from "./fullscreen.ts";
import { Layers } from "./layers.ts";
import { PlayerParts } from "./player-parts.ts";
import type { Plugin, PluginClass } from "./plugin/plugin.ts";
import { PluginBase } from "./plugin/registry.ts";

const VERSION = "1.1.0";

export interface WebPlayer extends PlayerAttributes {}

/**
 * A player that behaves like a media element inside a container of the page. It shows the picture
 * alone: all else is drawn by plugins.
 */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: `defineAttributes` gives it what the interface promises.
export class WebPlayer extends TypedEmitter<PlayerEventPayloads> {
  static {
    defineAttributes(WebPlayer.prototype, (player) => player.parts);
  }

  static readonly version = VERSION;
  static readonly packVersion = VERSION;

  readonly version = VERSION;
  readonly packVersion = VERSION;
  readonly instanceId = PlayerIdCounter.next();
  readonly logger: Logger;

  private readonly parts = new PlayerParts(this);
  private readonly plugins = new PluginBase();
  private readonly fullscreen: FullscreenController;
  private readonly sizeBox: AdaptiveSizeBox | undefined;
  private readonly styleObserver = new MutationObserver(() => this.applyObjectFit());

  /** @param container an element, or a selector that finds it */
  constructor(
    container: string | HTMLElement,
    readonly options: WebPlayerOptions = {},
  ) {
    super(30);
    this.logger = createPlayerLogger(this.instanceId, options.logger);
    const level = this.logger.getLevel();
    if (level !== LogLevel.NONE && level !== LogLevel.ERROR) printVersion(PLAYER_TAG, VERSION);
    this.logger.i(PLAYER_TAG, VERSION, VERSION, this.instanceId, `${container}`, redact(options));

    if (options.controls !== undefined) this.controls = options.controls;
    this.fullscreen = new FullscreenController(this.logger, (change) =>
      this.emit("fullscreenchange", change),
    );
    const isSelector = typeof container === "string";
    const element = isSelector ? document.querySelector<HTMLElement>(container) : container;
    if (!element) {
      const message = `container not found.${container}`;
      this.logger.e(PLAYER_TAG, message);
      this.setError({ code: PlayerErrorCode.CTOR_ERROR, message });
      return;
    }
    const id = isSelector ? container : `xq_${Math.floor(Math.random() * 1000)}`;
    this.sizeBox = new AdaptiveSizeBox(this.logger, element);
    const layers = new Layers(element, id);
    const playback = new Playback({
      player: this,
      layers,
      sizeBox: this.sizeBox,
      setError: (error) => this.setError(error),
    });
    this.parts.layers = layers;
    this.parts.playback = playback;
    this.styleObserver.observe(element, { attributeFilter: ["style"] });
    this.applyObjectFit();

    this.plugins.initialize(options.plugins);
    this.plugins.beforeInstallPlugins(this, options.plugins);
    this.applyOptions(playback);
    const { hasSource } = playback;
    if (hasSource) playback.createEngine({ start: false });
    this.plugins.afterInstallPlugins(this, options.plugins);
    if (hasSource) playback.startSoon();
    this.logger.i(PLAYER_TAG, "constructor completed.");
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
    this.logger.i(PLAYER_TAG, "call load");
    this.parts.playback?.load();
  }

  /** Resolves even when the browser refuses. */
  async play(): Promise<void> {
    await this.parts.playback?.play();
  }

  pause(): void {
    this.parts.playback?.pause();
  }

  /** Loads the same source again. */
  refresh(): void {
    this.logger.i(PLAYER_TAG, "call refresh");
    this.parts.playback?.refresh();
  }

  jumpToLive(): void {
    this.logger.i(PLAYER_TAG, `call jumpToLive type: ${this.liveShiftType}`);
    this.parts.playback?.jumpToLive();
  }

  /** The stream's own time stamp for a media time, both in ms; 0 when it isn't known. */
  getStreamTime(mediaMs: number): number {
    if (this.parts.host) return 0;
    return this.kernel?.getStreamTime(mediaMs) || 0;
  }

  /** The picture of this moment; nothing when none comes in time. */
  async screenshot(): Promise<ImageData | undefined> {
    return this.parts.playback?.screenshot();
  }

  /** 0 when there is nothing to wait for. */
  requestVideoFrameCallback(callback: VideoFrameRequestCallback): number {
    if (this.parts.host) return 0;
    return this.kernel?.requestVideoFrameCallback(callback) ?? 0;
  }

  cancelVideoFrameCallback(id: number): void {
    if (!this.parts.host) this.kernel?.cancelVideoFrameCallback(id);
  }

  /** Rewrites every source that comes from now on. */
  setPreprocessSrcFunc(process: (src: PlayerSource) => PlayerSource): void {
    if (this.parts.playback) this.parts.playback.preprocessSrc = process;
  }

  /** Rewrites the addresses that are requested, from the next source on. */
  setPreprocessURL(process: KernelOptions["preprocessUrl"]): void {
    if (this.parts.playback) this.parts.playback.preprocessUrl = process;
  }

  // Fullscreen and picture in picture

  /** Can be passed on as it is. */
  readonly requestFullscreen = (type?: FullscreenType): void => {
    this.logger.i(PLAYER_TAG, "requestFullscreen");
    const { mainContainer } = this;
    const { host } = this.parts;
    if (!mainContainer || this.isFullscreen(type)) return;
    if (host) host.fullScreen("portrait");
    else this.fullscreen.requestFull(mainContainer, type);
  };

  readonly exitFullscreen = (type?: FullscreenType): void => {
    this.logger.i(PLAYER_TAG, "exitFullscreen");
    if (!this.mainContainer) return;
    if (this.parts.host) this.parts.host.exitFullScreen();
    else if (this.fullscreen.isFull(type)) this.fullscreen.exitFull(type);
  };

  isFullscreen(type?: FullscreenType): boolean {
    return this.parts.host ? this.parts.host.isFullscreen() : this.fullscreen.isFull(type);
  }

  isFullscreenAvailable(type?: FullscreenType): boolean {
    return this.parts.host !== undefined || this.fullscreen.isFullscreenAvailable(type);
  }

  async requestPictureInPicture(): Promise<PictureInPictureWindow> {
    this.logger.i(PLAYER_TAG, "call requestPictureInPicture");
    if (this.parts.host) throw new Error("not support requestPictureInPicture. pirel");
    if (!this.video || !this.isPictureInPictureAvailable())
      throw new Error("not support requestPictureInPicture");
    return this.video.requestPictureInPicture();
  }

  isPictureInPictureAvailable(): boolean {
    return !this.parts.host && "requestPictureInPicture" in HTMLVideoElement.prototype;
  }

  /** Takes over what the page has written into the container's style. */
  applyObjectFit(): void {
    const { objectFit, poster } = this;
    const { layers, host } = this.parts;
    if (!layers) return;
    this.logger.i(PLAYER_TAG, `apply objectFit: ${objectFit}`);
    layers.applyObjectFit();
    if (host) host.objectFit = objectFit || "contain";
    this.emit("objectfitchange");
    if (poster) layers.drawPoster(poster);
  }

  // Plugins

  /** A new element for a plugin to draw in. */
  createSubContainer(type: SubContainerType = SubContainerType.DEFAULT): HTMLDivElement {
    if (!this.parts.layers) throw new Error("cteate sub container error. no parent found.");
    return this.parts.layers.createSubContainer(type);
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
    this.logger.i(PLAYER_TAG, "call removeAllListeners");
    return super.removeAllListeners(event);
  }

  /** The container keeps its shape, its class and its role. */
  destroy(): void {
    this.logger.i(PLAYER_TAG, "call destroy");
    this.styleObserver.disconnect();
    this.parts.playback?.stopWaiting();
    this.plugins.beforeUninstallPlugins(this);
    super.removeAllListeners();
    this.parts.playback?.destroy();
    this.sizeBox?.destroy();
    this.fullscreen.destroy();
    this.leavePictureInPicture();
    this.parts.layers?.destroy();
    this.removeAllListeners();
    this.plugins.afterUninstallPlugins(this);
    // Nothing that is written from now on may start an engine.
    this.parts.playback = undefined;
    this.parts.layers = undefined;
  }

  /** Its own small window would outlive the film in it. */
  private async leavePictureInPicture(): Promise<void> {
    if (!this.video || document.pictureInPictureElement !== this.video) return;
    try {
      await document.exitPictureInPicture();
    } catch (reason) {
      this.logger.i(PLAYER_TAG, "picture in picture can't be left", reason);
    }
  }

  /** Through the setters, so that plugins hear of each. */
  private applyOptions(playback: Playback): void {
    const { options } = this;
    this.logger.i(PLAYER_TAG, "parse data.", redact(options));
    if (options.src) playback.setSrc(options.src);
    if (options.config) playback.config = options.config;
    for (const [name, { atStart }] of attributeEntries) {
      if (!atStart) continue;
      const value: unknown = Reflect.get(options, name);
      const isGiven = typeof value === "number" ? Number.isFinite(value) : value !== undefined;
      if (isGiven) tryToSet(this, name, value);
    }
    this.poster = options.poster ?? "";
  }

  /** Later, so that those who listen right after the constructor hear of it. */
  private setError(error: PlayerError | undefined): void {
    this.parts.error = error;
    if (!error) return;
    setTimeout(() => {
      // Another source has come meanwhile.
      if (!this.parts.error) return;
      try {
        this.emit("error", error);
      } catch (failure) {
        this.logger.e(PLAYER_TAG, "an error listener failed", failure);
      }
    });
  }
}
