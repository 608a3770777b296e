import { z } from "zod";
import type { FontStyleRecord } from "#app/contract";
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

/** One page of what fits a query, as the answer describes each item. */
function find<Item extends { words: string[] }, Described>(
  items: Item[],
  { query, page, per_page }: Query,
  describe: (item: Item, similarity: number) => Described,
) {
  const size = Math.min(mostItems, wholeNumber(per_page, "per_page"));
  const number = wholeNumber(page, "page");
  if (size === 0 || number === 0) throw malformed("page");
  const found = pageOf(search(items, optionalText(query, "query")), number, size);
  return { ...found, items: found.items.map((one) => describe(one.item, one.similarity)) };
}

export function materialOperations(
  objects: Objects,
  stock: Stock,
  fontStyles: OwnStyles<FontStyleRecord>,
): Handlers {
  /** Where the files of an item are, by what stands behind its id in their names. */
  const filesOf = (folder: string, id: string, origin: string, file: string, cover: string) => ({
    url: stock.addressOf(`${folder}/${id}${file}`, origin),
    cover_url: stock.addressOf(`${folder}/${id}${cover}`, origin),
  });

  return {
    async getMaterialDetail(call) {
      const key = text(call.sent.path, "path");
      const { path } = objects.fileOf(call.account().id, key);
      const { width, height } = await readMediaFacts(path);
      return { url: objects.addressOf(key, call.origin), width, height };
    },

    getBGM: ({ sent, origin }) =>
      find(music, sent, ({ id, name, duration }) => ({
        asset_id: id,
        name,
        url_path: stock.addressOf(`music/${id}.m4a`, origin),
        cover_url_path: stock.addressOf(`music/${id}.jpg`, origin),
        duration,
      })),
    searchSoundEffects: ({ sent, origin }) =>
      find(soundEffects, sent, ({ id, name, duration }) => ({
        asset_id: id,
        name,
        url_path: stock.addressOf(`sounds/${id}.m4a`, origin),
        duration,
      })),
    searchPhotos: ({ sent, origin }) =>
      find(photos, sent, ({ id, width, height }, similarity) => ({
        id,
        width,
        height,
        similarity,
        ...filesOf("photos", id, origin, ".jpg", "-small.jpg"),
      })),
    searchVideos: ({ sent, origin }) =>
      find(videos, sent, ({ id, width, height, duration }, similarity) => ({
        id,
        width,
        height,
        duration,
        similarity,
        ...filesOf("videos", id, origin, ".mp4", ".jpg"),
      })),
    searchEmojis: ({ sent, origin }) =>
      find(emojis, sent, ({ id }, similarity) => ({
        id,
        width: EMOJI_SIZE,
        height: EMOJI_SIZE,
        similarity,
        ...filesOf("emojis", id, origin, ".png", ".png"),
      })),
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
    },

    updateFontStyle(call) {
      if (!fontStyles.update(call.account().id, readStyles(call.sent.styles))) {
        throw new Refusal("NOT_FOUND", "The caption style does not exist", 404);
      }
    },

    deleteFontStyle(call) {
      const ids = list(call.sent.ids, "ids").map((id) => text(id, "ids"));
      fontStyles.delete(call.account().id, ids);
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
