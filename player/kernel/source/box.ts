import { CodecType, MediaBox } from "#player/base";

const boxByExtension: Record<string, MediaBox> = {
  mp4: MediaBox.mp4,
  m4s: MediaBox.mp4,
  mov: MediaBox.mp4,
  m4a: MediaBox.mp4,
  flv: MediaBox.flv,
  slice: MediaBox.flv,
  m3u8: MediaBox.hls,
  sdp: MediaBox.webrtc,
  webm: MediaBox.matroska,
  mkv: MediaBox.matroska,
  mka: MediaBox.matroska,
  mp3: MediaBox.mp3,
  wav: MediaBox.wav,
  aac: MediaBox.aac,
  ts: MediaBox.ts,
  yuv: MediaBox.yuv,
};

/** By the beginning of the MIME type. */
const boxByMime: [prefix: string, box: MediaBox][] = [
  ["video/mp4", MediaBox.mp4],
  ["video/quicktime", MediaBox.mp4],
  ["audio/mp4", MediaBox.mp4],
  ["video/x-flv", MediaBox.flv],
  ["video/webm", MediaBox.matroska],
  ["video/x-matroska", MediaBox.matroska],
  ["audio/x-matroska", MediaBox.matroska],
  ["video/mp2t", MediaBox.ts],
  ["audio/mpeg", MediaBox.mp3],
  ["audio/aac", MediaBox.aac],
  ["application/vnd.apple.mpegurl", MediaBox.hls],
  ["application/x-mpegurl", MediaBox.hls],
  ["audio/wave", MediaBox.wav],
  ["audio/wav", MediaBox.wav],
  ["audio/x-wav", MediaBox.wav],
  ["audio/x-pn-wav", MediaBox.wav],
];

export function isHlsBox(box: MediaBox | undefined): boolean {
  return box === MediaBox.hls || box === MediaBox.hls_ts || box === MediaBox.hls_fmp4;
}

/** The container that the file extension of an address, or of a file name, tells. */
export function boxFromAddress(address: string): MediaBox {
  const extension = /\.([^./\\?#]+)(?:$|[?#])/.exec(address.toLowerCase())?.[1] ?? "";
  return Object.hasOwn(boxByExtension, extension)
    ? (boxByExtension[extension] ?? MediaBox.unknown)
    : MediaBox.unknown;
}

export interface MimeInfo {
  type: string;
  box: MediaBox;
  vCodec: CodecType;
}

export function parseMime(type: string): MimeInfo {
  const lower = type.toLowerCase();
  const box = boxByMime.find(([prefix]) => lower.startsWith(prefix))?.[1];
  if (!box) return { type, box: MediaBox.unknown, vCodec: CodecType.unknown };
  let vCodec: CodecType = CodecType.unknown;
  // A blank before a codec hides it: callers rely on the first one deciding.
  for (const codec of (/codecs="(.*)"/.exec(type)?.[1] ?? "").split(",")) {
    if (codec.startsWith("avc1")) vCodec = CodecType.h264;
    else if (codec.startsWith("av01")) vCodec = CodecType.av1;
    else if (codec.startsWith("hev1") || codec.startsWith("hvc1")) vCodec = CodecType.hevc;
  }
  return { type, box, vCodec };
}
