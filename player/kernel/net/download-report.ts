import { parseURL } from "url-toolkit";
import {
  buildErrorCode,
  ErrorDetails,
  isPageHidden,
  PlaylistType,
  UserAgentInfo,
} from "#player/base";
import type { Fragment } from "../source/fragment.ts";
import type { HeaderMap, LoaderContext, LoaderStats, ResourceType } from "./request.ts";
import { parseStreamName } from "./stream-name.ts";

export const DownloadStatus = {
  FAIL: "FAIL",
  ABORT: "ABORT",
  SUCCESS: "SUCCESS",
  CONNECTED: "CONNECTED",
} as const;

export type DownloadStatus = (typeof DownloadStatus)[keyof typeof DownloadStatus];

/** One request, as it is reported. Times are ms; yes and no are 1 and 0. */
export interface DownloadReport {
  domain: string;
  stream_host: string;
  download_url: string;
  /** Since 1970. */
  download_start_time: number;
  download_spend_time: number;
  http_response_time: number;
  download_status: DownloadStatus;
  http_status_code: number;
  retry_index: number;
  error_code: number;
  error_message: string;
  loader_id: string;
  /** Bytes. */
  download_size: number;
  resource_type: string;
  use_reset_native_fetch: 0 | 1;
  hidden: 0 | 1;
  redirect?: 1;
  response_url?: string;
  codec?: string;
  quality_type?: string;
  monkey_patched?: 1;
  slice_play_start_time?: number;
  slice_play_duration?: number;
  slice_index?: number | string;
  slice_level_index?: number;
  response_header?: string[];
  range_start?: number;
  range_end?: number;
  transcoding_template?: string;
  delivery_type?: string;
  protocol?: string;
  transfer_size?: number;
  encoded_body_size?: number;
  /** Empty when the bytes came over the network. */
  cache?: string;
  time_redirect?: number;
  time_dns?: number;
  time_tcp?: number;
  time_request?: number;
  time_first_response?: number;
  time_response?: number;
  duration?: number;
}

/** Longer values of response headers are cut, and of many headers only the service's own are sure. */
const SHOWN_HEADER = 255;
const SHOWN_HEADERS = 20;
const SERVICE_HEADER = /^(?:vesksign|x-vq-)/i;

const detailsByType: { [Type in ResourceType]?: ErrorDetails } = {
  [PlaylistType.MANIFEST]: ErrorDetails.MANIFEST_LOAD_ERROR,
  [PlaylistType.LEVEL]: ErrorDetails.LEVEL_LOAD_ERROR,
  [PlaylistType.AUDIO_TRACK]: ErrorDetails.AUDIO_TRACK_LOAD_ERROR,
  [PlaylistType.SUBTITLE_TRACK]: ErrorDetails.SUBTITLE_TRACK_LOAD_ERROR,
};

export function buildDownloadReport(
  status: DownloadStatus,
  context: LoaderContext,
  stats: LoaderStats,
  qualityType?: string,
  codec?: string,
): DownloadReport {
  const { url, type, frag, responseUrl, rangeStart, rangeEnd } = context;
  const host = parseURL(url)?.netLoc.replace(/^\/\//, "") ?? "";
  const size = stats.total || stats.loaded;
  const details = (type && detailsByType[type]) ?? ErrorDetails.LOAD_ERROR;
  const headers = formatResponseHeaders(context.responseHeader);
  const template = parseStreamName(url).transcodingTpl;
  return {
    domain: host,
    stream_host: host,
    download_url: url,
    download_start_time: stats.tsload,
    download_spend_time: Math.round((stats.tload || performance.now()) - stats.tstart),
    http_response_time: stats.tfirst ? Math.round(stats.tfirst - stats.tstart) : 0,
    download_status: status,
    http_status_code: stats.code,
    retry_index: stats.retry,
    error_code:
      status === DownloadStatus.FAIL ? buildErrorCode(details, stats.errMessage, stats.code) : 0,
    error_message: stats.errMessage,
    loader_id: stats.id,
    download_size: size,
    resource_type: type ?? "",
    use_reset_native_fetch: context.useResetNativeFetch ? 1 : 0,
    hidden: isPageHidden() ? 1 : 0,
    ...(context.redirected && { redirect: 1 }),
    ...(responseUrl && responseUrl !== url && { response_url: responseUrl }),
    ...(codec !== undefined && { codec }),
    ...(qualityType !== undefined && { quality_type: qualityType }),
    ...(context.monkeyPatched && { monkey_patched: 1 }),
    ...(frag && describeFragment(frag)),
    ...(headers.length > 0 && { response_header: headers }),
    ...(rangeStart !== undefined && { range_start: rangeStart }),
    ...(rangeEnd && { range_end: rangeEnd }),
    ...(template && { transcoding_template: template }),
    ...describeTiming(url, size),
  };
}

function describeFragment({ start, duration, sn, level }: Fragment): Partial<DownloadReport> {
  return {
    slice_play_start_time: Math.round(1000 * start),
    ...(duration && { slice_play_duration: Math.round(1000 * duration) }),
    ...(sn && { slice_index: sn }),
    ...(level && { slice_level_index: level }),
  };
}

export function formatResponseHeaders(headers: HeaderMap = {}): string[] {
  const lines = Object.entries(headers)
    .filter(([, value]) => value.length > 0)
    .map(([name, value]) => `${name}: ${String(value).slice(0, SHOWN_HEADER)}`);
  if (lines.length <= SHOWN_HEADERS) return lines;
  const isOwn = (line: string) => Number(SERVICE_HEADER.test(line));
  return lines.sort((a, b) => isOwn(b) - isOwn(a)).slice(0, SHOWN_HEADERS);
}

/** What the browser noted about the last request to the address. Times of 0 are left out. */
function describeTiming(url: string, size: number): Partial<DownloadReport> {
  const entry = performance.getEntriesByName?.(url, "resource").at(-1);
  if (!(entry instanceof PerformanceResourceTiming) || !entry.nextHopProtocol) return {};
  const { deliveryType, transferSize, responseStart, responseEnd } = entry;
  const isCached = transferSize === 0 && size > 0 && !UserAgentInfo.safari;
  const spans = {
    time_redirect: entry.redirectStart && entry.redirectEnd - entry.redirectStart,
    time_dns: entry.domainLookupEnd - entry.domainLookupStart,
    time_tcp: entry.connectEnd - entry.connectStart,
    time_request: entry.requestStart - entry.connectEnd,
    time_first_response: responseStart - entry.requestStart,
    time_response: responseEnd - (responseStart > 0 ? responseStart : entry.fetchStart),
    duration: entry.duration,
  };
  const known = Object.entries(spans).filter(([, ms]) => Math.round(ms) !== 0);
  return {
    ...(deliveryType !== undefined && { delivery_type: deliveryType }),
    protocol: entry.nextHopProtocol,
    transfer_size: transferSize,
    encoded_body_size: entry.encodedBodySize,
    cache: deliveryType || (isCached ? "probably" : ""),
    ...Object.fromEntries(known.map(([name, ms]) => [name, Math.round(ms)])),
  };
}
