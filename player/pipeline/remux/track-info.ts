import { displaySizeBySar, isSideways, type PlaneSize } from "#player/base";
import type {
  AudioTrackMetadata,
  RemuxedTrackInfo,
  VideoTrackMetadata,
} from "../records/payloads.ts";
import type { AudioTrack, VideoTrack } from "../records/tracks.ts";

export function describeVideo(track: VideoTrack): RemuxedTrackInfo<VideoTrackMetadata> {
  return {
    container: "video/mp4",
    codec: track.codec,
    codecType: track.codecType,
    metadata: {
      ...sizeShown(track),
      codedWidth: track.codedWidth,
      codedHeight: track.codedHeight,
      sar: track.sar,
      rotation: track.rotation,
      fps: track.fps,
      profile: track.profile,
      level: track.level,
      chromaFormat: track.chromaFormat,
      bitDepth: track.bitDepth,
      colorInfo: track.colorInfo,
      videoBitrate: track.bitrate,
      videoMaxBitrate: track.maxBitrate,
      enhancedFlv: track.enhancedFlv,
      fmp4: track.fmp4,
    },
  };
}

function sizeShown({ codedWidth, codedHeight, sar, rotation }: VideoTrack): PlaneSize {
  const { width, height } = displaySizeBySar(codedWidth, codedHeight, sar);
  return isSideways(rotation) ? { width: height, height: width } : { width, height };
}

export function describeAudio(
  track: AudioTrack,
  container: string,
  codec: string,
): RemuxedTrackInfo<AudioTrackMetadata> {
  return {
    container,
    codec,
    codecType: track.codecType,
    metadata: {
      channel: track.channelCount,
      audioSampleRate: track.extensionSamplerate || track.samplerate,
      audioBitrate: track.bitrate,
      audioMaxBitrate: track.maxBitrate,
    },
  };
}
