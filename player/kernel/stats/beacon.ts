import { CoreType, isPageHidden, TrackType } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { isLiveFlv } from "../context/live-flv.ts";
import { RetryRecord } from "../context/retry-record.ts";
import { screenFields } from "./device-fields.ts";
import { metadataField, type PlayContext, playFields, sourceFields } from "./play-fields.ts";
import { bit, filledFields, type ReportRecord } from "./report-record.ts";
import type { SessionStats } from "./session-stats.ts";

type Counters = ReturnType<typeof readCounters>;
type Counter = {
  [Name in keyof Counters]-?: Counters[Name] extends number ? Name : never;
}[keyof Counters];
type Growth = (counter: Counter) => number;

export type BeaconContext = PlayContext &
  Pick<
    KernelContext,
    "cOutput" | "currentTime" | "mediaBufferedSec" | "bufferSliceNum" | "liveTime" | "isLiveShift"
  >;

/** How playback went in the last ten seconds, or since something happened. */
export type RealtimeBeacon = ReportRecord;

/** Tells every ten seconds, and when something happens, how playback went since the last time. */
export class RealtimeBeaconBuilder {
  readonly retryInfo = new RetryRecord();
  private tick = 1;
  private start = { mono: performance.now(), wall: Date.now() };
  private last: Counters | undefined;
  private error = { code: 0, message: "" };
  private isFirstScreenDue = true;
  private firstScreen: { duration: number; details: Record<string, number> } | undefined;
  private clickToFirstFrame: number | undefined = 0;

  constructor(
    private readonly session: SessionStats,
    private readonly context: BeaconContext,
  ) {}

  setFirstScreenDuration(
    duration: number,
    details: Record<string, number>,
    clickToFirstFrame: number,
  ): void {
    this.firstScreen = { duration: Math.round(duration), details };
    this.isFirstScreenDue = true;
    this.clickToFirstFrame = clickToFirstFrame;
  }

  setError(code: number, message: string): void {
    this.error = { code, message };
  }

  build(): RealtimeBeacon {
    const { context, error, session } = this;
    const duration = Math.round(performance.now() - this.start.mono);
    const { last } = this;
    const now = readCounters(session, context);
    const since: Growth = (counter) => {
      const before = last?.[counter] ?? 0;
      // New buffers count from 0 again.
      return now[counter] < before ? now[counter] : now[counter] - before;
    };
    this.last = now;
    const { size, timeCost } = context.loadRec.downloadInfoByRange(duration);
    const beacon = {
      tick_index: this.tick,
      tick_start: this.start.wall,
      tick_duration: duration,
      error_code: error.code,
      error_message: error.message,
      block_cnt: since("blockCount"),
      render_block_cnt: since("renderBlockCount"),
      decoded_video_frames: since("decodedFrames"),
      dropped_video_frames: since("droppedFrames"),
      segment_cnt: since("segment"),
      play_duration: since("play"),
      buffer_time: since("buffer"),
      actual_play_duration: since("actualPlay"),
      played_video_duration: since("play"),
      traffic: Math.round(since("traffic") / 1024),
      hidden: bit(isPageHidden()),
      download: since("download"),
      download_speed: timeCost > 0 ? Math.round((size / timeCost) * 1000) : 0,
      seek_cnt: since("seekCnt"),
      seek_load_cnt: since("seekLoadCnt"),
      pause_duration: since("pause"),
      pause_cnt: since("pauseCnt"),
      on_line_change: since("onLineChange"),
      visibility_change: since("visibilityChange"),
      heartbeat_timeout: since("heartbeatTimeout"),
      load_cnt: since("loadCnt"),
      refresh_cnt: since("refreshCnt"),
      media_buffered_a: session.bufferedEndA,
      media_buffered_v: session.bufferedEndV,
      emptied_cnt: since("emptiedCnt"),
      resize_cnt: since("resizeCnt"),
      ...playFields(context, session),
      ...bufferFields(context),
      ...liveDelayFields(context),
      ...this.takeRetries(),
      ...filledFields({
        wasm_dec_err: since("wasmDecErr"),
        mux_a: since("muxA"),
        mux_v: since("muxV"),
        fill_a: since("fillA"),
        fill_v: since("fillV"),
        dropped_a: since("droppedA"),
        dropped_v: since("droppedV"),
        mux_dropped_video_frames: since("muxDroppedFrames"),
      }),
      ...(context.stat.coreType === CoreType.mse && bufferCounts(context, since)),
      ...this.takeFirstScreen(),
      ...this.takeClick(),
      ...(this.tick === 1 && { ...sourceFields(context), ...screenFields() }),
    };
    this.start = { mono: performance.now(), wall: Date.now() };
    this.setError(0, "");
    this.firstScreen = undefined;
    this.tick++;
    return beacon;
  }

  private takeRetries(): ReportRecord {
    const { retryInfo } = this;
    if (!retryInfo.hasData) return {};
    const fields = { retry_record: retryInfo.beacon, retry_cnt: retryInfo.retryCount };
    retryInfo.clear();
    return fields;
  }

  /** 0 until the first picture has come, then its times, once. */
  private takeFirstScreen(): ReportRecord {
    if (!this.isFirstScreenDue) return {};
    if (!this.firstScreen) return { first_screen_total_duration: 0 };
    const { duration, details } = this.firstScreen;
    this.isFirstScreenDue = false;
    return {
      first_screen_total_duration: duration,
      first_screen_details: details,
      ...metadataField(this.session),
    };
  }

  private takeClick(): ReportRecord {
    const { clickToFirstFrame } = this;
    if (clickToFirstFrame === undefined || !this.session.playStartTime) return {};
    if (clickToFirstFrame > 0) this.clickToFirstFrame = undefined;
    return { click_to_first_frame: clickToFirstFrame };
  }
}

/** What beacons tell the growth of, among others. */
function readCounters(session: SessionStats, { mse, loadRec }: BeaconContext) {
  const { traffic, muxA, muxV, fillA, fillV, droppedA, droppedV } = loadRec;
  return {
    ...session,
    ...session.spanTotals,
    ...(mse?.stat ?? { mseUpdate: 0, mseRemove: 0 }),
    traffic,
    muxA,
    muxV,
    fillA,
    fillV,
    droppedA,
    droppedV,
  };
}

/** Where the buffer of each track lies, in ms. */
function bufferFields({
  mse,
  currentTime,
  mediaBufferedSec,
  bufferSliceNum,
}: BeaconContext): ReportRecord {
  const describe = (prefix: string, type: TrackType) => {
    const { start, end } = mse?.bufferedByType(type) ?? mediaBufferedSec;
    return {
      [`${prefix}_buf_start`]: Math.round(1000 * start) || 0,
      [`${prefix}_buf_end`]: Math.round(1000 * end) || 0,
      [`${prefix}_buf_len`]: Math.round(1000 * Math.max(0, end - currentTime)),
      [`${prefix}_buf_slices`]: mse?.bufferSliceNumByType(type) ?? bufferSliceNum,
    };
  };
  return {
    ...describe("a", TrackType.AUDIO),
    ...describe("v", TrackType.VIDEO),
    buffer_queue_cnt: mse?.pendingNum() ?? 0,
  };
}

function liveDelayFields(context: BeaconContext): ReportRecord {
  const { liveTime, currentTime } = context;
  const delay = isLiveFlv(context.stat) ? liveTime.getDisplayDelay(currentTime) : 0;
  if (!delay) return {};
  return {
    v_rec_delay: liveTime.getRecDelay(),
    v_render_delay: delay,
    a_render_delay: liveTime.getAudioRenderDelay(currentTime),
  };
}

function bufferCounts({ stat, isLiveShift }: BeaconContext, since: Growth): ReportRecord {
  return {
    mse_update_cnt: since("mseUpdate"),
    mse_remove_cnt: since("mseRemove"),
    key_frame_cnt: since("keyFrame"),
    ...(stat.isLive && { live_shift_type: stat.liveShiftType }),
    ...(stat.isLive && isLiveShift && { live_shift: bit(stat.liveShiftActive) }),
    ...filledFields({
      a_remux_sample_cnt: since("audioRemuxSampleCount"),
      v_remux_sample_cnt: since("videoRemuxSampleCount"),
      a_remux_duration: Math.floor(1000 * since("audioRemuxDuration")),
      v_remux_duration: Math.floor(1000 * since("videoRemuxDuration")),
    }),
  };
}
