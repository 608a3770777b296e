/** What a request is asked for, what it answers, and what is known about it afterwards. */

import {
  type HttpRangeType,
  LoaderType,
  type MonkeyPatched,
  type PlaylistType,
} from "#player/base";
import type { LiveShiftParams } from "../context/live-shift-params.ts";
import type { Fragment } from "../source/fragment.ts";
import type { PlaylistLevel } from "../source/level.ts";
import type { Surroundings } from "./patience.ts";

export interface HttpHeader {
  header: string;
  value: string;
}

/** A header that came more than once has a list. */
export type HeaderMap = Record<string, string | string[]>;

/** The kind of what is fetched: a playlist, or a fragment with its init segment. */
export type ResourceType = PlaylistType | "frag";

/** The caller fills in the first part; loaders write the second, for callers and reports to read. */
export interface LoaderContext {
  url: string;
  type?: ResourceType;
  responseType: "arraybuffer" | "text";
  /** Hand bytes on as they arrive. */
  progress?: boolean;
  rangeStart?: number;
  /** Exclusive. */
  rangeEnd?: number;
  rangeType?: HttpRangeType;
  headers?: HttpHeader[];
  credentials?: boolean;
  requestMethod?: string;
  requestBody?: string;
  /** Use a fetch that the page has not replaced. A loader may decide so itself. */
  preferNative?: boolean;

  /** Carried along for the caller and for reports; loaders don't read them. */
  frag?: Fragment;
  /** Index of the level or track. */
  level?: number;
  /** Which of the level's addresses. */
  id?: number;
  levelDetails?: PlaylistLevel;
  fileName?: string;
  isSidxRequest?: boolean;
  urlBeforePreprocess?: string;
  liveShiftVesk2Params?: LiveShiftParams;

  /** The Range header. */
  range?: string;
  /** This attempt resumes a broken download. */
  breakpointContinuation?: boolean;
  /** The address after redirects. */
  responseUrl?: string;
  redirected?: boolean;
  responseHeader?: HeaderMap;
  monkeyPatched?: MonkeyPatched;
  /** The fetch came from an inline frame. */
  useResetNativeFetch?: boolean;
}

/** One for each `load`, over all its attempts. Times are ms of the page clock, but for `tsload`. */
export class LoaderStats {
  id = "";
  type: LoaderType = LoaderType.UNKNOWN;
  /** The call of `load`. */
  trequest = 0;
  /** Start of the current attempt; `tsload` is the same in ms since 1970. */
  tstart = 0;
  tsload = 0;
  /** The headers arrived. */
  tfirst = 0;
  /** The body was complete. */
  tload = 0;
  /** HTTP status of the current attempt. */
  code = 0;
  retry = 0;
  /** Bytes received in the current attempt. */
  loaded = 0;
  /** Bytes handed on over all attempts. */
  output = 0;
  /** Of the complete body. */
  total = 0;
  contentLength = 0;
  /** Of the whole resource, when a part of it was asked for. */
  contentTotalLength = 0;
  /** No further attempt follows. */
  fatal = false;
  errName = "";
  errMessage = "";
}

/** In ms; 0 for no time-out, and for a retry at once. */
export interface LoaderConfig {
  connectionTimeout: number;
  transmissionTimeout: number;
  maxRetry: number;
  retryDelay: number;
  /** Broken ranged downloads go on where they stopped. */
  breakpointContinuation?: boolean;
  /** The body is a live stream: what has broken off can't be asked for again. */
  isLive?: boolean;
  /** The body is a whole film, which another host would send from its start. */
  isWholeFilm?: boolean;
  /** Whether a body that has brought nothing for so many ms is given up before its time-out. */
  isDead?(silentMs: number): boolean;
  /** For what playback can't do without: it is asked for on and on after the counted tries. */
  patience?: Surroundings;
}

/** The body: nothing when it was handed on in chunks. */
export type ResponseBody = ArrayBuffer | string | undefined;

export interface LoaderCallbacks {
  /** An attempt is about to start. */
  onLoad?(context: LoaderContext, stats: LoaderStats): void;
  /** The headers arrived. */
  onConnect?(context: LoaderContext, stats: LoaderStats): void;
  onProgress?(context: LoaderContext, chunk: Uint8Array<ArrayBuffer>, stats: LoaderStats): void;
  onEnd(context: LoaderContext, data: ResponseBody, stats: LoaderStats): void;
  /** An attempt failed; `fatal` of the stats says whether it was the last. */
  onError?(context: LoaderContext, stats: LoaderStats): void;
  onAbort?(context: LoaderContext, stats: LoaderStats): void;
}
