import type { Destroyable } from "#player/base";

/** Loads one source and feeds the pipeline. There is one for playlists and one for everything else. */
export interface SourceController extends Destroyable {
  /** The media time in seconds that the download has reached, where that is known beforehand. */
  readonly loadedUntil?: number;
  init(): void;
  loadSource(): void;
  /** With `inBuffer` nothing needs to be loaded: the controller is only told. */
  seek(sec: number, keyframeOnly?: boolean, inBuffer?: boolean): void;
  /** At once. */
  setCurrentLevel(index: number): void;
  /** Without a stop; -1 turns automatic choice on. */
  setManualNextLevel(index: number): void;
  setAudioTrack(index: number): void;
  setSubtitleTrack(index: number): void;
  setDownloadEnabled(enabled?: boolean): void;
  /** Takes a live stream up again where it broke off. `onBack`: it goes on, or another one does. */
  reconnect?(onBack: () => void): void;
  /** Answers false when an address has no backup left. */
  nextBackup(): boolean;
  onAbrLevelsUpdated(): void;
}
