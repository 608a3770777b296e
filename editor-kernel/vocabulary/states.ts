// States of the preview player and the events that move it between them.

export const FSM_STATE_IDLE = "Idle";
export const FSM_STATE_PAUSED = "Paused";
export const FSM_STATE_PLAYING = "Playing";
/** A frame could not be drawn; left at once for Paused. */
export const FSM_STATE_PLAY_ERROR = "PlayError";

export const FSM_EVENT_PLAY = "play";
export const FSM_EVENT_PAUSE = "pause";
/** Carries `playbackTime` in seconds. */
export const FSM_EVENT_SEEK = "seek";
/** The end of the draft was reached and shown. */
export const FSM_EVENT_PLAY_COMPLETE = "playComplete";
/** The clock reached the duration of the draft. */
export const FSM_EVENT_END_OF_STREAM = "endOfStream";
/** Too many decode time-outs: go buffering. */
export const FSM_EVENT_STREAM_LOADING = "streamLoading";
/** A frame was drawn while buffering: run the clock again. */
export const FSM_EVENT_STREAM_CONTINUOUS = "streamContinuous";
/** Carries `error`, an `ErrorInfo` or anything else that was thrown. */
export const FSM_EVENT_SET_LAST_ERROR_INFO = "setLastErrorInfo";
