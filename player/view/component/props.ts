import type { CSSProperties, ReactNode, Ref } from "react";
import type { PlayerEvent, PlayerEventPayloads } from "../base/events.ts";
import type { WebPlayerOptions } from "../base/options.ts";
import type { WebPlayer } from "../web-player.ts";
import type { WebPlayerHandle } from "./handle.ts";

/** Where React spells a name in its own way. */
const attributeNames: Readonly<Record<string, string>> = {
  autoPlay: "autoplay",
  playsInline: "playsinline",
};

export const attributeOf = (name: string): string => attributeNames[name] ?? name;

/**
 * The props that become attributes of the player, with what each is once the page withdraws it.
 * They are written in this order: a source starts with the settings above it, and takes its
 * thumbnails with it when it goes.
 */
const attributeProps = {
  crossOrigin: null,
  preload: "none",
  autoPlay: false,
  loop: false,
  muted: false,
  defaultMuted: false,
  playsInline: false,
  disableAdaptive: undefined,
  liveShiftType: "none",
  src: "",
  config: undefined,
  videoId: undefined,
  controls: "default",
  poster: "",
  disablePictureInPicture: false,
  disableRemotePlayback: false,
  disableDownload: undefined,
  disableHotkey: undefined,
  disableMask: undefined,
  showProgress: undefined,
  showTime: undefined,
  prefetch: undefined,
  showInfoPanel: undefined,
  productName: undefined,
  previewUrl: undefined,
  maskUrl: undefined,
  disableDanmaku: undefined,
  danmakuRendering: undefined,
  bizData: undefined,
} as const;

/** Those that stay as they are unless the page gives a number. */
const numberProps = [
  "defaultPlaybackRate",
  "playbackRate",
  "volume",
  "currentTime",
  "currentLevel",
  "nextLevel",
  "audioTrack",
  "currentVideoFrame",
] as const;

/** The player may read another value than it was given: only a changed prop is written again. */
const convertedProps: readonly string[] = ["src", "config", "crossOrigin"];

/** Each takes the payload of its event; most events have none. */
const callbackEvents = {
  onLoadStart: "loadstart",
  onProgress: "progress",
  onSuspend: "suspend",
  onAbort: "abort",
  onError: "error",
  onEmptied: "emptied",
  onStalled: "stalled",
  onLoadedMetadata: "loadedmetadata",
  onLoadedData: "loadeddata",
  onCanPlay: "canplay",
  onCanPlayThrough: "canplaythrough",
  onPlaying: "playing",
  onWaiting: "waiting",
  onSeeking: "seeking",
  onSeeked: "seeked",
  onEnded: "ended",
  onDurationChange: "durationchange",
  onTimeUpdate: "timeupdate",
  onPlay: "play",
  onPause: "pause",
  onRateChange: "ratechange",
  onResize: "resize",
  onVolumeChange: "volumechange",
  onManifestParsed: "manifestparsed",
  onLevelSwitching: "levelswitching",
  onLevelSwitched: "levelswitched",
  onLevelSwitchPlaying: "levelswitchplaying",
  onLevelSwitchFailed: "levelswitchfailed",
  onLevelUpdated: "levelupdated",
  onAudioTrackSwitching: "audiotrackswitching",
  onAudioTrackSwitched: "audiotrackswitched",
  onFullscreenChange: "fullscreenchange",
  onClickNext: "clicknext",
  onClickRegister: "clickregister",
  onClickLogin: "clicklogin",
  onClickVip: "clickvip",
  onInteraction: "interaction",
  onAttributeChange: "attribute:change",
  onReport: "report",
} as const satisfies Record<string, PlayerEvent>;

type CallbackProp = keyof typeof callbackEvents;

type Callbacks = {
  [Prop in CallbackProp]?: (payload: PlayerEventPayloads[(typeof callbackEvents)[Prop]]) => void;
};

type NumberProps = { [Prop in (typeof numberProps)[number]]?: number };

type RenamedProp = "autoPlay" | "playsInline";

type AttributeProps = { [Prop in RenamedProp]?: boolean } & Pick<
  WebPlayerOptions,
  "plugins" | Exclude<keyof typeof attributeProps, RenamedProp>
>;

export interface WebPlayerViewProps extends AttributeProps, NumberProps, Callbacks {
  id?: string;
  className?: string;
  style?: CSSProperties;
  /** Lies under the player's own layers. */
  children?: ReactNode;
  ref?: Ref<WebPlayerHandle>;
}

/** What a player is made with. */
export function optionsOf(props: WebPlayerViewProps): WebPlayerOptions {
  const names = [...Object.keys(attributeProps), ...numberProps];
  const given = Object.entries(props).filter(
    ([name, value]) => names.includes(name) && value !== undefined,
  );
  return {
    plugins: props.plugins,
    ...Object.fromEntries(given.map(([name, value]) => [attributeOf(name), value])),
  };
}

export function subscribe(player: WebPlayer, callbacks: Callbacks): void {
  const subscribeOne = <Prop extends CallbackProp>(prop: Prop) => {
    const callback: Callbacks[Prop] = callbacks[prop];
    if (callback) player.on(callbackEvents[prop], callback);
  };
  let prop: CallbackProp;
  for (prop in callbackEvents) subscribeOne(prop);
}

/** Writes what differs; what the page never gave is left to the player. */
export function updateAttributes(
  player: WebPlayer,
  props: WebPlayerViewProps,
  last: WebPlayerViewProps,
): void {
  for (const [name, withdrawn] of Object.entries(attributeProps)) {
    const given: unknown = Reflect.get(props, name);
    const before: unknown = Reflect.get(last, name);
    if (given === undefined && before === undefined) continue;
    const attribute = attributeOf(name);
    const current = convertedProps.includes(name) ? before : Reflect.get(player, attribute);
    const value = given ?? withdrawn;
    if (value !== current) Reflect.set(player, attribute, value);
  }
  // A time or a level is meant for the source that is there now.
  for (const name of numberProps) {
    const value = props[name];
    if (value !== undefined && Number.isFinite(value) && value !== player[name])
      player[name] = value;
  }
}
