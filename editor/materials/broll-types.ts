/** The kinds of material for words, and where each is searched for. */

import { searchEmojis, searchPhotos, searchSoundEffects, searchVideos } from "#app";
import type { MaterialQuery } from "#app/contract";
import type {
  BrollTrackKind,
  BrollType,
  MaterialType,
} from "../transcript/model/broll-indicator.ts";

interface BrollTypeRecord {
  title: string;
  placeholder: string;
  search: (query: MaterialQuery) => Promise<{ items: object[]; next_page?: number | string }>;
  /** Most items of one answer. */
  pageSize: number;
  mediaType: MaterialType;
  /** The tracks that get its clips. */
  trackType: BrollTrackKind;
}

export const BrollTypeConfig = {
  audio: {
    title: "Sound Effect",
    placeholder: "Search for sound effect",
    async search(query) {
      const { audios: items, next_page } = await searchSoundEffects(query);
      return { items, next_page };
    },
    pageSize: 20,
    mediaType: "MATERIAL_TYPE_AUDIO",
    trackType: "audio",
  },
  photo: {
    title: "Photo",
    placeholder: "Search for photo",
    async search(query) {
      const { photos: items, next_page } = await searchPhotos(query);
      return { items, next_page };
    },
    pageSize: 20,
    mediaType: "MATERIAL_TYPE_IMAGE",
    trackType: "video",
  },
  video: {
    title: "B-roll",
    placeholder: "Search for video",
    async search(query) {
      const { videos: items, next_page } = await searchVideos(query);
      return { items, next_page };
    },
    pageSize: 20,
    mediaType: "MATERIAL_TYPE_VIDEO",
    trackType: "video",
  },
  emoji: {
    title: "Emoji",
    placeholder: "Search for emoji",
    async search(query) {
      const { emojis: items, next_page } = await searchEmojis(query);
      return { items, next_page };
    },
    pageSize: 50,
    mediaType: "MATERIAL_TYPE_IMAGE",
    trackType: "sticker",
  },
} satisfies Record<BrollType, BrollTypeRecord>;

/** Material that is seen. */
export type VisualType = Exclude<BrollType, "audio">;
