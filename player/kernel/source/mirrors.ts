/** Streams that a manifest names once for each host that has them. */

import { hostOf } from "#player/base";
import type { PlaylistLevel } from "./level.ts";

/** What tells where a variant's tracks are, and not what it holds. */
const GROUPS = ["AUDIO", "SUBTITLES", "PATHWAY-ID"];

/** A variant, and the same one on other hosts. */
export interface MirroredVariant {
  level: PlaylistLevel;
  mirrors: PlaylistLevel[];
}

/** Makes one level of the variants that differ by nothing but their host. The others become its backup addresses. */
export function joinMirrors(variants: readonly PlaylistLevel[]): MirroredVariant[] {
  const joined: MirroredVariant[] = [];
  for (const variant of variants) {
    const same = joined.find(({ level }) => isMirror(level, variant));
    if (same) {
      same.mirrors.push(variant);
      same.level.url.push(variant.currentUrl);
    } else joined.push({ level: variant, mirrors: [] });
  }
  return joined;
}

/** The same for sound. The groups belong together as the variants that name them do. */
export function joinMirroredSound(
  tracks: readonly PlaylistLevel[],
  variants: readonly MirroredVariant[],
): PlaylistLevel[] {
  const used = new Set(variants.map(({ level }) => level.attrs?.AUDIO));
  const backups = new Set<PlaylistLevel>();
  for (const { level, mirrors } of variants) {
    for (const { attrs } of mirrors) {
      if (used.has(attrs?.AUDIO)) continue;
      for (const track of tracks.filter(({ groupId }) => groupId === level.attrs?.AUDIO)) {
        const backup = tracks.find(
          ({ groupId, name, lang }) =>
            groupId === attrs?.AUDIO && name === track.name && lang === track.lang,
        );
        if (!backup || backups.has(backup) || !track.hasSource || !backup.hasSource) continue;
        backups.add(backup);
        track.url.push(backup.currentUrl);
      }
    }
  }
  return tracks.filter((track) => !backups.has(track));
}

function isMirror(level: PlaylistLevel, other: PlaylistLevel): boolean {
  const hosts = level.url.map(hostOf);
  const isElsewhere = !hosts.includes(hostOf(other.currentUrl));
  return isElsewhere && level.bitrate > 0 && contentOf(level) === contentOf(other);
}

function contentOf({ attrs = {} }: PlaylistLevel): string {
  const content = Object.entries(attrs).filter(([name]) => !GROUPS.includes(name));
  return JSON.stringify(content.sort(([a], [b]) => (a < b ? -1 : 1)));
}
