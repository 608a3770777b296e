import { KEvents } from "#player/base";
import type { VideoSegment } from "#player/pipeline";
import type { LevelSwitchData } from "../../bus/kernel-events.ts";
import type { MseCore } from "./mse-core.ts";

/** Two switches that lie closer together, in seconds, are one. */
const MIN_DISTANCE_SEC = 0.5;
/** Elements have taken pictures out of the buffer up to here, after the playhead. */
const READ_AHEAD_SEC = 0.5;

type Core = Pick<
  MseCore<"currentTime" | "isTimeinBuffered" | "lctx" | "timer">,
  "canvas" | "context" | "emit" | "internalSeek"
>;

interface PendingSwitch {
  /** Its media have begun to come. */
  isSwitched: boolean;
  /**
   * Playback was already past the key picture that it goes on from. The element keeps to the old level
   * then, and has no pictures between the end of that and the next key picture.
   */
  isKeyMissed: boolean;
  data: LevelSwitchData;
}

/**
 * Tells of each change of the level three times: when it is asked for, when its media come, and when
 * playback reaches them.
 */
export class LevelSwitches {
  /** Waits for its media. */
  audio: LevelSwitchData | undefined;
  private count = 0;
  /** By time. */
  private pending: PendingSwitch[] = [];

  constructor(private readonly core: Core) {}

  get hasPending(): boolean {
    return this.pending.length > 0;
  }

  /** Completes what a controller says about a switch that it begins. */
  complete(data: LevelSwitchData): void {
    const { lctx } = this.core.context;
    data.id = this.count++;
    data.auto = lctx.abr;
  }

  add(data: LevelSwitchData): void {
    const { core } = this;
    const { lctx, timer } = core.context;
    if (data.level === -1) {
      // Nothing changes yet but who chooses.
      timer.nextTick(() =>
        core.emit(KEvents.LEVEL_SWITCHED, { ...data, prevLevel: lctx.currentIdx }),
      );
      return;
    }
    const isEarlier = ({ data: { time } }: PendingSwitch) => time < data.time - MIN_DISTANCE_SEC;
    const kept = data.smooth ? this.pending.filter(isEarlier) : [];
    this.pending = [...kept, { isSwitched: false, isKeyMissed: false, data }];
  }

  /** Media of new tracks have come. */
  onInitSegment(): void {
    const next = this.pending.find(({ isSwitched }) => !isSwitched);
    if (next) {
      next.isSwitched = true;
      this.core.emit(KEvents.LEVEL_SWITCHED, { ...next.data });
    }
    const { audio } = this;
    this.audio = undefined;
    if (audio) this.core.emit(KEvents.AUDIO_TRACK_SWITCHED, audio);
  }

  /** Pictures have come, of the level that was switched to last, while the element isn't seeking. */
  onPictures({ keyTime }: Pick<VideoSegment, "keyTime">): void {
    const { currentTime } = this.core.context;
    const current = this.pending.findLast(({ isSwitched }) => isSwitched);
    if (!current?.data.smooth) return;
    for (const { key, pts } of keyTime)
      if (key && pts < current.data.time - MIN_DISTANCE_SEC)
        current.isKeyMissed = pts < currentTime + READ_AHEAD_SEC;
  }

  /** Playback may have reached the next one. */
  report(): void {
    const { core, pending } = this;
    const [next] = pending;
    const { context } = core;
    const { currentTime } = context;
    if (!next || currentTime < next.data.time || !context.isTimeinBuffered(currentTime)) return;
    // What is buffered may still be of the level before, on its way out.
    if (!next.isSwitched && !next.data.smooth) return;
    pending.shift();
    // A seek to the same place makes the element look for a key picture again.
    if (next.isKeyMissed && !core.canvas?.isCanvasRenderer) core.internalSeek(currentTime);
    if (!next.isSwitched) core.emit(KEvents.LEVEL_SWITCHED, { ...next.data });
    core.emit(KEvents.LEVEL_SWITCH_PLAYING, next.data);
  }

  /** The element looks for a key picture, wherever it goes. */
  onSeeking(): void {
    for (const pending of this.pending) pending.isKeyMissed = false;
  }

  /** Everything is loaded anew from that time on. */
  onSeek(sec: number): void {
    this.pending = this.pending.slice(-1);
    for (const { data } of this.pending) data.time = sec;
  }

  clear(): void {
    this.pending = [];
    this.audio = undefined;
  }
}
