/** What a playback core is waiting for before the picture moves. */
export enum WaitState {
  NONE = 0,
  WAITING = 1,
  SEEK = 2,
  SELECT_BITRATE = 3,
  INIT = 4,
  LOADING = 5,
}
