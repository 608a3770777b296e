/*
 * Recognises two kinds of FLV manifest in JSON and turns them into levels for the player. Each
 * parser relies on its test having passed first, because the test makes sure of a non-empty list
 * with the required fields. Numbers and texts are read through `numberOf` and `textOf`, so odd
 * values become 0 or empty text. A live manifest gives one level for each quality, a recorded one
 * a single level with its fragments end to end on one timeline.
 */
import { isRecord, SrcType, StreamType } from "#player/base";
import { isListOf, type JsonObject, numberOf, textOf } from "./fields.ts";
import { Fragment } from "./fragment.ts";
import { Level, PlaylistLevel } from "./level.ts";
import type { MediaLevels } from "./media-desc.ts";

/** The qualities of a live FLV stream; the kernel changes between them at key frames. */
export interface FlvAbrManifest {
  adaptationSet: { representation: JsonObject[] };
}

/** A recorded stream that was cut into FLV files. */
export interface FlvMultipartManifest {
  segments: JsonObject[];
}

export function isFlvAbrManifest(source: JsonObject): source is JsonObject & FlvAbrManifest {
  const { adaptationSet } = source;
  // A bitrate of 0 passes, but a missing one rejects the whole manifest.
  return (
    Object.hasOwn(source, "version") &&
    isRecord(adaptationSet) &&
    isListOf(
      adaptationSet.representation,
      ({ url, bitrate, qualityType }) => url && (bitrate || bitrate === 0) && qualityType,
    )
  );
}

export function parseFlvAbrManifest({
  adaptationSet,
}: FlvAbrManifest): MediaLevels & { srcType: SrcType } {
  const levels = adaptationSet.representation.map((representation, index) => {
    const level = new Level(textOf(representation.url));
    level.id = numberOf(representation.id ?? index);
    level.index = index;
    level.maxBitrate = numberOf(representation.bitrate);
    // Without a usable average the maximum stands in: a `bitrate` of 2000 alone sets both to 2000.
    level.bitrate = numberOf(representation.averageBitrate) || level.maxBitrate;
    level.qualityType = textOf(representation.qualityType);
    level.qualityLabel = textOf(representation.name);
    level.codec = textOf(representation.codec);
    level.hidden = Boolean(representation.hidden);
    // Some services don't tell the bitrates, without which levels can't be compared.
    level.enableAdaptive = level.bitrate > 0 && Boolean(representation.enableAdaptive ?? true);
    level.default = Boolean(representation.defaultSelect);
    return level;
  });
  // With nothing flagged, `findIndex` gives -1, which becomes 0, the first level.
  const def = Math.max(
    0,
    levels.findIndex((level) => level.default),
  );
  return { levels, def, srcType: SrcType.VESK_FLV_ABR };
}

export function isFlvMultipartManifest(
  source: JsonObject,
): source is JsonObject & FlvMultipartManifest {
  return isListOf(source.segments, ({ url, duration, time }) => url && duration && time);
}

export function parseFlvMultipartManifest(
  source: FlvMultipartManifest & JsonObject,
  baseUrl = "",
): MediaLevels {
  const { segments, withCredentials, hasVideo = true, hasAudio = true } = source;
  const level = new PlaylistLevel("");
  let time = 0;
  let discontinuities = 0;
  level.fragments = segments.map((segment, index) => {
    const fragment = new Fragment();
    fragment.sn = index;
    fragment.start = time;
    // The manifest counts in milliseconds: durations of 4000 and 6000 give starts of 0 and 4 and a
    // total of 10 seconds.
    fragment.duration = numberOf(segment.duration) / 1000;
    fragment.programDateTime = numberOf(segment.startUtcTime) || null;
    fragment.baseurl = baseUrl;
    fragment.relurl = textOf(segment.url);
    // A new `periodId` marks a break, so periods a, a, b give `cc` 0, 0, 1.
    if (index > 0 && segment.periodId !== segments[index - 1]?.periodId) {
      discontinuities++;
      fragment.tagList.push(["DIS"]);
    }
    fragment.cc = discontinuities;
    time += fragment.duration;
    return fragment;
  });
  const bytes = segments.reduce((sum, { filesize }) => sum + numberOf(filesize), 0);
  // In units of 1024 bits per second: 1280000 bytes over 10 seconds give 1000. A total time of 0
  // would divide by zero.
  level.bitrate = time > 0 ? (8 * bytes) / 1024 / time : 0;
  level.live = false;
  level.type = StreamType.MAIN;
  level.endSN = segments.length - 1;
  level.totalduration = time;
  level.targetduration = Math.max(...level.fragments.map(({ duration = 0 }) => duration));
  level.averagetargetduration = time / segments.length;
  return {
    levels: [level],
    def: 0,
    withCredentials: Boolean(withCredentials),
    hasVideo: Boolean(hasVideo),
    hasAudio: Boolean(hasAudio),
  };
}
