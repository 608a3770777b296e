import type { StreamType } from "./enums.ts";
import { KEvents } from "./events.ts";

/** The class of a failure. */
export const ErrorTypes = {
  NETWORK_ERROR: "networkError",
  MEDIA_ERROR: "mediaError",
  MUX_ERROR: "muxError",
  OTHER_ERROR: "otherError",
  MSE_ERROR: "mseError",
  DECODER_ERROR: "decoderError",
  RENDERER_ERROR: "rendererError",
} as const;

export type ErrorTypes = (typeof ErrorTypes)[keyof typeof ErrorTypes];

/** What failed. The numbers are the base of the codes in reports; see `buildErrorCode`. */
export enum ErrorDetails {
  LOAD_ERROR = 10,
  MANIFEST_LOAD_ERROR = 11,
  LEVEL_LOAD_ERROR = 12,
  AUDIO_TRACK_LOAD_ERROR = 13,
  KEY_LOAD_ERROR = 14,
  DEC_LIB_LOAD_ERROR = 16,
  RTC_SDP_LOAD_ERROR = 17,
  SUBTITLE_TRACK_LOAD_ERROR = 18,
  CANNOT_SEEK = 100,
  VIDEO_ERROR = 101,
  UNSUPPORTED = 102,
  CONFIG_ERROR = 103,
  OTHER = 104,
  UNKNOWN = 105,
  CANNOT_SEEK_BY_FRAME_INDEX = 106,
  SRC_EMPTY = 107,
  VIDEO_NO_SIZE = 108,
  NO_TRACKS_AVAILABLE = 109,
  VIDEO_ERROR_1 = 111,
  VIDEO_ERROR_2 = 112,
  VIDEO_ERROR_3 = 113,
  VIDEO_ERROR_4 = 114,
  MEDIASOURCE_ERROR = 200,
  ADDSOURCEBUFFER_ERROR = 201,
  SOURCEBUFFER_ERROR = 202,
  ENDOFSTREAM_ERROR = 203,
  APPENDBUFFER_ERROR = 204,
  CHANGETYPE_ERROR = 205,
  MSE_CAPABILITY_ERROR = 206,
  MSE_SOURCE_BUFFER_CLOSE_ERROR = 207,
  PARSING_ERROR = 301,
  REMUX_ERROR = 302,
  REMUX_ALLOC_ERROR = 303,
  REMUX_WORKER_ERROR = 304,
  DEMUX_NOT_FOUND = 305,
  MULTIPLE_EDIT_LIST_UNSUPPORTED = 306,
  MANIFEST_PARSING_ERROR = 400,
  LEVEL_NO_UPDATE_ERROR = 402,
  FRAG_DECRYPT_ERROR = 506,
  DECODER_LOAD_ERROR = 600,
  DECODER_INIT_ERROR = 601,
  DECODER_DRAW_ERROR = 602,
  DECODER_WEBGL_ERROR = 603,
  DECODER_UNSUPPORTED = 604,
  DECODER_COPY_YUV_ERROR = 605,
  DECODER_DEC_ERROR = 606,
  DECODER_2D_ERROR = 607,
  SCREENSHOT_INIT_ERROR = 700,
  SCREENSHOT_EMPTY_DATA_ERROR = 701,
  SCREENSHOT_CREATE_IMG_ERROR = 702,
  LIVE_DISCONNECTED_ERROR = 1009,
  WEBRTC_DISCONNECTED_ERROR = 1010,
  WEBRTC_FAILED_ERROR = 1011,
  WEBRTC_CLOSED_ERROR = 1012,
  WEBRTC_ICE_CANDIDATE_ERROR = 1013,
  WEBRTC_ICE_CONNECTION_ERROR = 1014,
  WEBRTC_OFFER_ERROR = 1015,
  WEBRTC_ANSWER_ERROR = 1016,
  WEBRTC_TRANSMISSION_DATA_NULL = 1017,
  WEBRTC_CONNECT_TIMEOUT = 1018,
  WEBRTC_CONNECT_FAILED = 1019,
}

/** Indexed by the media element's error code, 1 to 4. Use `VIDEO_ERROR` for any other code. */
export const VideoErrorDetails = [
  ErrorDetails.VIDEO_ERROR,
  ErrorDetails.VIDEO_ERROR_1,
  ErrorDetails.VIDEO_ERROR_2,
  ErrorDetails.VIDEO_ERROR_3,
  ErrorDetails.VIDEO_ERROR_4,
] as const;

/** The payload of every `ERROR` event. */
export interface ErrorRecord {
  type: ErrorTypes;
  details: ErrorDetails;
  /** 0 until the player kernel gives it the number of `buildErrorCode`. */
  code: number;
  /** The player stops on a fatal error that no fallback takes over. */
  fatal: boolean;
  reason: string;
  /** HTTP status. */
  statusCode?: number;
  url?: string;
  /** The track whose request has failed. */
  stream?: StreamType;
  /** Set by the fallback that took the error over: nobody after it responds. */
  preventFollowUp?: boolean;
  /** Whatever else the maker knows about the failure. */
  [detail: string]: unknown;
}

/** Fatal unless `extra` says otherwise. Fields of `extra` without a value are left out. */
export function createErrorRecord(
  type: ErrorTypes,
  details: ErrorDetails,
  reason: string,
  extra: Partial<ErrorRecord> = {},
): ErrorRecord {
  const record: ErrorRecord = { type, details, code: 0, fatal: true, reason };
  for (const [field, value] of Object.entries(extra)) {
    if (value !== undefined && value !== null) record[field] = value;
  }
  return record;
}

/** Tells everybody on the bus of a failure. */
export function raiseError(
  bus: { emit(event: typeof KEvents.ERROR, error: ErrorRecord): unknown },
  ...error: Parameters<typeof createErrorRecord>
): void {
  bus.emit(KEvents.ERROR, createErrorRecord(...error));
}

/** The message of a caught failure, whatever was thrown. */
export function failureMessage(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure);
}

/** The mechanism a loader used for its request. */
export const LoaderType = { UNKNOWN: "unknown", FETCH: "fetch", XHR: "xhr" } as const;

export type LoaderType = (typeof LoaderType)[keyof typeof LoaderType];

/** Words in a loader's failure message by which `buildErrorCode` knows the failure again. */
export const LoaderErrorReason = {
  /** No answer in time. */
  LOADER_CONNECT_TIMEOUT: "connectTimeout",
  /** The transfer stalled. */
  LOADER_TRANS_TIMEOUT: "transTimeout",
  /** A received chunk could not be handled. */
  HANDLING_DATA_ERROR: "handlingDataError",
} as const;

/** Names of the errors that loaders raise. */
export const XHR_ERROR_NAME = "XHRError";
export const FETCH_ERROR_NAME = "FetchError";
export const FETCH_READ_ERROR_NAME = "ReadError";
export const SLICE_UNPACK_ERROR_NAME = "SliceUnpackError";

export function isConnectTimeout(reason: string): boolean {
  return reason.includes(LoaderErrorReason.LOADER_CONNECT_TIMEOUT);
}

export function isTransTimeout(reason: string): boolean {
  return reason.includes(LoaderErrorReason.LOADER_TRANS_TIMEOUT);
}

/** The number by which reports name an error: loader failures add why the request failed. */
export function buildErrorCode(details: ErrorDetails, reason: string, statusCode = 0): number {
  return details >= 100 ? details : details * 100 + loaderFailureSuffix(reason, statusCode);
}

function loaderFailureSuffix(reason: string, statusCode: number): number {
  if (isConnectTimeout(reason)) return 7;
  if (isTransTimeout(reason)) return 8;
  if (reason.includes(LoaderErrorReason.HANDLING_DATA_ERROR)) return 10;
  if (statusCode === 400) return 1;
  if (statusCode === 401) return 2;
  if (statusCode === 403) return 3;
  if (statusCode === 404) return 4;
  if (statusCode === 200 || statusCode === 206) return reason === "" ? 9 : 99;
  if (statusCode >= 400 && statusCode < 500) return 5;
  if (statusCode >= 500 && statusCode < 600) return 6;
  return 0;
}
