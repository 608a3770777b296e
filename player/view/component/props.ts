/*
 * Translates React props into what a player understands: construction options, event listeners and
 * attribute writes. One table, built at load time from the player's own attribute entries, ties
 * each prop name to its attribute and to the rule for writing it; optionsOf and updateAttributes
 * both walk it. A player is made with optionsOf, gets its callbacks through subscribe, and is then
 * kept up to date by updateAttributes, which needs the props of the previous call to tell a
 * withdrawn prop from one that was not given.
 */
import {
  attributeEntries,
  type attributes,
  type PlayerAttributes,
  tryToSet,
} from "../attributes.ts";
import type { PlayerEvent, PlayerEventPayloads } from "../base/events.ts";
import type { PluginOptions, WebPlayerOptions } from "../base/options.ts";
import type { WebPlayer } from "../web-player.ts";

/** Where React spells a name in its own way. */
const attributeNames: Readonly<Record<string, string>> = {
  autoPlay: "autoplay",
  playsInline: "playsinline",
};

/**
 * A name outside the map passes unchanged: "autoPlay" gives "autoplay", "loop" stays "loop".
 */
export const attributeOf = (name: string): string => attributeNames[name] ?? name;

/**
 * The way back, from "playsinline" to "playsInline", so the map above stays the one place for such
 * spellings.
 */
const propOf = (attribute: string) =>
  Object.keys(attributeNames).find((name) => attributeOf(name) === attribute) ?? attribute;

/** The props that become attributes of the player. */
const PLAYER_PROP_TABLE = attributeEntries.flatMap(([attribute, { prop }]) =>
  prop ? [{ name: propOf(attribute), attribute, prop }] : [],
);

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

/**
 * The payload type is looked up through the event name, so a new entry in callbackEvents gets a
 * typed prop without further work.
 */
type Callbacks = {
  [Prop in CallbackProp]?: (payload: PlayerEventPayloads[(typeof callbackEvents)[Prop]]) => void;
};

type RenamedProp = "autoPlay" | "playsInline";

/**
 * Entries without a prop rule turn into never, which drops out of the union when the mapped type
 * is indexed by its keys.
 */
type AttributeProp = {
  [Name in keyof typeof attributes]: (typeof attributes)[Name] extends { prop: unknown }
    ? Name
    : never;
}[keyof typeof attributes];

/**
 * The lowercase spellings are taken out, so that a page can't pass both autoPlay and autoplay.
 */
type AttributeProps = { [Prop in RenamedProp]?: boolean } & Partial<
  Pick<PlayerAttributes, Exclude<AttributeProp, Lowercase<RenamedProp>>>
>;

/** What the component hands to its player. */
export interface PlayerProps extends AttributeProps, Callbacks {
  plugins?: PluginOptions;
}

/** What a player is made with. */
export function optionsOf(props: PlayerProps): WebPlayerOptions {
  const options: WebPlayerOptions = { plugins: props.plugins };
  for (const { name, attribute } of PLAYER_PROP_TABLE) {
    const value: unknown = Reflect.get(props, name);
    // An undefined prop leaves its key out of the options, while false, 0 and null are passed on.
    if (value !== undefined) Reflect.set(options, attribute, value);
  }
  return options;
}

export function subscribe(player: WebPlayer, callbacks: Callbacks): void {
  // The type parameter ties a callback to its own event. With the plain union of names the
  // compiler could not match the two.
  const subscribeOne = <Prop extends CallbackProp>(prop: Prop) => {
    const callback: Callbacks[Prop] = callbacks[prop];
    if (callback) player.on(callbackEvents[prop], callback);
  };
  let prop: CallbackProp;
  for (prop in callbackEvents) subscribeOne(prop);
}

/** Writes what differs; what the page never gave is left to the player. */
export function updateAttributes(player: WebPlayer, props: PlayerProps, last: PlayerProps): void {
  for (const { name, attribute, prop } of PLAYER_PROP_TABLE) {
    const given: unknown = Reflect.get(props, name);
    const before: unknown = Reflect.get(last, name);
    // Numbers wait for the second loop, after a new source has been written. A prop missing from
    // both renders is skipped, so a value set through the handle survives a redraw.
    if (prop === "number" || (given === undefined && before === undefined)) continue;
    // A converted attribute may read back in another form than it was given, so it is compared
    // with the last prop instead. Otherwise it could be written again on each render.
    const current = prop.isConverted ? before : Reflect.get(player, attribute);
    // A prop that was given before and is gone now falls back to its withdrawn value, as loop goes
    // from true to false.
    const value = given ?? prop.withdrawn;
    if (value !== current) tryToSet(player, attribute, value);
  }
  // A time or a level is meant for the source that is there now.
  for (const { name, attribute, prop } of PLAYER_PROP_TABLE) {
    const value: unknown = Reflect.get(props, name);
    // The comparison is with what the player holds now, not with the last props. Number.isFinite
    // turns away undefined and NaN, so withdrawing a number writes nothing.
    if (prop === "number" && Number.isFinite(value) && value !== Reflect.get(player, attribute))
      tryToSet(player, attribute, value);
  }
}
