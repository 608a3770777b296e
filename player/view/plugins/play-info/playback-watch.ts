import { type Report, ReportTypes } from "#player/kernel";
import { listen } from "../../plugin/listen.ts";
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

  readonly stop: () => void;

  constructor(private readonly player: WebPlayer) {
    this.stop = listen(player, {
      "attribute:change:src": () => this.update(afterSourceChange(this.info)),
      loadedmetadata: () => this.update({ ...this.info, kernel: player.kernelType }),
      report: (report) => this.onReport(report),
    });
  }

  readonly current = (): PlaybackInfo => this.info;

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  private onReport(report: Report): void {
    if (report.type === ReportTypes.MEDIA_INFO)
      this.update(withMediaInfo(this.info, report.value, this.player.kernelType));
    else if (report.type === ReportTypes.HEARTBEAT && report.value instanceof Object)
      this.update(withHeartbeat(this.info, { ...report.value }));
  }

  private update(info: PlaybackInfo): void {
    this.info = info;
    for (const listener of this.listeners) listener();
  }
}
