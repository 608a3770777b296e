/** The kinds of material for words, and where each is searched for. */

import { searchEmojis, searchPhotos, searchSoundEffects, searchVideos } from "#app";
import type { MaterialPage, MaterialQuery } from "#app/contract";
import type { SourceText } from "#i18n";
import type {
  BrollTrackKind,
  BrollType,
  MaterialType,
} from "../transcript/model/broll-indicator.ts";

interface BrollTypeRecord {
  title: SourceText;
  placeholder: SourceText;
  search: (query: MaterialQuery) => Promise<MaterialPage<object>>;
  /** Most items of one answer. */
  pageSize: number;
  /** Whether nothing is found without a text. */
  needsQuery: boolean;
  mediaType: MaterialType;
  /** The tracks that get its clips. */
  trackType: BrollTrackKind;
}

export const BrollTypeConfig = {
  audio: {
    title: "Sound Effect",
    placeholder: "Search for sound effect",
    search: searchSoundEffects,
    pageSize: 20,
    needsQuery: false,
    mediaType: "MATERIAL_TYPE_AUDIO",
    trackType: "audio",
  },
  photo: {
    title: "Photo",
    placeholder: "Search for photo",
    search: searchPhotos,
    pageSize: 20,
    needsQuery: true,
    mediaType: "MATERIAL_TYPE_IMAGE",
    trackType: "video",
  },
  video: {
    title: "B-roll",
    placeholder: "Search for video",
    search: searchVideos,
    pageSize: 20,
    needsQuery: true,
    mediaType: "MATERIAL_TYPE_VIDEO",
    trackType: "video",
  },
  emoji: {
    title: "Emoji",
    placeholder: "Search for emoji",
    search: searchEmojis,
    pageSize: 50,
    needsQuery: false,
    mediaType: "MATERIAL_TYPE_IMAGE",
    trackType: "sticker",
  },
} satisfies Record<BrollType, BrollTypeRecord>;

/** Material that is seen. */
export type VisualType = Exclude<BrollType, "audio">;
