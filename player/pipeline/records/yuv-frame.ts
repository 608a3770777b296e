import type { AspectRatio, ColorInfo, PixelFormat } from "#player/base";

/** One raw picture, from a software decoder or from a source of raw pictures. */
export interface YuvFrame {
  format: YuvFormat;
  y: YuvPlane;
  /** The chroma planes of a monochrome picture are empty. */
  u: YuvPlane;
  v: YuvPlane;
  /** When the picture's access unit went into the decoder, in ms of the page's clock. */
  time?: { decodeStartTime: number };
}

export interface YuvFormat {
  /** The luma plane, in samples. */
  width: number;
  height: number;
  chroma: PixelFormat;
  chromaWidth: number;
  chromaHeight: number;
  /** The visible part of the luma plane. */
  cropLeft: number;
  cropTop: number;
  cropWidth: number;
  cropHeight: number;
  /** 0 until the renderer sets them. */
  displayWidth: number;
  displayHeight: number;
  /** Milliseconds. */
  pts: number;
  colorInfo?: ColorInfo;
  sar?: AspectRatio;
}

export interface YuvPlane {
  bytes: Uint8Array;
  /** Bytes from one row to the next. */
  stride: number;
  /** Above 8, every sample takes two bytes, little-endian. */
  bits: number;
}
