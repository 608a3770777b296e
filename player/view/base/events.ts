/*
 * Gives the events of a player their names at run time and their payloads at compile time. The
 * names sit in constant objects: those of the media element and those of attribute writes are
 * spread into one table with the player's own. A union of the table's values then serves as the
 * key set of a mapped type, which looks up the payload of each event and falls back to undefined.
 * The emitter type at the end carries that map, so that emitting and listening are checked against
 * the same list. Nothing here sends an event.
 */
import type { TypedEmitter } from "#player/base";
import type { LevelSwitchData, PublicEvents } from "#player/kernel";
import type { FullscreenType } from "./enums.ts";

/** Events of the media element, which the player passes on under the same names. */
export const MediaEvents = {
  LOADSTART: "loadstart",
  PROGRESS: "progress",
  SUSPEND: "suspend",
  ABORT: "abort",
  EMPTIED: "emptied",
  STALLED: "stalled",
  LOADEDMETADATA: "loadedmetadata",
  LOADEDDATA: "loadeddata",
  CANPLAY: "canplay",
  CANPLAYTHROUGH: "canplaythrough",
  PLAYING: "playing",
  WAITING: "waiting",
  SEEKING: "seeking",
  SEEKED: "seeked",
  ENDED: "ended",
  DURATIONCHANGE: "durationchange",
  TIMEUPDATE: "timeupdate",
  PLAY: "play",
  PAUSE: "pause",
  RATECHANGE: "ratechange",
  RESIZE: "resize",
  VOLUMECHANGE: "volumechange",
  ENTER_PICTURE_IN_PICTURE: "enterpictureinpicture",
  LEAVE_PICTURE_IN_PICTURE: "leavepictureinpicture",
} as const;

/** An attribute of the player was written. */
const AttributeEvents = {
  ATTRIBUTE_CHANGE_CONFIG: "attribute:change:config",
  ATTRIBUTE_CHANGE_SRC: "attribute:change:src",
  ATTRIBUTE_CHANGE_VIDEO_ID: "attribute:change:videoid",
  ATTRIBUTE_CHANGE_PREVIEW_URL: "attribute:change:previewurl",
  ATTRIBUTE_CHANGE_MASK_URL: "attribute:change:maskurl",
  ATTRIBUTE_CHANGE_CROSS_ORIGIN: "attribute:change:crossorigin",
  ATTRIBUTE_CHANGE_PRELOAD: "attribute:change:preload",
  ATTRIBUTE_CHANGE_CURRENT_TIME: "attribute:change:currenttime",
  ATTRIBUTE_CHANGE_DEFAULT_PLAYBACK_RATE: "attribute:change:defaultplaybackrate",
  ATTRIBUTE_CHANGE_PLAYBACK_RATE: "attribute:change:playbackrate",
  ATTRIBUTE_CHANGE_AUTOPLAY: "attribute:change:autoplay",
  ATTRIBUTE_CHANGE_LOOP: "attribute:change:loop",
  ATTRIBUTE_CHANGE_CONTROLS: "attribute:change:controls",
  ATTRIBUTE_CHANGE_VOLUME: "attribute:change:volume",
  ATTRIBUTE_CHANGE_MUTED: "attribute:change:muted",
  ATTRIBUTE_CHANGE_DEFAULT_MUTED: "attribute:change:defaultmuted",
  ATTRIBUTE_CHANGE_POSTER: "attribute:change:poster",
  ATTRIBUTE_CHANGE_DISABLE_PICTURE_IN_PICTURE: "attribute:change:disablepictureinpicture",
  ATTRIBUTE_CHANGE_PLAYSINLINE: "attribute:change:playsinline",
  ATTRIBUTE_CHANGE_DISABLE_ADAPTIVE: "attribute:change:disableadaptive",
  ATTRIBUTE_CHANGE_DISABLE_DOWNLOAD: "attribute:change:disabledownload",
  ATTRIBUTE_CHANGE_DISABLE_MASK: "attribute:change:disablemask",
  ATTRIBUTE_CHANGE_DISABLE_HOTKEY: "attribute:change:disablehotkey",
  ATTRIBUTE_CHANGE_DISABLE_DANMAKU: "attribute:change:disabledanmaku",
  ATTRIBUTE_CHANGE_DANMAKU_RENDERING: "attribute:change:danmakurendering",
  ATTRIBUTE_CHANGE_DANMAKU_CONTROLS_POS: "attribute:change:danmakucontrolspos",
  ATTRIBUTE_CHANGE_DANMAKU_CONTROLS_POS_FULLSCREEN: "attribute:change:danmakucontrolsposfullscreen",
  ATTRIBUTE_CHANGE_CURRENT_LEVEL: "attribute:change:currentlevel",
  ATTRIBUTE_CHANGE_NEXT_LEVEL: "attribute:change:nextlevel",
  ATTRIBUTE_CHANGE_CURRENT_FRAME: "attribute:change:currentframe",
  ATTRIBUTE_CHANGE_AUDIO_TRACK: "attribute:change:audiotrack",
  ATTRIBUTE_CHANGE_PREFETCH: "attribute:change:prefetch",
  ATTRIBUTE_CHANGE_SHOW_PROGRESS: "attribute:change:showprogress",
  ATTRIBUTE_CHANGE_SHOW_TIME: "attribute:change:showtime",
  ATTRIBUTE_CHANGE_SHOW_NEXT: "attribute:change:shownext",
  ATTRIBUTE_CHANGE_SHOW_PREV: "attribute:change:showprev",
  ATTRIBUTE_CHANGE_BIZ_DATA: "attribute:change:bizdata",
  ATTRIBUTE_CHANGE_LIVE_TIME: "attribute:change:livetime",
  ATTRIBUTE_CHANGE_SHOW_INFO_PANEL: "attribute:change:showinfopanel",
} as const;

/**
 * The literal is added by hand because this event lacks the "attribute:change:" prefix and stands
 * in PlayerEvents, not in AttributeEvents. It has to stay spelled like LIVE_SHIFT_TYPE_CHANGE
 * there, since nothing links the two.
 */
export type AttributeEvent =
  (typeof AttributeEvents)[keyof typeof AttributeEvents] | "liveshifttypechange";

/** Everything that a player tells. Plugins may emit these events too, with the payloads below. */
export const PlayerEvents = {
  ...MediaEvents,

  ERROR: "error",
  MANIFEST_PARSED: "manifestparsed",
  LEVEL_SWITCHING: "levelswitching",
  LEVEL_SWITCHED: "levelswitched",
  LEVEL_SWITCH_PLAYING: "levelswitchplaying",
  LEVEL_SWITCH_FAILED: "levelswitchfailed",
  LEVEL_UPDATED: "levelupdated",
  AUDIO_TRACKS_SWITCHING: "audiotrackswitching",
  AUDIO_TRACKS_SWITCHED: "audiotrackswitched",
  REPORT: "report",
  VIDEO_RENDERER_CHANGE: "videorendererchange",

  FULLSCREEN_CHANGE: "fullscreenchange",
  LIVE_SHIFT_CHANGE: "liveshiftchange",
  LIVE_SHIFT_TYPE_CHANGE: "liveshifttypechange",
  OBJECT_FIT_CHANGE: "objectfitchange",

  // For plugins and pages: the player itself emits none of these.
  ATTRIBUTE_CHANGE: "attribute:change",
  INTERACTION: "interaction",
  CLICK_NEXT: "clicknext",
  CLICK_LOGIN: "clicklogin",
  CLICK_REGISTER: "clickregister",
  CLICK_VIP: "clickvip",

  ...AttributeEvents,
} as const;

/**
 * Made of the values, not the keys: "levelswitching" belongs to it, "LEVEL_SWITCHING" doesn't. A
 * new entry in the table joins by itself, but only "as const" keeps the values from widening to
 * string, which would let any name pass.
 */
export type PlayerEvent = (typeof PlayerEvents)[keyof typeof PlayerEvents];

/**
 * The code is a plain number, so the type doesn't limit it to PlayerErrorCode, whose one entry is
 * 10000.
 */
export interface PlayerError {
  code: number;
  message: string;
}

/**
 * Both kinds of fullscreen share one event, so a listener that cares for one of them has to check
 * the type as well as isFull.
 */
export interface FullscreenChange {
  type: FullscreenType;
  isFull: boolean;
}

/** The user moved something; so far only the position on the timeline, in seconds. */
interface Interaction {
  type: "progresschange";
  data: { time: number };
}

/**
 * Keys are event values, in lower case as they are emitted. A key that matches no event raises no
 * compile error: the mapped type below never looks it up, and the event that was meant keeps
 * undefined as its payload.
 */
interface Payloads {
  error: PlayerError;
  /**
   * Taken by index from the kernel's own event types, whose names are in camel case, so a change
   * of the payload there reaches listeners here without a second edit.
   */
  manifestparsed: PublicEvents["manifestParsed"];
  levelswitching: LevelSwitchData;
  levelswitched: LevelSwitchData;
  levelswitchplaying: LevelSwitchData;
  levelupdated: PublicEvents["levelUpdated"];
  audiotrackswitching: LevelSwitchData;
  audiotrackswitched: LevelSwitchData;
  report: PublicEvents["report"];
  videorendererchange: PublicEvents["videoRendererChange"];
  fullscreenchange: FullscreenChange;
  interaction: Interaction;
}

/** The payload of each event; most have none. */
export type PlayerEventPayloads = {
  /**
   * Runs once for each event name: "error" is a key of Payloads and gives PlayerError, while
   * "play" isn't and gives undefined. An event that starts to carry data therefore needs an entry
   * in Payloads, not a change here.
   */
  [Event in PlayerEvent]: Event extends keyof Payloads ? Payloads[Event] : undefined;
};

/** A player for those who only hear and tell its events. */
export type PlayerEmitter = TypedEmitter<PlayerEventPayloads>;
