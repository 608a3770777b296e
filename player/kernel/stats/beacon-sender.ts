import { type Destroyable, failureMessage } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { type BeaconContext, type RealtimeBeacon, RealtimeBeaconBuilder } from "./beacon.ts";
import { mediaInfoFields, sourceMetaField } from "./play-fields.ts";
import type { SessionStats } from "./session-stats.ts";

const TAG = "monitor";
const INTERVAL_MS = 10_000;

/** Why a beacon goes out. */
export const BeaconType = {
  NORMAL: "normal",
  SEEK: "seek",
  END: "end",
  LEVEL_SWITCH: "levelSwitch",
  FIRST_FRAME: "firstFrame",
  LOAD: "load",
  BACKUP: "backup",
} as const;

export type BeaconType = (typeof BeaconType)[keyof typeof BeaconType];

/** Sends a beacon every ten seconds, and whenever something has changed. */
export class BeaconSender implements Destroyable {
  /** Absent before the first load. */
  builder: RealtimeBeaconBuilder | undefined;
  /** The next one tells about the media. */
  hasNewMedia = false;
  private session: SessionStats | undefined;
  private interval: number | undefined;

  constructor(
    private readonly context: BeaconContext & Pick<KernelContext, "timer" | "logger">,
    private readonly onBeacon: (beacon: RealtimeBeacon) => void,
  ) {}

  /** Everything is counted from here on. */
  begin(session: SessionStats): void {
    this.destroy();
    this.session = session;
    this.hasNewMedia = false;
    this.builder = new RealtimeBeaconBuilder(session, this.context);
    this.send(BeaconType.LOAD);
  }

  start(): void {
    this.interval ??= this.context.timer.addInterval(
      () => this.send(BeaconType.NORMAL),
      INTERVAL_MS,
    );
  }

  /** Sends one now, and the next after a whole interval. */
  sendAndRestart(type: BeaconType): void {
    this.send(type);
    this.destroy();
    this.start();
  }

  sendLast(): void {
    this.send(BeaconType.END);
    this.destroy();
  }

  send(type: BeaconType): void {
    const { builder, context, session } = this;
    if (!builder || !session) return;
    let beacon: RealtimeBeacon;
    try {
      beacon = builder.build();
    } catch (failure) {
      // Playback doesn't depend on reports.
      context.logger.w(TAG, "no beacon", failureMessage(failure));
      return;
    }
    const hasFirstScreen = Number(beacon.first_screen_total_duration) > 0;
    beacon.type = type === BeaconType.NORMAL && hasFirstScreen ? BeaconType.FIRST_FRAME : type;
    if (type === BeaconType.LOAD) Object.assign(beacon, sourceMetaField(context));
    if (this.hasNewMedia)
      Object.assign(beacon, mediaInfoFields(context.loadRec.currentLoad?.mediaInfo));
    this.hasNewMedia = false;
    if (!context.stat.isLive) {
      beacon.seek_record = session.seekRecord;
      session.seekRecord = [];
    }
    context.logger.i(TAG, "realtime beacon", beacon);
    this.onBeacon(beacon);
  }

  /** Only the timer ends: a last beacon may still follow. */
  destroy(): void {
    this.context.timer.removeInterval(this.interval);
    this.interval = undefined;
  }
}
