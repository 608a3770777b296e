/**
 * The messages between the page and the engine worker, which runs a second engine.
 *
 * The page posts a `WorkerRequest`; the worker answers each with one `WorkerAnswer` that carries the
 * request's event and "-resp", and its user data. Answers may come in any order. Streams, bitmaps and
 * canvases named in a payload are moved, not copied.
 */

import type { BMVideoProjectModel, Color, CompTextAssetModel } from "#draft";
import type { OuterBound, SourceSize } from "./measures.ts";
import type { DecodedImageUnit, DecodeProjects, DecodeTimespan } from "./plan.ts";

/** Payload and answer by event name. */
export interface WorkerMessages {
  /** The first message; the engine of the worker starts with it. */
  init: Exchange<InitPayload, void>;
  attach: Exchange<AttachPayload, void>;
  detach: Exchange<void, void>;
  /** In device pixels. */
  resize_canvas: Exchange<SourceSize, void>;
  /** The worker encodes the draft itself. Answers the duration in seconds, or -1 when it is refused. */
  set_project: Exchange<BMVideoProjectModel | undefined, number>;
  set_file_path_asset_info: Exchange<{ filePath: string; assetInfo: SourceSize }, void>;
  decode_projects: Exchange<void, DecodeProjects>;
  video_timelines: Exchange<void, WorkerDecodeTimeline[]>;
  audio_timelines: Exchange<void, WorkerDecodeTimeline[]>;
  render: Exchange<{ pts: number; frames: CrossWorkerDecodedUnit[] }, RenderResult>;
  /** Draws the last frame again. */
  render_current: Exchange<void, RenderResult>;
  erase_canvas: Exchange<Color, void>;
  get_comp_text_box: Exchange<{ compText: CompTextAssetModel; pos: unknown }, CompTextBox>;
  destroy: Exchange<void, void>;

  store_file_content: Exchange<{ path: string; stream: ByteStream }, void>;
  store_file_content_auto_unzip: Exchange<{ path: string; stream: ByteStream }, void>;
  /** `papa` is the folder that takes the archive's entries. */
  store_unzip_file_content: Exchange<{ papa: string; stream: ByteStream }, void>;
  cwd: Exchange<void, string>;
  chdir: Exchange<string, void>;
  readFile: Exchange<string, string>;
  /** No bytes when there is no such file. */
  readFileBlob: Exchange<string, Uint8Array<ArrayBuffer>>;
  add_font: Exchange<FontInfo, void>;
  set_fonts: Exchange<FontInfo[], void>;
  /** A level letter of the logger. */
  set_log_level: Exchange<string, void>;
}

interface Exchange<Payload, Answer> {
  payload: Payload;
  answer: Answer;
}

export type WorkerEvent = keyof WorkerMessages;
export type WorkerPayload<Event extends WorkerEvent> = WorkerMessages[Event]["payload"];
export type WorkerAnswerPayload<Event extends WorkerEvent> = WorkerMessages[Event]["answer"];

export type WorkerHandlers = {
  [Event in WorkerEvent]: (
    payload: WorkerPayload<Event>,
  ) => WorkerAnswerPayload<Event> | Promise<WorkerAnswerPayload<Event>>;
};

/** A request of any event: switching on `event` narrows the payload. */
export type WorkerRequest = {
  [Event in WorkerEvent]: { event: Event; payload: WorkerPayload<Event>; userData: number };
}[WorkerEvent];

export interface WorkerAnswer {
  event: `${WorkerEvent}-resp`;
  payload?: WorkerAnswerPayload<WorkerEvent>;
  userData: number;
  /** Present only on failure. */
  error?: unknown;
}

export type ByteStream = ReadableStream<Uint8Array<ArrayBuffer>>;

export interface InitPayload {
  logLevel: string | undefined;
  pathPrefix: string;
  pathMapping: Record<string, string>;
}

export interface AttachPayload {
  offscreenCanvas: OffscreenCanvas;
  webGLContextAttributes: WebGLContextAttributes | undefined;
}

export interface WorkerDecodeTimeline {
  assetsDecodeTimespan: { data: DecodeTimespan }[];
}

/** A decoded picture as it travels to the worker. */
export interface CrossWorkerDecodedUnit {
  refId: DecodedImageUnit["referenceId"];
  onMainTrack: boolean;
  pts: number;
  assetExpectedPts: number;
  bitmap: ImageBitmap | undefined;
}

export interface RenderResult {
  isRendered: boolean;
  /** 0 when the graphics layer reported no error. */
  glErrorCode: number;
}

export interface FontInfo {
  fontId: string;
  /** Path in the engine's file system. */
  fontPath: string;
}

export interface CompTextBox {
  textId: number;
  outerBound: OuterBound;
}
