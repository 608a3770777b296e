import { CoreType, Decoder, TrackType } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { isLiveFlv } from "../context/live-flv.ts";
import type { FrameRates } from "./fps-meter.ts";
import type { SessionStats } from "./session-stats.ts";

type HeartbeatContext = Pick<
  KernelContext,
  | "config"
  | "currentTime"
  | "bufferedSec"
  | "lctx"
  | "liveTime"
  | "loadRec"
  | "mse"
  | "stat"
  | "video"
>;

/** How playback is at one moment. Buffers and delays are ms, data rates kbit/s. */
export interface HeartbeatReport {
  abrActivated: boolean;
  abrEnabled: boolean;
  paused: boolean;

  // Where the kernel fetches the media itself
  /** Bytes, and bytes per second. */
  totalReceive?: number;
  speed?: number;
  videoDataRate?: number;
  audioDataRate?: number;

  // With media-source buffers
  videoBuffered?: number;
  audioBuffered?: number;
  /** What had to be made up for gaps. */
  fillAudio?: number;
  fillVideo?: number;
  keyFrame?: number;
  isLive?: boolean;
  /** Seconds that are downloaded ahead. Live FLV has no such limits. */
  lazyloadAuto?: boolean;
  lazyloadMin?: number;
  lazyloadMax?: number;
  /** Of live sources. */
  liveShift?: boolean;

  buffered: number;
  decodedFPS: number;
  droppedFPS: number;
  decodedFrames: number;
  droppedFrames: number;

  // Live FLV
  audioRenderDelay?: number;
  displayDelay?: number;
  recDelay?: number;

  /** Pictures that wait for the software decoder. */
  wasmFrameBufLen?: number;
  playPos: number;
}

/** How playback is now. What it finds about frames and buffers goes into the session too. */
export function buildHeartbeat(
  context: HeartbeatContext,
  session: SessionStats,
  rates: FrameRates | undefined,
): HeartbeatReport {
  const { config, currentTime, lctx, liveTime, loadRec, mse, stat, video } = context;
  const { decodedFPS = 0, droppedFPS = 0, decoded = 0, dropped = 0 } = rates ?? {};
  const isOurs = stat.coreType === CoreType.mse || stat.coreType === CoreType.rtc;
  const isFlv = isLiveFlv(stat);
  const ahead = (type: TrackType) =>
    Math.round(Math.max(0, 1000 * ((mse?.bufferedEndByType(type) ?? 0) - currentTime)));
  session.decodedFrames = decoded;
  session.droppedFrames = dropped + session.muxDroppedFrames;
  if (mse) {
    session.bufferedEndV = ahead(TrackType.VIDEO);
    session.bufferedEndA = ahead(TrackType.AUDIO);
  }
  return {
    abrActivated: lctx.abr,
    abrEnabled: config.adaptive,
    paused: video.paused,
    ...(isOurs && {
      totalReceive: loadRec.traffic,
      speed: loadRec.speed,
      videoDataRate: loadRec.currentLoad?.videoDataRate ?? 0,
      audioDataRate: loadRec.currentLoad?.audioDataRate ?? 0,
    }),
    ...(mse && {
      videoBuffered: session.bufferedEndV,
      audioBuffered: session.bufferedEndA,
      fillAudio: loadRec.fillA,
      fillVideo: loadRec.fillV,
      keyFrame: session.keyFrame,
      ...(stat.isLive !== undefined && { isLive: stat.isLive }),
      ...(!isFlv && {
        lazyloadAuto: stat.lazyLoadAuto,
        lazyloadMin: stat.lazyLoadRecoverDuration,
        lazyloadMax: stat.lazyLoadMaxDuration,
      }),
      ...(stat.isLive && { liveShift: stat.liveShiftActive }),
    }),
    buffered: Math.round(1000 * context.bufferedSec),
    decodedFPS,
    droppedFPS,
    decodedFrames: decoded,
    droppedFrames: session.droppedFrames,
    ...(isFlv && {
      audioRenderDelay: liveTime.getAudioRenderDelay(currentTime),
      displayDelay: liveTime.getDisplayDelay(currentTime),
      recDelay: liveTime.getRecDelay(),
    }),
    ...(stat.decoder === Decoder.wasm && { wasmFrameBufLen: stat.frameBufLen }),
    playPos: 1000 * currentTime,
  };
}
