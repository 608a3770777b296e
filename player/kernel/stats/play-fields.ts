/** What reports say about the source, the element and the playback. */

import { hostOf, VideoRendererType } from "#player/base";
import { probeWebGL } from "#player/decode";
import type { MediaInfo } from "../bus/media-info.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { kernelPackage } from "../context/kernel-package.ts";
import { isLiveFlv } from "../context/live-flv.ts";
import { formatResponseHeaders } from "../net/download-report.ts";
import { parseStreamName } from "../net/stream-name.ts";
import { MediaCapabilities } from "../source/capabilities.ts";
import { PlaylistLevel } from "../source/level.ts";
import { automationVerdict } from "./automation.ts";
import {
  deviceMemory,
  hintFields,
  networkFields,
  onLine,
  platformFields,
  supportFields,
  timeZone,
  webdriver,
} from "./device-fields.ts";
import { bit, filledFields, knownBit, knownFields, type ReportRecord } from "./report-record.ts";
import type { SessionStats } from "./session-stats.ts";

const MAX_METADATA = 51;
const MAX_TEXT = 50;

/** Names of the container's metadata that reports write in their own way. */
const metadataNames: Record<string, string> = {
  mp4MoovSize: "mp4_moov_size",
  mp4FastStart: "mp4_fast_start",
  mp4MoovNoPs: "mp4_moov_no_ps",
};

const fullscreenNames = [
  "fullscreenElement",
  "webkitFullscreenElement",
  "mozFullScreenElement",
  "msFullscreenElement",
];

export function sessionFields(
  { srcUpdateTime }: Pick<KernelContext, "srcUpdateTime">,
  session: SessionStats,
): ReportRecord {
  const { packName, version, instanceCount } = kernelPackage;
  return knownFields({
    session_id: session.sessionId,
    kernel_version: version,
    pack_name: packName,
    creation_time: session.creationTime,
    time_zone: timeZone,
    src_update_time: srcUpdateTime,
    load_start_time: session.loadStartTime,
    instance_count: instanceCount,
    webdriver: webdriver(),
    on_line: onLine(),
  });
}

export type PlayContext = Pick<
  KernelContext,
  "cOutput" | "lctx" | "loadRec" | "mse" | "stat" | "video" | "src" | "srcUpdateTime"
>;

export function playFields(context: PlayContext, session: SessionStats): ReportRecord {
  const { lctx, loadRec, mse, stat, video } = context;
  const level = lctx.current;
  const address = addressOf(context);
  const name = level?.fileName || address;
  const { streamID, transcodingTpl, filename } = parseStreamName(name);
  const { videoDataRate = 0, audioDataRate = 0 } = loadRec.currentLoad ?? {};
  const duration = Number.isFinite(video.duration) ? Math.round(1000 * video.duration) : 0;
  const headers = formatResponseHeaders(session.httpHeader);
  return {
    ...supportFields(),
    ...platformFields(),
    ...hintFields(),
    play_url: name,
    url_id: level?.urlId ?? 0,
    stream_host: hostOf(address),
    reuse: session.reuse,
    metadata_time: session.metadataTime,
    load_to_play: session.playStartTime && session.playStartTime - session.loadStartTime,
    play_start_time: session.playStartTime,
    playing_start_time: session.playingStartTime,
    stream_duration: duration,
    max_bitrate: level?.maxBitrate ?? 0,
    codec: session.codecs,
    play_pos: session.playPos,
    v_data_rate: Math.round(videoDataRate),
    a_data_rate: Math.round(audioDataRate),
    abr_activated: bit(lctx.abr),
    use_backup: session.useBackup,
    play_to_end: session.playToEnd,
    v_decoder: stat.decoder,
    video_codec_type: stat.codecType,
    ...knownFields({ start_codec: session.startCodec }),
    demuxer: stat.demuxerType ?? "unknown",
    core_type: stat.coreType,
    mms: bit(stat.mms),
    box: stat.box,
    vesk_slice: bit(stat.isVeskSlice),
    monkey_patched_fetch: session.monkeyPatchedFetch,
    ...sessionFields(context, session),
    ...networkFields(),
    ...elementFields(video),
    ...(stat.flvAbrNotAligned && { flv_abr_not_aligned: 1 }),
    ...knownFields({
      play_hevc_test: knownBit(MediaCapabilities.playHEVCTest?.fhd),
      live: knownBit(stat.isLive),
      live_shift_type: stat.liveShiftType,
      stream_id: isLiveFlv(stat) ? streamID : undefined,
      response_header: headers.length > 0 ? headers : undefined,
    }),
    ...filledFields({
      bitrate: Math.round(level?.bitrate ?? 0),
      quality_type: level?.qualityType,
      quality_label: level?.qualityLabel,
      start_quality_type: session.startQualityType,
      transcoding_template: transcodingTpl,
      filename,
      device_memory: deviceMemory(),
      gpu_renderer: probeWebGL().renderer,
      bot: automationVerdict,
      canvas_ctx: session.canvasCtxType,
      wasm_dec: stat.wasmDecoder,
    }),
    ...(stat.wasmDecoder && {
      wasm_dec_simd: bit(stat.wasmSimd),
      wasm_dec_threads: stat.wasmThreads ?? 0,
    }),
    ...(mse &&
      !isLiveFlv(stat) && {
        lazyload_auto: bit(stat.lazyLoadAuto),
        lazyload_min: Math.floor(stat.lazyLoadRecoverDuration),
        lazyload_max: Math.floor(stat.lazyLoadMaxDuration),
      }),
    ...levelMetaFields(context),
    ...displayFields(context),
  };
}

function addressOf({ lctx, src }: Pick<KernelContext, "lctx" | "src">): string {
  const { current, currentUrl } = lctx;
  if (currentUrl) return currentUrl;
  if (typeof src === "string" && src) return src;
  return current instanceof PlaylistLevel ? (current.fragments[0]?.url ?? "") : "";
}

function elementFields(element: HTMLMediaElement): ReportRecord {
  return knownFields({
    elem_crossorigin: element.crossOrigin,
    elem_autoplay: bit(element.autoplay),
    elem_loop: bit(element.loop),
    elem_volume: element.volume,
    elem_muted: bit(element.muted),
    elem_preload: element.preload,
    elem_controls: bit(element.controls),
    elem_ready_state: element.readyState,
    elem_network_state: element.networkState,
    elem_playback_rate: element.playbackRate,
    elem_paused: bit(element.paused),
    elem_ended: bit(element.ended),
    elem_seeking: bit(element.seeking),
    elem_tag_name: element.tagName,
  });
}

export function mediaInfoFields(info: MediaInfo | undefined): ReportRecord {
  if (!info) return {};
  const { fps = 0, width, height, codedWidth, codedHeight, sar, enhancedFlv } = info;
  return filledFields({
    fps: Math.round(fps * 1000) / 1000,
    width,
    height,
    coded_width: codedWidth,
    coded_height: codedHeight,
    sar: sar && sar.width !== sar.height ? sar : undefined,
    enhanced_flv: bit(enhancedFlv),
  });
}

export function sourceFields({ stat }: Pick<KernelContext, "stat">): ReportRecord {
  const { mixCodecInput = [], mixContainerInput = [] } = stat;
  return knownFields({
    src_type: stat.srcType,
    stereo_type: stat.stereoType,
    mix_codec_input: mixCodecInput.length > 0 ? mixCodecInput : undefined,
    mix_container_input: mixContainerInput.length > 0 ? mixContainerInput : undefined,
    mix_codec_available: stat.mixCodecAvailable,
  });
}

export function sourceMetaField({ stat }: Pick<KernelContext, "stat">): ReportRecord {
  return knownFields({ src_meta: stat.srcMeta });
}

/** What the publisher noted about the level: its comment may hold "tt=..." and "ttExplain=...". */
function levelMetaFields({ lctx }: Pick<KernelContext, "lctx">): ReportRecord {
  const { meta, fileSize } = lctx.current ?? {};
  const notes = new Map(
    (meta?.comment ?? "").split("/").map((piece) => {
      const [, name = "", value = ""] = /^([^=]*)=(.*)$/s.exec(piece) ?? [];
      return [name, value];
    }),
  );
  return knownFields({
    current_level_meta: meta,
    transcoding_template: notes.get("tt"),
    transcoding_template_explain: notes.get("ttExplain"),
    filesize: fileSize,
  });
}

function displayFields({ cOutput, video }: Pick<KernelContext, "cOutput" | "video">): ReportRecord {
  const isCanvas = cOutput.rendererType === VideoRendererType.canvas;
  const shown = (isCanvas && cOutput.pageCanvas) || video;
  const { width, height } = shown.getBoundingClientRect();
  return {
    fullscreen: bit(fullscreenNames.some((name) => Reflect.get(document, name))),
    display_width: Math.round(width),
    display_height: Math.round(height),
  };
}

/** The first of the container's own notes, with long texts cut. */
export function metadataField({ metadata }: SessionStats): ReportRecord {
  if (!metadata) return {};
  const told = Object.entries(metadata).flatMap(([name, value]) => {
    const short = typeof value === "string" ? value.slice(0, MAX_TEXT) : value;
    const shown = typeof short === "boolean" ? bit(short) : short;
    const isPlain = typeof shown === "string" || typeof shown === "number";
    return isPlain ? [[metadataNames[name] ?? name, shown] as const] : [];
  });
  return { metadata: Object.fromEntries(told.slice(0, MAX_METADATA)) };
}
