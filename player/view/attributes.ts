import type { LogSink } from "#logging";
import { LiveShiftType } from "#player/base";
import type { LevelTimeInfo, VeskPlayerKernel } from "#player/kernel";
import type { AttributeEvent, PlayerError } from "./base/events.ts";
import { PLAYER_TAG } from "./base/log.ts";
import type { LiveTime, PlayerSettings } from "./base/options.ts";
import { redact } from "./base/redact.ts";
import type { EngineType } from "./engine/playback.ts";
import { sourceOf } from "./engine/sources.ts";
import type { AttributeOwner, PlayerParts } from "./player-parts.ts";

/** All that is read from a player, or written to it. */
export interface PlayerAttributes extends PlayerSettings {
  /** What can't be sought is ignored. */
  currentTime: number;
  /** Switches at once; -1 leaves the choice to the engine. */
  currentLevel: number;
  /** Switches where the new level follows without a stop. */
  nextLevel: number;
  audioTrack: number;
  currentVideoFrame: number;
  /** That of the container's style, which the page may also set there. */
  objectFit: string;
  /** For the engine there is now; the next one logs to the `logger` of the options. */
  outputLogger: LogSink | undefined;

  readonly networkState: number;
  readonly buffered: TimeRanges | undefined;
  readonly played: TimeRanges | undefined;
  readonly seekable: TimeRanges | undefined;
  readonly readyState: number;
  readonly seeking: boolean;
  readonly duration: number;
  readonly paused: boolean;
  readonly ended: boolean;
  readonly videoWidth: number;
  readonly videoHeight: number;
  readonly totalVideoFrames: number;
  readonly currentLevelTimeInfo: LevelTimeInfo | undefined;
  /** The engine's own record: what is written into it is reported. */
  readonly audienceStat: Record<string, unknown> | undefined;
  readonly videoFrameCallbackActivated: boolean;
  /** The last one, until another source comes. */
  readonly error: PlayerError | undefined;
  /** The live stream plays behind its live edge. */
  readonly isLiveShift: boolean;
  readonly kernel: VeskPlayerKernel | undefined;
  readonly kernelType: EngineType;
  readonly video: HTMLVideoElement | undefined;
  /** While the engine decodes in software. */
  readonly canvas: HTMLCanvasElement | undefined;
  /** Where a host app's own player draws. */
  readonly pirelDom: HTMLElement | undefined;
  readonly mainContainer: HTMLElement | undefined;
  readonly videoLayer: HTMLElement | undefined;
  readonly videoInteractiveLayer: HTMLElement | undefined;
}

interface Access<Value> {
  read(parts: PlayerParts): Value;
  /** Answers false where there is nothing to write to, which nobody is told. */
  write?(parts: PlayerParts, value: Value): unknown;
}

/** A number stays as it is once the page withdraws it. */
type Prop<Value> =
  | "number"
  | {
      withdrawn?: Value;
      /** The player may read another value than it was given: only a changed prop is written again. */
      isConverted?: true;
    };

/** What needs neither is only kept, in the options. */
type Attribute<Value> = (undefined extends Value ? Partial<Access<Value>> : Access<Value>) & {
  /** Tells that it was written. */
  event?: AttributeEvent;
  /** Written when the player is made, so that plugins hear of what the options hold. */
  atStart?: true;
  /** It is also a prop of the component. */
  prop?: Prop<Value>;
  /** Reads are logged at this level. */
  logsReads?: "v" | "i";
  /** Writes are logged by `write`, if at all. */
  isQuiet?: true;
};

/** In this order they are written: a source starts with the settings above it. */
export const attributes = {
  crossOrigin: {
    read: ({ video }) => video?.crossOrigin ?? null,
    write: ({ video }, value) => {
      if (video) video.crossOrigin = value;
    },
    event: "attribute:change:crossorigin",
    atStart: true,
    prop: { withdrawn: null, isConverted: true },
    logsReads: "v",
  },
  preload: {
    read: ({ preload }) => preload,
    write: (parts, value) => {
      parts.preload = value;
      if (parts.video) parts.video.preload = value;
    },
    event: "attribute:change:preload",
    atStart: true,
    prop: { withdrawn: "none" },
    logsReads: "v",
  },
  defaultPlaybackRate: {
    read: ({ video }) => video?.defaultPlaybackRate ?? 1,
    write: ({ players }, rate) => {
      for (const media of players) media.defaultPlaybackRate = rate;
    },
    event: "attribute:change:defaultplaybackrate",
    atStart: true,
    prop: "number",
    logsReads: "v",
  },
  playbackRate: {
    read: ({ video }) => video?.playbackRate ?? 1,
    write: ({ players, playback }, rate) => {
      for (const media of players) media.playbackRate = rate;
      if (playback) playback.playbackRate = rate;
    },
    event: "attribute:change:playbackrate",
    atStart: true,
    prop: "number",
  },
  autoplay: {
    read: ({ autoplay }) => autoplay,
    write: (parts, value) => {
      parts.autoplay = value;
      if (parts.host) parts.host.autoplay = value;
    },
    event: "attribute:change:autoplay",
    atStart: true,
    prop: { withdrawn: false },
  },
  loop: {
    read: ({ media }) => media?.loop ?? false,
    write: ({ video }, value) => {
      if (video) video.loop = value;
    },
    event: "attribute:change:loop",
    atStart: true,
    prop: { withdrawn: false },
  },
  controls: {
    read: ({ controls }) => controls,
    write: (parts, value) => {
      parts.controls = value;
    },
    event: "attribute:change:controls",
    atStart: true,
    prop: { withdrawn: "default" },
  },
  volume: {
    read: ({ host, video }) => (host ? 1 : (video?.volume ?? 1)),
    write: ({ video }, value) => {
      if (!video) return false;
      video.volume = Math.min(1, Math.max(0, value));
    },
    event: "attribute:change:volume",
    atStart: true,
    prop: "number",
    isQuiet: true,
  },
  muted: {
    read: ({ media }) => media?.muted ?? false,
    write: ({ player, players, video }, value) => {
      player.logger.i(PLAYER_TAG, `call set muted: ${value}, hasVideo: ${video !== undefined}`);
      for (const media of players) media.muted = value;
    },
    event: "attribute:change:muted",
    atStart: true,
    prop: { withdrawn: false },
    isQuiet: true,
  },
  defaultMuted: {
    read: ({ media }) => media?.defaultMuted ?? false,
    write: ({ players }, value) => {
      for (const media of players) media.defaultMuted = value;
    },
    event: "attribute:change:defaultmuted",
    atStart: true,
    prop: { withdrawn: false },
  },
  disablePictureInPicture: {
    read: ({ host, video }) => host !== undefined || (video?.disablePictureInPicture ?? false),
    write: ({ host, video }, value) => {
      if (host) return false;
      if (video) video.disablePictureInPicture = value;
    },
    event: "attribute:change:disablepictureinpicture",
    atStart: true,
    prop: { withdrawn: false },
  },
  disableRemotePlayback: {
    read: ({ host, video }) => host !== undefined || (video?.disableRemotePlayback ?? false),
    write: ({ host, video }, value) => {
      if (video && !host) video.disableRemotePlayback = value;
    },
    atStart: true,
    prop: { withdrawn: false },
  },
  disableAdaptive: { event: "attribute:change:disableadaptive", atStart: true, prop: {} },
  playsinline: {
    read: ({ video }) => video?.hasAttribute("playsinline") ?? false,
    write: ({ video }, value) => {
      if (!video) return false;
      // Older phones know it by other names.
      Reflect.set(video, "webKitPlaysInline", value);
      for (const name of ["playsinline", "webkit-playsinline", "x5-playsinline"]) {
        if (value) video.setAttribute(name, name);
        else video.removeAttribute(name);
      }
    },
    event: "attribute:change:playsinline",
    atStart: true,
    prop: { withdrawn: false },
  },
  liveShiftType: {
    read: ({ player }) => player.options.liveShiftType ?? LiveShiftType.NONE,
    write: ({ player }, type) => {
      player.options.liveShiftType = type;
    },
    event: "liveshifttypechange",
    atStart: true,
    prop: { withdrawn: "none" },
  },
  poster: {
    read: ({ poster }) => poster,
    write: (parts, address) => {
      parts.poster = address;
      parts.layers?.drawPoster(address);
    },
    event: "attribute:change:poster",
    prop: { withdrawn: "" },
  },
  src: {
    read: ({ playback }) => playback?.src ?? "",
    write: ({ player, playback }, src) => {
      playback?.setSrc(src);
      // Before the film is gone: the control bar takes its element out of the layout.
      player.emit("attribute:change:src");
      playback?.createEngine();
    },
    prop: { withdrawn: "", isConverted: true },
    logsReads: "v",
  },
  config: {
    read: ({ playback }) => playback?.config,
    write: ({ player, playback, host }, config) => {
      if (!playback) return false;
      const source = sourceOf(playback);
      playback.config = config;
      if (host) return false;
      if (sourceOf(playback) !== source) player.emit("attribute:change:src");
      playback.createEngine();
    },
    event: "attribute:change:config",
    prop: { isConverted: true },
    logsReads: "i",
  },

  videoId: { event: "attribute:change:videoid", prop: {}, isQuiet: true },
  disableDownload: { event: "attribute:change:disabledownload", prop: {} },
  disableHotkey: { event: "attribute:change:disablehotkey", prop: {} },
  disableMask: { event: "attribute:change:disablemask", prop: {} },
  showProgress: { event: "attribute:change:showprogress", prop: {} },
  showTime: { event: "attribute:change:showtime", prop: {} },
  prefetch: { event: "attribute:change:prefetch", prop: {} },
  showInfoPanel: { event: "attribute:change:showinfopanel", prop: {} },
  productName: { prop: {} },
  previewUrl: { event: "attribute:change:previewurl", prop: {} },
  maskUrl: { event: "attribute:change:maskurl", prop: {} },
  disableDanmaku: { event: "attribute:change:disabledanmaku", prop: {} },
  danmakuRendering: { event: "attribute:change:danmakurendering", prop: {} },
  showNext: { event: "attribute:change:shownext" },
  showPrev: { event: "attribute:change:showprev" },
  bizData: {
    write: ({ player, host }, data) => {
      player.logger.i(PLAYER_TAG, "set biz data", redact(data));
      player.options.bizData = data;
      if (data) host?.updateUserConfig({ biz: JSON.parse(JSON.stringify(data)) });
    },
    event: "attribute:change:bizdata",
    prop: {},
    isQuiet: true,
  },
  liveTime: {
    read: ({ player: { options } }) => copyTime(options.liveTime),
    write: ({ player }, time) => {
      player.logger.i(PLAYER_TAG, "set live time", time);
      player.options.liveTime = copyTime(time);
    },
    event: "attribute:change:livetime",
    isQuiet: true,
  },

  currentTime: {
    read: ({ media }) => media?.currentTime ?? 0,
    write: ({ player, players }, seconds) => {
      try {
        for (const media of players) media.currentTime = seconds;
      } catch (error) {
        player.logger.w(PLAYER_TAG, "set currentTime fail.", error);
      }
    },
    event: "attribute:change:currenttime",
    prop: "number",
  },
  currentLevel: {
    read: ({ kernel }) => kernel?.currentLevel ?? 0,
    write: ({ playback }, index) => playback?.setLevel("current", index),
    prop: "number",
    isQuiet: true,
  },
  nextLevel: {
    read: ({ kernel }) => kernel?.nextLevel ?? 0,
    write: ({ playback }, index) => playback?.setLevel("next", index),
    prop: "number",
    isQuiet: true,
  },
  audioTrack: {
    read: ({ kernel }) => kernel?.audioTrack ?? -1,
    write: ({ kernel }, index) => {
      if (!kernel) return false;
      kernel.audioTrack = index;
    },
    event: "attribute:change:audiotrack",
    prop: "number",
  },
  currentVideoFrame: {
    read: ({ kernel }) => kernel?.currentVideoFrame ?? 0,
    write: ({ kernel }, index) => {
      if (!kernel) return false;
      kernel.currentVideoFrame = index;
    },
    event: "attribute:change:currentframe",
    prop: "number",
  },
  objectFit: {
    read: ({ layers }) => layers?.objectFit ?? "",
    write: ({ player, layers }, value) => {
      if (layers) layers.container.style.objectFit = value;
      player.applyObjectFit();
    },
  },
  outputLogger: {
    read: ({ player }) => player.logger.getOutput(),
    write: ({ player, kernel }, sink) => {
      player.logger.i(PLAYER_TAG, "call set output logger");
      player.logger.setOutput(sink);
      if (kernel) kernel.outputLog = sink;
    },
    isQuiet: true,
  },

  networkState: { read: ({ video }) => video?.networkState ?? 0, logsReads: "v" },
  buffered: { read: ({ host, video }) => (host ? undefined : video?.buffered) },
  played: { read: ({ host, video }) => (host ? undefined : video?.played) },
  seekable: { read: ({ host, video }) => (host ? undefined : video?.seekable) },
  readyState: { read: ({ media }) => media?.readyState ?? 0 },
  seeking: { read: ({ media }) => media?.seeking ?? false },
  duration: { read: ({ media }) => media?.duration ?? Number.NaN },
  paused: { read: ({ media }) => media?.paused ?? true },
  ended: { read: ({ media }) => media?.ended ?? false },
  videoWidth: {
    read: ({ playback, video }) => playback?.videoSize.width || (video?.videoWidth ?? 0),
  },
  videoHeight: {
    read: ({ playback, video }) => playback?.videoSize.height || (video?.videoHeight ?? 0),
  },
  totalVideoFrames: { read: ({ kernel }) => kernel?.totalVideoFrames ?? 0 },
  currentLevelTimeInfo: { read: ({ kernel }) => kernel?.currentLevelTimeInfo },
  audienceStat: { read: ({ kernel }) => kernel?.getAudienceStat() },
  videoFrameCallbackActivated: {
    read: ({ host, kernel }) => !host && (kernel?.videoFrameCallbackActivated ?? false),
  },
  error: { read: ({ error }) => error, logsReads: "i" },
  isLiveShift: { read: ({ playback }) => playback?.isLiveShift ?? false },
  kernel: { read: ({ kernel }) => kernel },
  kernelType: { read: ({ playback }) => playback?.engineType ?? "unknown" },
  video: { read: ({ video }) => video },
  canvas: { read: ({ layers }) => layers?.canvas },
  pirelDom: { read: ({ playback }) => playback?.hostElement },
  mainContainer: { read: ({ layers }) => layers?.container },
  videoLayer: { read: ({ layers }) => layers?.videoLayer },
  videoInteractiveLayer: { read: ({ layers }) => layers?.interactiveLayer },
} satisfies { [Name in keyof PlayerAttributes]: Attribute<PlayerAttributes[Name]> };

const copyTime = (time: LiveTime | undefined) => time && { start: time.start, end: time.end };

export const attributeEntries: [string, Attribute<unknown>][] = Object.entries(attributes);

/** Gives all players their attributes. */
export function defineAttributes<Player extends AttributeOwner>(
  prototype: Player,
  partsOf: (player: Player) => PlayerParts,
): void {
  for (const [name, attribute] of attributeEntries) {
    const { read, write, event, logsReads, isQuiet } = attribute;
    function get(this: Player): unknown {
      if (logsReads) this.logger[logsReads](PLAYER_TAG, `call get ${name}`);
      return read ? read(partsOf(this)) : Reflect.get(this.options, name);
    }
    function set(this: Player, value: unknown): void {
      if (!isQuiet) this.logger.i(PLAYER_TAG, `call set ${name}`, redact(value));
      if (!write) Reflect.set(this.options, name, value);
      else if (write(partsOf(this), value) === false) return;
      if (event) this.emit(event);
    }
    const isReadonly = read !== undefined && write === undefined;
    // The component's handle, a proxy, may only ignore writes to what is configurable.
    const property = { configurable: true, get };
    Object.defineProperty(prototype, name, isReadonly ? property : { ...property, set });
  }
}

/** What the browser refuses, a playback rate of 17 for one, is logged and else ignored. */
export function tryToSet(player: AttributeOwner, name: string, value: unknown): void {
  try {
    Reflect.set(player, name, value);
  } catch (error) {
    player.logger.w(PLAYER_TAG, `${name} can't be set`, error);
  }
}
