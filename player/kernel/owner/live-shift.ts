import { LiveShiftType } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { setQuery } from "../net/query.ts";
import { isHlsBox } from "../source/box.ts";
import { INIT_SEGMENT } from "../source/fragment.ts";
import { PlaylistLevel } from "../source/level.ts";

/** Fragments of a playlist that says nothing about their length, in seconds. */
const DEFAULT_TARGET_SEC = 10;
/** Kept behind the live delay, so that playback doesn't wait at the very edge. */
const EDGE_MARGIN_SEC = 0.1;
/** What is asked for at the very end of a programme: after it there is nothing. */
const LAST_PIECE_MS = 1000;
/** Playback this far behind its place at the edge counts as time shift. */
const SHIFTED_SEC = 5;

type Parts = Pick<
  KernelContext,
  "config" | "stat" | "lctx" | "video" | "liveTime" | "currentTime" | "playbackRate"
>;

/** Where playback of a live stream belongs, at its edge or behind it. */
export class LiveShift {
  constructor(private readonly context: Parts) {}

  /** ms behind the live edge. */
  getLiveDelay(): number {
    const { config, lctx, stat } = this.context;
    if (!isHlsBox(stat.box)) return -config.defaultSpts;
    if (stat.liveShiftType !== LiveShiftType.NONE) return config.liveShiftDelaySec * 1000;
    // Sound that comes apart may be cut into longer fragments, which are listed later.
    const soundSec = stat.avSeparated ? fragmentSecOf(lctx.audio) : 0;
    const fragmentSec = Math.max(this.targetDuration, soundSec);
    return fragmentSec * 1000 * (config.liveDelayFragNum || 1);
  }

  /** In media seconds; 0 while unknown. */
  get liveLocalTime(): number {
    const { stat, video } = this.context;
    let edge = this.level?.totalduration ?? 0;
    if (stat.liveShiftType !== LiveShiftType.NONE) {
      if (Number.isFinite(video.duration)) edge = video.duration;
      else if (stat.liveShiftType === LiveShiftType.VESK2) edge = this.getVesk2Duration();
    }
    return edge === 0 ? 0 : edge - (this.getLiveDelay() / 1000 + EDGE_MARGIN_SEC);
  }

  updateStatus(sec: number): void {
    const { stat } = this.context;
    if (stat.liveShiftType === LiveShiftType.NONE || !this.context.lctx.current) return;
    const edge = this.liveLocalTime;
    if (Number.isFinite(sec) && edge > 0) stat.liveShiftActive = sec < edge - SHIFTED_SEC;
  }

  /** For streams whose playlists are asked for by time. */
  initVesk2Start(): void {
    const { stat } = this.context;
    if (stat.liveShiftType !== LiveShiftType.VESK2) return;
    const start = stat.startFromSec >= 0 ? stat.startFromSec : this.liveLocalTime;
    if (start <= 0) return;
    stat.startFrom(start);
    stat.liveShiftOffset = 1000 * start;
    this.updateStatus(start);
  }

  /** Adds the wanted time, or the fragment of the level from which to go on. */
  getVesk2Url(playlist: string, level = this.level): string {
    const { stat } = this.context;
    const params = stat.liveShiftVesk2Params;
    if (params.paramName === "seqId") {
      const last = level?.fragments.at(-1)?.sn;
      const sn = params.seqId ?? (last === INIT_SEGMENT ? undefined : last);
      if (sn !== undefined) return setQuery(playlist, "seqID", sn);
    }
    const wanted = this.getVesk2OffsetUTC(stat.liveShiftOffset ?? 0);
    params.time = Math.round(Math.min(wanted, stat.liveEndTime - LAST_PIECE_MS));
    return setQuery(playlist, "startTime", params.time);
  }

  /** When a place in the programme was on the air, in ms since 1970. */
  getVesk2OffsetUTC(offsetMs: number): number {
    return this.context.stat.liveStartTime + offsetMs;
  }

  /** ms until the playlist is worth another look, which is when playback nears its end. */
  getVesk2ReloadInterval(level = this.level): number {
    const { lctx, currentTime, playbackRate } = this.context;
    if (!lctx.current) return (DEFAULT_TARGET_SEC * 1000) / playbackRate;
    const target = this.targetDuration * 1000;
    const last = level?.fragments.at(-2);
    const remaining = last ? 1000 * (last.start - currentTime) : 0;
    return Math.max(target, remaining) / playbackRate;
  }

  /** Seconds since the programme began. */
  getVesk2Duration(): number {
    const { liveTime, stat } = this.context;
    return (Math.min(liveTime.now, stat.liveEndTime) - stat.liveStartTime) / 1000;
  }

  private get level(): PlaylistLevel | undefined {
    const { current } = this.context.lctx;
    return current instanceof PlaylistLevel ? current : undefined;
  }

  private get targetDuration(): number {
    if (!this.context.stat.multipart) return DEFAULT_TARGET_SEC;
    return fragmentSecOf(this.level) || DEFAULT_TARGET_SEC;
  }
}

/** 0 while unknown. */
function fragmentSecOf(level: PlaylistLevel | undefined): number {
  return level?.averagetargetduration || level?.targetduration || 0;
}
