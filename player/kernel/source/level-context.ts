import type { Logger } from "#logging";
import { StreamType } from "#player/base";
import { defaultIndex, type Level, PlaylistLevel } from "./level.ts";

const TAG = "level-ctx";

/** The levels and tracks of the source that is being played, and which of them are in use. */
export class LevelContext {
  /** Without a manifest that says so, nobody knows whether a source has sound or pictures. */
  hasAudio?: boolean;
  hasVideo?: boolean;
  audioTracks: PlaylistLevel[] = [];
  subtitleTracks: PlaylistLevel[] = [];
  /** The level that the caller wants to start with; -1 for none. */
  startIdx = -1;
  /** Index of the level that the source recommends. */
  default = 0;

  private allLevels: Level[] = [];
  private automatic: Level[] = [];
  private allowed: readonly number[] | undefined;
  private readonly indices = { main: 0, next: 0, audio: 0, subtitle: 0 };

  constructor(
    private readonly logger: Logger,
    /** The level is chosen automatically. */
    public abr: boolean,
  ) {
    logger.i(TAG, "constructor abr:", abr);
  }

  get levels(): Level[] {
    return this.allLevels;
  }

  set levels(levels: Level[]) {
    this.allLevels = levels;
    this.sortOutLevels();
  }

  /** The level of the main stream, or the track of another one, at that position. */
  levelAt(type: StreamType, index: number): Level | undefined {
    const { levels: main, audioTracks: audio, subtitleTracks: subtitle } = this;
    return { main, audio, subtitle }[type][index];
  }

  /** Restricts automatic choice to levels at these positions. */
  set availableList(positions: readonly number[] | undefined) {
    this.allowed = positions;
    this.sortOutLevels();
  }

  /** Automatic choice does without that level from now on. */
  avoid(level: Level): void {
    level.enableAdaptive = false;
    this.automatic = this.automatic.filter((other) => other !== level);
  }

  /** What automatic choice may pick from, lowest bitrate first. */
  get abrLevels(): readonly Level[] {
    return this.automatic;
  }

  /** Negative indices are ignored, as they are for the other tracks. */
  get currentIdx(): number {
    return this.indices.main;
  }

  set currentIdx(index: number) {
    if (index >= 0) this.indices.main = index;
  }

  get nextIdx(): number {
    return this.indices.next;
  }

  set nextIdx(index: number) {
    if (index >= 0) this.indices.next = index;
  }

  get audioIdx(): number {
    return this.indices.audio;
  }

  set audioIdx(index: number) {
    if (index >= 0) this.indices.audio = index;
  }

  get subtitleIdx(): number {
    return this.indices.subtitle;
  }

  set subtitleIdx(index: number) {
    if (index >= 0) this.indices.subtitle = index;
  }

  get current(): Level | undefined {
    return this.allLevels[this.currentIdx];
  }

  get audio(): PlaylistLevel | undefined {
    return this.audioTracks[this.indices.audio];
  }

  get subtitle(): PlaylistLevel | undefined {
    return this.subtitleTracks[this.indices.subtitle];
  }

  get currentUrl(): string {
    return this.current?.currentUrl ?? "";
  }

  /** Position in `abrLevels` of the level that the source recommends. */
  get abrDefault(): number {
    return defaultIndex(this.automatic);
  }

  get hasAbrDefault(): boolean {
    return this.automatic.some((level) => level.default);
  }

  getLevel(type: StreamType = StreamType.MAIN): Level | undefined {
    if (type === StreamType.AUDIO) return this.audio;
    return type === StreamType.SUBTITLE ? this.subtitle : this.current;
  }

  getLevelIdx(type: StreamType = StreamType.MAIN): number {
    return this.indices[type];
  }

  setLevelIdx(index: number, type: StreamType = StreamType.MAIN): void {
    if (index >= 0) this.indices[type] = index;
  }

  /** Only the main stream has a next level. */
  getNextIdx(type: StreamType = StreamType.MAIN): number {
    return type === StreamType.MAIN ? this.nextIdx : -1;
  }

  setNextIdx(index: number, type: StreamType = StreamType.MAIN): void {
    if (type === StreamType.MAIN) this.nextIdx = index;
  }

  /** The next load begins with that level; -1 for automatic choice. */
  choose(index: number): void {
    this.currentIdx = index;
    this.nextIdx = index;
    this.abr = index < 0;
  }

  clearFrag(): void {
    this.logger.i(TAG, "clear");
    for (const level of [...this.allLevels, ...this.audioTracks, ...this.subtitleTracks])
      if (level instanceof PlaylistLevel) level.clear();
  }

  /** -1 stands for automatic choice. */
  verifyLevelIdx(index: number): boolean {
    return this.allLevels.length > 0 && index >= -1 && index < this.allLevels.length;
  }

  verifyAudioTrackIdx(index: number): boolean {
    return index >= 0 && index < this.audioTracks.length;
  }

  verifySubtitleTracksIdx(index: number): boolean {
    return index >= 0 && index < this.subtitleTracks.length;
  }

  isLevelSwitchWithLoad(index: number): boolean {
    return index !== this.currentIdx && index !== -1;
  }

  /** From a position in `abrLevels` to the index of that level. */
  abrIndexToOrign(position: number): number {
    return this.automatic[position]?.index ?? 0;
  }

  orignIndexToAbr(index: number): number {
    return Math.max(
      0,
      this.automatic.findLastIndex((level) => level.index === index),
    );
  }

  private sortOutLevels(): void {
    const { allowed, allLevels } = this;
    this.default = allowed ? 0 : defaultIndex(allLevels);
    this.automatic = allLevels
      .filter((level, position) => level.enableAdaptive && (allowed?.includes(position) ?? true))
      .sort((a, b) => a.bitrate - b.bitrate);
  }
}
