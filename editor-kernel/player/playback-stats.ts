import type { InternalEventEmitter } from "../util/emitter.ts";
import { InternalEvents } from "../vocabulary/events.ts";

export enum PlaybackState {
  /** Never played yet. */
  Idle = "idle",
  Paused = "Paused",
  Playing = "Playing",
}

/** Seconds for times, milliseconds for costs, 3 decimals; what has no value yet is absent. */
export interface PlaybackStats {
  duration?: number;
  currentTime: number;
  playbackState: PlaybackState;
  /** Frames a second within the last moments of playing. */
  fps: number;
  renderCostAvg: number;
  decodeCostAvg: number;
  firstFrameCost?: number;
}

/** Watches the events of a player. */
export class PlaybackStatsLogger {
  private state = PlaybackState.Idle;
  private duration: number | undefined;
  private currentTime = 0;
  private firstFrameCost: number | undefined;
  private readonly fps = new FpsLogger();
  private readonly renderCost = new AvgLogger();
  private readonly decodeCost = new AvgLogger();

  constructor(events: InternalEventEmitter) {
    events.on(InternalEvents.PLAY_DRAFT_UPDATED_EVENT, ({ duration }) => {
      this.duration = duration;
    });
    events.on(InternalEvents.PLAY_START_INERNAL_EVENT, ({ playbackOffset }) => {
      this.currentTime = playbackOffset;
      this.state = PlaybackState.Playing;
    });
    events.on(InternalEvents.PLAY_TICK_INERNAL_EVENT, (tick) => {
      this.currentTime = tick.playbackTime;
      if (this.state !== PlaybackState.Playing) return;
      this.fps.log();
      this.renderCost.log({ value: tick.renderCost });
      this.decodeCost.log({ value: tick.decodeCost });
    });
    events.on(InternalEvents.PLAY_STOP_INERNAL_EVENT, () => {
      this.state = PlaybackState.Paused;
      for (const meter of [this.fps, this.renderCost, this.decodeCost]) meter.reset();
    });
    events.on(InternalEvents.PLAYER_FIRST_FRAME_RENDERED, (cost) => {
      this.firstFrameCost = cost;
    });
  }

  getStats(): PlaybackStats {
    const { state, duration, currentTime, firstFrameCost } = this;
    return {
      ...(duration !== undefined && { duration: rounded(duration) }),
      currentTime: rounded(currentTime),
      playbackState: state,
      fps: rounded(this.fps.result()),
      renderCostAvg: rounded(this.renderCost.result()),
      decodeCostAvg: rounded(this.decodeCost.result()),
      ...(firstFrameCost !== undefined && { firstFrameCost: rounded(firstFrameCost) }),
    };
  }
}

/** How often something happened a second, within the last 1200 ms. */
export class FpsLogger {
  private stamps: number[] = [];

  log(): void {
    const now = performance.now();
    this.stamps = this.stamps.filter((stamp) => stamp >= now - 1200);
    this.stamps.push(now);
  }

  reset(): void {
    this.stamps = [];
  }

  result(): number {
    const first = this.stamps[0];
    const last = this.stamps.at(-1);
    if (first === undefined || last === undefined || last === first) return 0;
    return ((this.stamps.length - 1) / (last - first)) * 1000;
  }
}

export class AvgLogger {
  private count = 0;
  private sum = 0;

  log({ value }: { value: number }): void {
    this.count++;
    this.sum += value;
  }

  reset(): void {
    this.count = 0;
    this.sum = 0;
  }

  result(): number {
    return this.count > 0 ? this.sum / this.count : 0;
  }
}

function rounded(value: number): number {
  return Math.round(value * 1000) / 1000;
}
