import { CodecType, MediaBox } from "#player/base";

/** What is known of a container before a byte of it has come. */
interface Container {
  extensions?: string[];
  /** How its MIME types begin. */
  types?: string[];
  /** Who plays it where both can: the element by its address, or our pipeline. Else the caller's wish counts. */
  player?: "element" | "pipeline";
  /** Our pipeline reads it. */
  isRead?: true;
  /** "maybe" until it plays; never when absent. */
  live?: "always" | "maybe";
}

const containers: Record<MediaBox, Container> = {
  flv: {
    extensions: ["flv", "slice"],
    types: ["video/x-flv"],
    player: "pipeline",
    isRead: true,
    live: "maybe",
  },
  hls: {
    extensions: ["m3u8"],
    types: ["application/vnd.apple.mpegurl", "application/x-mpegurl"],
    isRead: true,
    live: "maybe",
  },
  hls_ts: { isRead: true },
  hls_fmp4: { isRead: true },
  webrtc: { extensions: ["sdp"], player: "pipeline", live: "always" },
  mp4: {
    extensions: ["mp4", "m4s", "mov", "m4a"],
    types: ["video/mp4", "video/quicktime", "audio/mp4"],
    isRead: true,
  },
  raw: { player: "pipeline", isRead: true },
  mp3: { extensions: ["mp3"], types: ["audio/mpeg"], player: "element" },
  wav: { extensions: ["wav"], types: ["audio/wav", "audio/x-wav", "audio/x-pn-wav"] },
  aac: { extensions: ["aac"], types: ["audio/aac"], player: "element" },
  matroska: {
    extensions: ["webm", "mkv", "mka"],
    types: ["video/webm", "video/x-matroska", "audio/x-matroska"],
    player: "element",
  },
  ts: { extensions: ["ts"], types: ["video/mp2t"], isRead: true },
  ivf: { player: "pipeline", isRead: true, live: "maybe" },
  yuv: { extensions: ["yuv"], live: "maybe" },
  unknown: { live: "maybe" },
};

const boxes = Object.values(MediaBox);

export function containerOf(box: MediaBox): Readonly<Container> {
  return containers[box];
}

export function isHlsBox(box: MediaBox | undefined): boolean {
  return box === MediaBox.hls || box === MediaBox.hls_ts || box === MediaBox.hls_fmp4;
}

/** The container that the file extension of an address, or of a file name, tells. */
export function boxFromAddress(address: string): MediaBox {
  const extension = /\.([^./\\?#]+)(?:$|[?#])/.exec(address.toLowerCase())?.[1] ?? "";
  return boxes.find((box) => containers[box].extensions?.includes(extension)) ?? MediaBox.unknown;
}

interface MimeInfo {
  type: string;
  box: MediaBox;
  vCodec: CodecType;
}

export function parseMime(type: string): MimeInfo {
  const lower = type.toLowerCase();
  const box = boxes.find((box) => containers[box].types?.some((begin) => lower.startsWith(begin)));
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
