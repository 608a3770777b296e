import { z } from "zod";
import type { FontStyleRecord, SoundItem, VisualItem } from "#app/contract";
import { Refusal } from "../http/refusal.ts";
import { readMediaFacts } from "../media/media-facts.ts";
import type { Objects } from "../object-storage/objects.ts";
import { list, malformed, optionalText, text, wholeNumber } from "../operations/arguments.ts";
import type { Handlers } from "../operations/handler.ts";
import type { OwnStyles } from "../records/own-styles.ts";
import { builtInStyles } from "./built-in-styles.ts";
import { fontStyle } from "./font-styles.ts";
import { pageOf, search } from "./search.ts";
import { fonts } from "./stock/fonts.ts";
import { music } from "./stock/music.ts";
import { EMOJI_SIZE } from "./stock/pictures.ts";
import { soundEffects } from "./stock/sound-effects.ts";
import type { Stock } from "./stock/stock.ts";
import { emojis, photos, videos } from "./stock/stock-files.ts";

const mostItems = 100;

interface Query {
  query?: unknown;
  page?: unknown;
  per_page?: unknown;
}

/** One page of what fits a query. */
function find<Item extends { words: string[] }>(items: Item[], { query, page, per_page }: Query) {
  const size = Math.min(mostItems, wholeNumber(per_page, "per_page"));
  const number = wholeNumber(page, "page");
  if (size === 0 || number === 0) throw malformed("page");
  return pageOf(search(items, optionalText(query, "query")), number, size);
}

export function materialOperations(
  objects: Objects,
  stock: Stock,
  fontStyles: OwnStyles<FontStyleRecord>,
): Handlers {
  const visual = (origin: string, file: string, cover: string) => ({
    url: stock.addressOf(file, origin),
    cover_url: stock.addressOf(cover, origin),
  });

  return {
    async getMaterialDetail(call) {
      const key = text(call.sent.path, "path");
      const { path } = objects.fileOf(call.account().id, key);
      const { width, height } = await readMediaFacts(path);
      return { url: objects.addressOf(key, call.origin), width, height };
    },

    getBGM(call) {
      const { items, next_page } = find(music, call.sent);
      const describe = ({ id, name, duration }: (typeof music)[number]): SoundItem => ({
        asset_id: id,
        name,
        url_path: stock.addressOf(`music/${id}.m4a`, call.origin),
        cover_url_path: stock.addressOf(`music/${id}.jpg`, call.origin),
        duration,
      });
      return { items: items.map(({ item }) => describe(item)), next_page };
    },

    searchSoundEffects(call) {
      const { items, next_page } = find(soundEffects, call.sent);
      const audios = items.map(({ item: { id, name, duration } }) => ({
        asset_id: id,
        name,
        url_path: stock.addressOf(`sounds/${id}.m4a`, call.origin),
        duration,
      }));
      return { audios, next_page };
    },

    searchPhotos(call) {
      const { items, next_page } = find(photos, call.sent);
      const found = items.map(
        ({ item: { id, width, height }, similarity }): VisualItem => ({
          id,
          width,
          height,
          similarity,
          ...visual(call.origin, `photos/${id}.jpg`, `photos/${id}-small.jpg`),
        }),
      );
      return { photos: found, next_page };
    },

    searchVideos(call) {
      const { items, next_page } = find(videos, call.sent);
      const found = items.map(
        ({ item: { id, width, height, duration }, similarity }): VisualItem => ({
          id,
          width,
          height,
          duration,
          similarity,
          ...visual(call.origin, `videos/${id}.mp4`, `videos/${id}.jpg`),
        }),
      );
      return { videos: found, next_page };
    },

    searchEmojis(call) {
      const { items, next_page } = find(emojis, call.sent);
      const found = items.map(
        ({ item: { id }, similarity }): VisualItem => ({
          id,
          width: EMOJI_SIZE,
          height: EMOJI_SIZE,
          similarity,
          ...visual(call.origin, `emojis/${id}.png`, `emojis/${id}.png`),
        }),
      );
      return { emojis: found, next_page };
    },

    getFontList(call) {
      return fonts.map((font) => {
        const path = `fonts/${font.id}.woff2`;
        return { ...font, path, url: stock.addressOf(path, call.origin) };
      });
    },

    getFontStyleList: (call) => ({
      fixed: builtInStyles,
      custom: fontStyles.of(call.account().id),
    }),

    addFontStyle(call) {
      fontStyles.add(call.account().id, readStyles(call.sent.styles));
      return undefined;
    },

    updateFontStyle(call) {
      if (!fontStyles.update(call.account().id, readStyles(call.sent.styles))) {
        throw new Refusal("NOT_FOUND", "The caption style does not exist", 404);
      }
      return undefined;
    },

    deleteFontStyle(call) {
      const ids = list(call.sent.ids, "ids").map((id) => text(id, "ids"));
      fontStyles.delete(call.account().id, ids);
      return undefined;
    },

    /** Moving texts would need an engine that draws them. */
    getFlowerList: () => ({
      static: builtInStyles.map((style) => ({ ...style, id: String(style.id), icon: "", url: "" })),
      dynamic: [],
    }),
  };
}

function readStyles(value: unknown) {
  const { data } = z.array(fontStyle).min(1).safeParse(value);
  if (!data) throw malformed("styles");
  return data;
}
