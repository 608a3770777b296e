import type { Logger } from "#logging";
import type { StreamType } from "#player/base";
import type { PlaylistLevel } from "./level.ts";

export interface AudioGroup {
  id: string | number;
  codec: string;
}

/** One level for each variant. */
export declare function parseMasterPlaylist(text: string, baseUrl: string): PlaylistLevel[];

/** One track for each rendition of that kind. */
export declare function parseMasterPlaylistMedia(
  text: string,
  baseUrl: string,
  type: "AUDIO" | "SUBTITLES",
  audioGroups?: AudioGroup[],
): PlaylistLevel[];

export declare function parseLevelPlaylist(
  logger: Logger,
  text: string,
  baseUrl: string,
  levelId: number,
  type?: StreamType,
  urlId?: number,
  startSN?: number,
): PlaylistLevel;

/** Parses the playlist that a level brought along, once; nothing when there is none, or it is empty. */
export declare function parseLevelSlice(
  logger: Logger,
  level: PlaylistLevel,
  type: StreamType,
): PlaylistLevel | undefined;
