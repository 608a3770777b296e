/*
 * Recognises a manifest by its nested list of representations and turns each entry into a playlist
 * level. The guard has to pass first, because the parser reads the nested list without checking
 * it. Each entry is handled on its own; the levels share no state.
 */
import { isRecord } from "#player/base";
import { resolveAddress } from "./addresses.ts";
import { splitCodecs } from "./codecs.ts";
import { isListOf, type JsonObject, numberOf, textOf, textsOf } from "./fields.ts";
import { PlaylistLevel } from "./level.ts";
import type { MediaLevels } from "./media-desc.ts";

/** The older manifest of the publishing service: one playlist for each quality. */
export interface ManifestV1 {
  adaptationSet: { representation: JsonObject[] };
}

export function isManifestV1(source: JsonObject): source is JsonObject & ManifestV1 {
  const { adaptationSet } = source;
  return (
    isRecord(adaptationSet) &&
    isListOf(adaptationSet.representation, ({ url, bandwidth }) => url && bandwidth)
  );
}

/**
 * The default index is 0 whatever the entries say; `defaultSelect` is merely noted on its own
 * level.
 */
export function parseManifestV1({ adaptationSet }: ManifestV1): MediaLevels {
  return { levels: adaptationSet.representation.map(toLevel), def: 0 };
}

function toLevel(representation: JsonObject): PlaylistLevel {
  const { baseUrl, bandwidth, width, height, m3u8, m3u8Slice } = representation;
  const url = textOf(representation.url);
  const level = new PlaylistLevel(baseUrl ? resolveAddress(textOf(baseUrl), url) : url);
  // Backups go behind the main address and, unlike it, are not resolved against `baseUrl`.
  level.url.push(...textsOf(representation.backupUrl));
  // From bit/s to whole kbit/s: 2,500,999 becomes 2500.
  level.maxBitrate = Math.trunc(numberOf(bandwidth) / 1000);
  level.bitrate = level.maxBitrate;
  level.qualityType = textOf(representation.qualityType);
  level.qualityLabel = textOf(representation.qualityLabel);
  if (width && height) {
    level.width = numberOf(width);
    level.height = numberOf(height);
  }
  splitCodecs(textOf(representation.codecs), level);
  // Its publishers name codecs of the sound that the stream doesn't have.
  level.audioCodec = "";
  level.m3u8Slice = textOf(m3u8) || textOf(m3u8Slice) || undefined;
  level.totalduration = numberOf(representation.duration);
  level.default = Boolean(representation.defaultSelect);
  return level;
}
