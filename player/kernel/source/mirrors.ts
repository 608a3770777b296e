/** Streams that a manifest names once for each host that has them. */

import { hostOf } from "#player/base";
import type { PlaylistLevel } from "./level.ts";

/** Each host has groups of its own: what counts is whether a variant has any. */
const GROUPS = ["AUDIO", "SUBTITLES"] as const;
type TrackType = (typeof GROUPS)[number];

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

/** The same for the variants' sound or subtitles. */
export function joinMirroredTracks(
  type: TrackType,
  tracks: readonly PlaylistLevel[],
  variants: readonly MirroredVariant[],
): PlaylistLevel[] {
  const backups = new Set<PlaylistLevel>();
  for (const [mirror, group] of mirroredGroups(type, variants)) {
    const renditions = tracks.filter(({ groupId, hasSource }) => groupId === group && hasSource);
    for (const { name, lang, url } of renditions) {
      const backup = tracks.find(
        (track) => track.groupId === mirror && track.name === name && track.lang === lang,
      );
      if (!backup?.hasSource) continue;
      url.push(backup.currentUrl);
      backups.add(backup);
    }
  }
  return tracks.filter((track) => !backups.has(track));
}

/** The groups that only mirrors name, each with that of their level. */
function mirroredGroups(
  type: TrackType,
  variants: readonly MirroredVariant[],
): Map<string, string> {
  const groups = new Map<string, string>();
  for (const { level, mirrors } of variants) {
    const group = level.attrs?.[type];
    for (const { attrs } of mirrors) if (attrs?.[type] && group) groups.set(attrs[type], group);
  }
  for (const { level } of variants) groups.delete(level.attrs?.[type] ?? "");
  return groups;
}

function isMirror(level: PlaylistLevel, other: PlaylistLevel): boolean {
  const hosts = level.url.map(hostOf);
  const isElsewhere = !hosts.includes(hostOf(other.currentUrl));
  return isElsewhere && level.bitrate > 0 && contentOf(level) === contentOf(other);
}

function contentOf({ attrs = {} }: PlaylistLevel): string {
  const content = Object.entries(attrs)
    .filter(([name]) => name !== "PATHWAY-ID")
    .map(([name, value]) => (GROUPS.some((type) => type === name) ? name : `${name}=${value}`));
  return JSON.stringify(content.sort());
}
