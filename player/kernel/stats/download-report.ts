import type { LoaderContext, LoaderStats } from "../net/request.ts";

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

export declare function buildDownloadReport(
  status: DownloadStatus,
  context: LoaderContext,
  stats: LoaderStats,
  qualityType?: string,
  codec?: string,
): DownloadReport;
