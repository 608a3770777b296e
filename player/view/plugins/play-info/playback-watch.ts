import { type Report, ReportTypes } from "#player/kernel";
import { PlayerEvents } from "../../events.ts";
import type { WebPlayer } from "../../web-player.ts";
import {
  afterSourceChange,
  emptyInfo,
  type PlaybackInfo,
  withHeartbeat,
  withMediaInfo,
} from "./playback-info.ts";

/** Collects what the player tells from its first moment on, for a panel that may be drawn later. */
export class PlaybackWatch {
  private info = emptyInfo();
  private readonly listeners = new Set<() => void>();

  constructor(private readonly player: WebPlayer) {
    player.on(PlayerEvents.ATTRIBUTE_CHANGE_SRC, this.onSource);
    player.on(PlayerEvents.REPORT, this.onReport);
    player.on(PlayerEvents.LOADEDMETADATA, this.onMetadata);
  }

  readonly current = (): PlaybackInfo => this.info;

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  stop(): void {
    this.player.off(PlayerEvents.ATTRIBUTE_CHANGE_SRC, this.onSource);
    this.player.off(PlayerEvents.REPORT, this.onReport);
    this.player.off(PlayerEvents.LOADEDMETADATA, this.onMetadata);
  }

  private readonly onSource = () => this.update(afterSourceChange(this.info));

  private readonly onMetadata = () => this.update({ ...this.info, kernel: this.player.kernelType });

  private readonly onReport = (report: Report) => {
    if (report.type === ReportTypes.MEDIA_INFO)
      this.update(withMediaInfo(this.info, report.value, this.player.kernelType));
    else if (report.type === ReportTypes.HEARTBEAT && report.value instanceof Object)
      this.update(withHeartbeat(this.info, { ...report.value }));
  };

  private update(info: PlaybackInfo): void {
    this.info = info;
    for (const listener of this.listeners) listener();
  }
}
