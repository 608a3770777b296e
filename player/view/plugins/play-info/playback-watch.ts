/*
 * Keeps a PlaybackInfo up to date from the player's events. Each event passes the current state
 * through a pure function of playback-info and stores the result, so later events build on earlier
 * ones. Listening starts in the constructor and lasts until stop is called.
 */
import { type Report, ReportTypes } from "#player/kernel";
import { Store } from "../../base/store.ts";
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
export class PlaybackWatch extends Store<PlaybackInfo> {
  /**
   * The owner has to call it, as nothing in this class ends the listening by itself.
   */
  readonly stop: () => void;

  constructor(private readonly player: WebPlayer) {
    super(emptyInfo());
    this.stop = listen(player, {
      "attribute:change:src": () => this.update(afterSourceChange(this.state)),
      loadedmetadata: () => this.update({ kernel: player.kernelType }),
      report: (report) => this.onReport(report),
    });
  }

  /**
   * Reports of other types, and heartbeats whose value isn't an object, leave the state as it is.
   */
  private onReport(report: Report): void {
    if (report.type === ReportTypes.MEDIA_INFO)
      this.update(withMediaInfo(this.state, report.value, this.player.kernelType));
    else if (report.type === ReportTypes.HEARTBEAT && report.value instanceof Object)
      this.update(withHeartbeat(this.state, { ...report.value }));
  }
}
