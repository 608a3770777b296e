/*
 * Answers and takes media attributes for a player, whether the video element or a host app's
 * player does the playing. Reads of the playing state go through `media`, which prefers the host;
 * settings meant for both are written through `players`. Some values are stored here instead of
 * being read back from the element. Without layers or playback, getters fall back to defaults, and
 * most writes still send their event.
 */
import type { Logger } from "#logging";
import { TypedEmitter } from "#player/base";
import type { PlayerEventPayloads } from "./base/events.ts";
import type { Controls, Preload } from "./base/options.ts";
import { redact } from "./base/redact.ts";
import { type Playback, TAG } from "./engine/playback.ts";
import type { Layers } from "./layers.ts";

/**
 * What a player has in common with a media element, under the same names. A write is told by an
 * "attribute:change:..." event. A host app's own player answers in the element's place while it
 * plays.
 */
export abstract class MediaAttributes extends TypedEmitter<PlayerEventPayloads> {
  abstract readonly logger: Logger;
  /** Neither is there when the container wasn't found. */
  protected layers: Layers | undefined;
  protected playback: Playback | undefined;

  /**
   * Kept here rather than read back: the element isn't told of `autoplay` or `controls`, and on a
   * desktop its `poster` may be a placeholder.
   */
  private storedAutoplay = false;
  private storedPreload: Preload = "none";
  private storedPoster = "";
  private storedControls: Controls = "default";

  constructor() {
    super(30);
  }

  get video(): HTMLVideoElement | undefined {
    return this.layers?.video;
  }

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
    // Stored first, so that the value can be read back even without an element.
    this.storedPreload = value;
    if (this.video) this.video.preload = value;
    this.emit("attribute:change:preload");
  }

  get buffered(): TimeRanges | undefined {
    // The element's ranges would say nothing of what the host plays, so none are given.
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
    // The host goes first; if it throws, the element isn't moved either. The event follows in both
    // cases.
    try {
      if (this.host) this.host.currentTime = seconds;
      if (this.video) this.video.currentTime = seconds;
    } catch (error) {
      this.logger.w(TAG, "set currentTime fail.", error);
    }
    this.emit("attribute:change:currenttime");
  }

  get duration(): number {
    // NaN is also what a media element gives while it doesn't know its length.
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
    // Read from the element even while a host plays; the setter gives both the same rate.
    return this.video?.playbackRate ?? 1;
  }

  set playbackRate(rate: number) {
    this.logWrite("playbackRate", rate);
    for (const media of this.players) media.playbackRate = rate;
    if (this.playback) this.playback.playbackRate = rate;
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
    // A host's volume isn't asked for: it counts as full.
    return this.host ? 1 : (this.video?.volume ?? 1);
  }

  /** What lies outside 0 to 1 is brought within. */
  set volume(value: number) {
    // Without an element nothing is stored, so no event is sent either.
    if (!this.video) return;
    // 1.7 becomes 1 and -0.2 becomes 0; the element itself would throw for both.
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
    // With `||` rather than `??`, an engine that reports a width of 0 gives way to the element's.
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
    // While a host plays, picture-in-picture counts as disabled, whatever the element says.
    return this.host !== undefined || (this.video?.disablePictureInPicture ?? false);
  }

  set disablePictureInPicture(value: boolean) {
    this.logWrite("disablePictureInPicture", value);
    // The write is logged and then dropped: the element keeps its value and no event tells of a
    // change.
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
    // Only the standard attribute is read; the setter keeps the older ones in step with it.
    return this.video?.hasAttribute("playsinline") ?? false;
  }

  /** Phones would else play in fullscreen; older ones know it by other names. */
  set playsinline(value: boolean) {
    this.logWrite("playsinline", value);
    const { video } = this;
    if (!video) return;
    Reflect.set(video, "webKitPlaysInline", value);
    for (const name of ["playsinline", "webkit-playsinline", "x5-playsinline"]) {
      // Presence alone switches a boolean attribute on, whatever its value, so false has to remove
      // it.
      if (value) video.setAttribute(name, name);
      else video.removeAttribute(name);
    }
    this.emit("attribute:change:playsinline");
  }

  /**
   * Asked of the engine each time and not kept, so a host that comes or goes is noticed at the
   * next read.
   */
  protected get host() {
    return this.playback?.host;
  }

  protected logRead(attribute: string): void {
    this.logger.v(TAG, `call get ${attribute}`);
  }

  protected logWrite(attribute: string, value: unknown): void {
    // Values go through `redact` on their way to the log; a setter that logs by itself goes past
    // that.
    this.logger.i(TAG, `call set ${attribute}`, redact(value));
  }

  /** What plays. */
  private get media() {
    // The choice is between the objects, not their values: once a host is there, a value it lacks
    // falls to the getter's default and not to the element's.
    return this.host ?? this.video;
  }

  /** What takes settings: the element also keeps those of a host app's player. */
  private get players() {
    // Host first, then the element. The list is empty when there is neither, so the setters' loops
    // do nothing and their events still go out.
    return [this.host, this.video].filter((player) => player !== undefined);
  }
}
