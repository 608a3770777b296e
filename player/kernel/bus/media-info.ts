import type { CodecType, CoreType, Decoder, LiveShiftType, MediaBox } from "#player/base";
import type { AudioTrackMetadata, VideoTrackMetadata } from "#player/pipeline";

/** What is known of the media being played; each core tells what it knows. */
export interface MediaInfo extends Partial<VideoTrackMetadata>, Partial<AudioTrackMetadata> {
  hasAudio?: boolean;
  hasVideo?: boolean;
  audioCodec?: string;
  videoCodec?: string;
  audioCodecType?: CodecType;
  videoCodecType?: CodecType;
  videoDecoder?: Decoder;
  /** The colours of `colorInfo` in words. */
  colorSpace?: string;
  isLive?: boolean;
  streamHost?: string;
}

/** With what the kernel adds for its callers. */
export interface MediaInfoReport extends MediaInfo {
  coreType?: CoreType;
  box?: MediaBox;
  liveShiftType?: LiveShiftType;
  /** Of the load. */
  sid?: string;
  /** The graphics adapter. */
  gpu?: string;
}
