import { CodecType, UserAgentInfo } from "#player/base";
import { MediaCapabilities } from "./capabilities.ts";
import type { Level } from "./level.ts";
import type { MediaLevels } from "./media-desc.ts";

/** MP3 in MP4: these browsers play it, though not under this name. */
const MP3_IN_MP4 = "mp4a.40.34";
const refusesName = UserAgentInfo.chrome === true || UserAgentInfo.firefox === true;

/** Drops what can't be played here, and settles which levels and tracks are the default ones. */
export function filteringLevels(mediaLevels: MediaLevels, mixCodec = false): MediaLevels {
  for (const level of mediaLevels.levels) forgetRefusedName(level);
  mediaLevels.levels = mediaLevels.levels.filter(
    (level) => playsAudio(level) && playsVideo(level, mixCodec),
  );
  if (mediaLevels.audioTracks) {
    mediaLevels.audioTracks = mediaLevels.audioTracks.filter(playsAudio);
    for (const track of mediaLevels.audioTracks) forgetRefusedName(track);
  }
  return initLevelsDefault(mediaLevels);
}

function forgetRefusedName(level: Level): void {
  if (refusesName && level.audioCodec.includes(MP3_IN_MP4)) level.audioCodec = "";
}

function playsCodecString(codec: string, kind: "audio" | "video"): boolean {
  return MediaCapabilities.isMSEAvailable()
    ? MediaCapabilities.isMSECodecStrSupportedInMp4(codec, kind)
    : MediaCapabilities.isVideoCodecStrSupportedInMp4(codec, kind);
}

function playsAudio({ audioCodec }: Level): boolean {
  return audioCodec === "" || playsCodecString(audioCodec, "audio");
}

/** Common codecs on a desktop are not asked for: the answer would only cost levels that do play. */
function playsVideo(level: Level, mixCodec: boolean): boolean {
  const { mobile } = UserAgentInfo;
  const { videoCodec, vCodecType, qualityType, hdr = 0 } = level;
  if (!mixCodec && vCodecType !== CodecType.av1 && !mobile) return true;
  if (mobile && qualityType.toLowerCase().includes("4k")) return false;
  if (videoCodec) return playsCodecString(videoCodec, "video");
  if (vCodecType === CodecType.unknown) return true;
  const definition = MediaCapabilities.getPlayTestDefinition(level);
  return MediaCapabilities.isMSEAvailable()
    ? MediaCapabilities.isMSECodecSupported(vCodecType, definition, hdr > 0)
    : MediaCapabilities.isVideoCodecSupported(vCodecType, definition, hdr > 0);
}

function initLevelsDefault(mediaLevels: MediaLevels): MediaLevels {
  const { levels, audioTracks, subtitleTracks } = mediaLevels;
  const flagged = number(levels);
  const lowest = Math.min(...levels.map(({ bitrate }) => bitrate));
  const cheapest = levels.findIndex(({ bitrate }) => bitrate === lowest);
  mediaLevels.def = Math.max(0, flagged >= 0 ? flagged : cheapest);
  if (audioTracks?.length) mediaLevels.defAudio = Math.max(0, number(audioTracks));
  if (subtitleTracks?.length) {
    const flagged = number(subtitleTracks);
    mediaLevels.defSubtitle = flagged >= 0 ? flagged : (mediaLevels.defSubtitle ?? 0);
  }
  return mediaLevels;
}

/** Writes each one's position into it, and answers that of the last one flagged as the default. */
function number(levels: Level[]): number {
  for (const [index, level] of levels.entries()) level.index = index;
  return levels.findLastIndex((level) => level.default);
}
