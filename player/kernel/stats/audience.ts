import { CoreType } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { isHlsBox } from "../source/box.ts";
import { screenFields } from "./device-fields.ts";
import {
  mediaInfoFields,
  metadataField,
  type PlayContext,
  playFields,
  sourceFields,
  sourceMetaField,
} from "./play-fields.ts";
import { bit, filledFields, knownBit, knownFields, type ReportRecord } from "./report-record.ts";
import type { SessionStats } from "./session-stats.ts";

/** ms of preloading that are worth telling. */
const LONG_PRELOAD_MS = 1000;

/** What the monitor knows besides the session. */
interface AudienceBasis {
  /** The page was hidden at the load. */
  wasHidden: boolean;
  /** When the kernel was made, on the page's clock. */
  runningStartTime: number;
}

type AudienceContext = PlayContext &
  Pick<KernelContext, "config" | "firstFrame" | "streamingMuxEnabled" | "bufferedSec" | "cOutput">;

/** The summary of a session. */
export type AudienceStat = ReportRecord;

/** It is built anew for each reader, who may write into it. */
export function buildAudienceStat(
  context: AudienceContext,
  session: SessionStats,
  basis: AudienceBasis,
): AudienceStat {
  const { config, loadRec, stat } = context;
  const isHls = isHlsBox(stat.box);
  return {
    ...baseFields(context, session, basis),
    ...(stat.retryInfo.hasData && {
      retry_record: stat.retryInfo.mergedBeacon,
      retry_cnt: stat.retryInfo.retryCount,
    }),
    ...playFields(context, session),
    ...mediaInfoFields(loadRec.currentLoad?.mediaInfo),
    ...sourceFields(context),
    ...sourceMetaField(context),
    ...screenFields(),
    ...preloadFields(context, session),
    ...metadataField(session),
    ...bufferTotals(context, session),
    ...knownFields({
      a_enabled: knownBit(config.audioEnabled),
      v_enabled: knownBit(config.videoEnabled),
    }),
    ...filledFields({
      wasm_dec_err: session.wasmDecErr,
      mux_a: loadRec.muxA,
      mux_v: loadRec.muxV,
      fill_a: loadRec.fillA,
      fill_v: loadRec.fillV,
      dropped_a: loadRec.droppedA,
      dropped_v: loadRec.droppedV,
      mux_dropped_video_frames: session.muxDroppedFrames,
    }),
    ...(isHls && {
      unknown_ts_packet_count: session.unknownTSPacketCount,
      audio_non_monotonous: session.audioNonMonotonous,
      aac_overhead: session.aacOverhead,
    }),
    ...(session.decLibLoadDuration !== undefined && {
      dec_lib_load_duration: Math.round(session.decLibLoadDuration),
      dec_lib_hit: session.decLibCacheHit ?? "",
    }),
    ...firstCause(context, session),
  };
}

function baseFields(
  context: AudienceContext,
  session: SessionStats,
  { wasHidden, runningStartTime }: AudienceBasis,
): ReportRecord {
  const { config, firstFrame, loadRec, stat } = context;
  const { play, actualPlay, buffer, pause } = session.spanTotals;
  const now = performance.now();
  return {
    play_duration: play,
    actual_play_duration: actualPlay,
    buffer_time: buffer,
    pause_duration: pause,
    traffic: Math.round(loadRec.traffic / 1024),
    block_cnt: session.blockCount,
    render_block_cnt: session.renderBlockCount,
    click_to_first_frame: session.playStartTime ? session.clickToFirstFrame : 0,
    first_screen_total_duration: Math.round(session.firstScreenTotalDuration),
    first_screen_details: session.firstScreenDetails ?? { ...firstFrame.details },
    error_code: session.errorCode,
    error_message: session.errorMessage,
    remux_process_type: bit(context.streamingMuxEnabled) + bit(stat.gopRemux),
    hidden_start: bit(wasHidden),
    current_running_time: Math.round(now - session.startTime),
    running_time: Math.round(now - runningStartTime),
    smooth_bitrate: session.smoothBitrate,
    start_bitrate: session.startBitrate,
    abr: bit(config.adaptive),
    pause_cnt: session.pauseCnt,
    traffic_vcodec: loadRec.trafficGroupedByVCodecType,
    traffic_level: loadRec.trafficGroupedByLevel,
    decoded_video_frames: session.decodedFrames,
    dropped_video_frames: session.droppedFrames,
    seek_cnt: session.seekCnt,
    seek_duration: session.seekDuration,
    seek_load_cnt: session.seekLoadCnt,
    seek_load_duration: session.seekLoadDuration,
    start_sec: stat.isLive ? 0 : Math.round(config.startFromSec),
    on_line_change: session.onLineChange,
    visibility_change: session.visibilityChange,
    heartbeat_timeout: session.heartbeatTimeout,
    load_cnt: session.loadCnt,
    refresh_cnt: session.refreshCnt,
    media_buffered_v: session.bufferedEndV,
    media_buffered_a: session.bufferedEndA,
    remux_worker: bit(stat.webWorker),
    av_separated: bit(stat.avSeparated),
    resize_cnt: session.resizeCnt,
    emptied_cnt: session.emptiedCnt,
  };
}

function preloadFields(
  { stat, bufferedSec }: AudienceContext,
  session: SessionStats,
): ReportRecord {
  const { preloadStat } = stat;
  if (preloadStat === "none") return {};
  if (preloadStat === "running") session.preloadBuf = bufferedSec;
  const { preloadBuf = 0, preloadStartTime = 0, playStartTime, errorCode, loadStartTime } = session;
  const wasLong = playStartTime - preloadStartTime > LONG_PRELOAD_MS && errorCode === 0;
  if (preloadBuf <= 0 && !wasLong) return {};
  return {
    preload_stat: preloadStat,
    ...filledFields({ preload_buffered: Math.round(1000 * preloadBuf) }),
    ...(loadStartTime && { preload_start_time: preloadStartTime }),
  };
}

function bufferTotals({ mse, stat }: AudienceContext, session: SessionStats): ReportRecord {
  if (stat.coreType !== CoreType.mse || !mse) return {};
  return {
    mse_buffer_full: mse.stat.mseBufferFull,
    mse_remove: mse.stat.mseRemove,
    key_frame_cnt: session.keyFrame,
    a_remux_sample_cnt: session.audioRemuxSampleCount,
    v_remux_sample_cnt: session.videoRemuxSampleCount,
    a_remux_duration: Math.floor(1000 * session.audioRemuxDuration),
    v_remux_duration: Math.floor(1000 * session.videoRemuxDuration),
  };
}

/** The element often can't play what our own buffers have failed at: that failure is the news. */
function firstCause({ stat }: AudienceContext, session: SessionStats): ReportRecord {
  const error = stat.coreType === CoreType.native ? stat.retryInfo.getLastMseError() : undefined;
  if (!error) return {};
  return {
    last_error_code: session.errorCode,
    last_error_message: session.errorMessage,
    error_code: error.code,
    error_message: error.reason,
  };
}
