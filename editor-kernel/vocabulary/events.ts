import type { BMVideoProjectModel } from "#draft";

/** What the preview player tells the page. */
export const KEvents = {
  /** An attempt to load a draft begins, also the one that restores the previous draft. */
  DRAFT_PRELOAD_EVENT: "draftPreload",
  DRAFT_PARSED_SUCC_EVENT: "draftParsedSucc",
  DRAFT_PARSED_FAIL_EVENT: "draftParsedFail",
  /** The first frame after a load is on the canvas. */
  DRAFT_FIRST_FRAME_RENDERED: "draftFirstFrameRender",
  PLAYBACK_TIME_UPDATE: "playbackTimeUpdate",
  PLAYBACK_START: "playbackStart",
  /** Playing waits for pictures and the clock stands still, also at the start of every play. */
  PLAYBACK_BUFFERING: "playbackBuffering",
  PLAYBACK_CONTINUOUS: "playbackContinuous",
  PLAYBACK_PAUSE: "playbackPause",
} as const;

/** Argument of each public event's listeners; `undefined` for none. */
export interface KEventPayloads {
  draftPreload: undefined;
  draftParsedSucc: undefined;
  draftParsedFail: undefined;
  /** Milliseconds since the engine took the draft. */
  draftFirstFrameRender: number;
  /** Seconds. */
  playbackTimeUpdate: number;
  playbackStart: undefined;
  playbackBuffering: undefined;
  playbackContinuous: undefined;
  playbackPause: undefined;
}

/** What the parts of one player tell each other; the last five travel on the media pool instead. */
export const InternalEvents = {
  PLAY_DRAFT_UPDATED_EVENT: "playbackDurationUpdate",
  PLAY_START_INERNAL_EVENT: "playStart",
  PLAY_TICK_UPDATE_PLAYBACKTIME_EVENT: "playBeginRender",
  PLAY_TICK_INERNAL_EVENT: "playTick",
  PLAY_STOP_INERNAL_EVENT: "playStop",
  PLAY_LOOP_REWIND_INTERNAL_EVENT: "playLoopRewind",
  PLAY_REST_INTERNAL_EVENT: "playRest",
  AUDIO_NODE_CONNECT_INERNAL_EVENT: "audioNodeConnect",
  AUDIO_NODE_DISCONNECT_INERNAL_EVENT: "audioNodeDisconnect",
  PLAYER_FIRST_FRAME_RENDERED: "firstFrameRender",
  PLAYER_CANVAS_RESIZED: "canvasResized",
  PLAYER_CANVAS_RESIZE_BEGIN: "canvasResizeBegin",
  PLAYER_CANVAS_RESIZE_END: "canvasResizeEnd",
  MEDIA_OBJECT_STATE_CHANGE_INERNAL_EVENT: "mediaObjectStateChanged",
  MEDIA_OBJECT_FATAL_ERROR_INTERNAL_EVENT: "mediaObjectFatalError",
  MEDIA_OBJECT_RECOVERED_INTERNAL_EVENT: "mediaObjectRecovered",
  MEDIA_ELEMENT_READY_STATE_CHECK_INERNAL_EVENT: "mediaElementReadyStateCheck",
  MEDIA_ELEMENT_TIMEUPDATE_EVENT: "mediaElementTimeupdate",
} as const;

/** Payload of each event on a player's bus. Times are seconds, costs milliseconds. */
export interface InternalEventPayloads {
  /** After each load and each change of a volume. Listeners take what they need; the draft may change later. */
  playbackDurationUpdate: { draft: BMVideoProjectModel; duration: number };
  playStart: { playbackOffset: number };
  /** Before the pictures of a time are fetched. `timelineStart` is the audio time at which 0 would have played. */
  playBeginRender: { playing: boolean; playbackTime: number; timelineStart: number };
  /** After a frame was drawn or attempted. */
  playTick: { playbackTime: number; renderCost: number; decodeCost: number };
  playStop: undefined;
  /** A looping playback returns to 0. */
  playLoopRewind: undefined;
  /** A still frame is shown: what a play would need next can be made ready. Comes again while that is read. */
  playRest: { playbackTime: number };
  /** `node` is the last one of the asset's chain. */
  audioNodeConnect: { refId: string; node: AudioNode };
  audioNodeDisconnect: { refId: string; node: AudioNode };
  firstFrameRender: number;
  canvasResized: undefined;
  canvasResizeBegin: undefined;
  canvasResizeEnd: undefined;
}

/** Payload of each event of the media pool; `uuid` names a media handle. */
export interface MediaPoolEventPayloads {
  mediaObjectStateChanged: { uuid: string; ready: boolean };
  mediaObjectFatalError: { uuid: string };
  mediaObjectRecovered: { uuid: string };
  mediaElementReadyStateCheck: HTMLMediaElement;
  mediaElementTimeupdate: HTMLMediaElement;
}
