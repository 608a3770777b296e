import { CodecType, type MediaBox, VideoDefinition } from "#player/base";

type Probes = { [Codec in CodecType]?: string[] };

/** Codecs of typical media, by which a browser is asked. The first table also serves for sound. */
const tables: Record<"fhd" | "fhdHdr" | "4k" | "4kHdr", Probes> = {
  fhd: {
    av1: ["av01.0.08M.08,mp4a.40.2"],
    hevc: ["hev1.1.6.L120.90,mp4a.40.2", "hvc1.1.6.L120.90,mp4a.40.2"],
    h264: ["avc1.4D4028,mp4a.40.2"],
    opus: ["opus"],
    mp3: ["mp3"],
    aac: ["mp4a.40.2"],
  },
  fhdHdr: {
    av1: ["av01.0.08M.10"],
    hevc: ["hev1.2.2.L120.90", "hvc1.2.2.L120.90"],
    h264: ["avc1.6e0028"],
  },
  "4k": {
    av1: ["av01.0.12M.08"],
    hevc: ["hev1.1.6.L150.90", "hvc1.1.6.L150.90"],
    h264: ["avc1.4D4033"],
  },
  "4kHdr": {
    av1: ["av01.0.12M.10"],
    hevc: ["hev1.2.2.L150.90", "hvc1.2.2.L150.90"],
    h264: ["avc1.6e0028"],
  },
};

const playlistTypes = ["application/vnd.apple.mpegURL", "application/x-mpegURL"];

const boxTypes: { [Box in MediaBox]?: string[] } = {
  mp4: ["video/mp4", "video/quicktime"],
  flv: ["video/x-flv"],
  ts: ["video/mp2t"],
  matroska: ["video/x-matroska", "video/webm"],
  hls: playlistTypes,
  hls_ts: playlistTypes,
  hls_fmp4: playlistTypes,
  aac: ["audio/aac"],
  mp3: ["audio/mpeg", "audio/mp3"],
};

/** The MIME types that stand for a codec; none for codecs that only the kernel itself can decode. */
export function codecProbes(codec: CodecType, definition: VideoDefinition, hdr: boolean): string[] {
  const known = codec === CodecType.unknown ? CodecType.h264 : codec;
  const usual = tables[hdr ? "fhdHdr" : "fhd"][known];
  const large = tables[hdr ? "4kHdr" : "4k"][known];
  const codecs = definition === VideoDefinition.UHD_4K ? (large ?? usual) : usual;
  return (codecs ?? []).map((list) => `video/mp4; codecs="${list}"`);
}

export function boxProbes(box: MediaBox): string[] {
  return boxTypes[box] ?? [];
}
