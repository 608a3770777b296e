import { CodecType, describeColorInfo } from "#player/base";
import type { ParsingInitSegmentPayload } from "#player/pipeline";
import type { MediaInfo } from "../../bus/media-info.ts";

/** Puts together what the tracks of a stream say about themselves. */
export function describeMedia({
  audio,
  video,
  rawVideo,
}: ParsingInitSegmentPayload["tracks"]): MediaInfo {
  const picture = rawVideo ?? video;
  const info: MediaInfo = { videoCodecType: picture?.codecType ?? CodecType.unknown };
  if (audio) {
    const { channel, audioBitrate, audioSampleRate } = audio.metadata;
    Object.assign(info, { hasAudio: true, channel, audioBitrate, audioSampleRate });
    info.audioCodec = audio.codec;
    info.audioCodecType = audio.codecType;
  }
  if (picture) info.hasVideo = picture.active !== false;
  // Black pictures that fill a gap say nothing about the source.
  if (!picture || picture.metadata.isFillVideo) return info;
  const { metadata, codec } = picture;
  return {
    ...info,
    ...metadata,
    videoCodec: codec,
    fps: Math.round(metadata.fps * 100) / 100,
    ...(metadata.colorInfo && { colorSpace: describeColorInfo(metadata.colorInfo) }),
  };
}
