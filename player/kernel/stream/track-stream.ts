import type { Destroyable, StreamType } from "#player/base";
import type { Fragment } from "../source/fragment.ts";
import type { PlaylistLevel } from "../source/level.ts";

/** Loads one track of a playlist: the main one, sound, or subtitles. */
export interface TrackStream extends Destroyable {
  /** The level or track that is loaded now, and its index. */
  readonly level: PlaylistLevel | undefined;
  readonly index: number;
  /** How far the download has come. */
  readonly lastLoadedFrag: Fragment | undefined;
  /** The fragments of the level have changed. */
  levelUpdated(load?: boolean): void;
  /** Answers the time in seconds at which it goes on. */
  seek(sec: number, keyframeOnly?: boolean, moveElement?: boolean): number;
  setDownloadEnabled(enabled: boolean, load?: boolean): void;
  /** Changes the level at once. */
  setIndex(index: number): void;
}

/** The tracks of a source that is being played. */
export interface FollowedTracks {
  streamOf(type: StreamType): TrackStream | undefined;
  /** Where playback shall begin is known, and so are the fragments. */
  startFrom(sec: number): void;
}
