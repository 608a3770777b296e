import { z } from "zod";
import type { FontStyleRecord } from "#app/contract";
import { Refusal } from "../http/refusal.ts";
import { readMediaFacts } from "../media/media-facts.ts";
import type { Objects } from "../object-storage/objects.ts";
import { type Handlers, taking, text, wholeNumber } from "../operations/handler.ts";
import type { OwnStyles } from "../records/own-styles.ts";
import { builtInStyles } from "./built-in-styles.ts";
import { fontStyle } from "./font-styles.ts";
import { pageOf, searchOrOffer, searchSounds } from "./search.ts";
import { fonts } from "./stock/fonts.ts";
import { music } from "./stock/music.ts";
import { EMOJI_SIZE } from "./stock/pictures.ts";
import { soundEffects } from "./stock/sound-effects.ts";
import type { Stock } from "./stock/stock.ts";
import { emojis, photos, videos } from "./stock/stock-files.ts";

const MOST_ITEMS = 100;
/** So many films or tunes are made while the user looks at the list that they begin: each takes a second. */
const MADE_AHEAD = 6;

const size = wholeNumber.refine((number) => number > 0);
const queryForm = z.object({ query: z.string().default(""), page: size, per_page: size });
const stylesForm = z.object({ styles: z.array(fontStyle).min(1) });

/** One page of what a search for a query finds or else offers, as the answer describes each item. */
function find<Item extends { words: string[] }, Described>(
  items: Item[],
  { query, page, per_page }: z.infer<typeof queryForm>,
  describe: (item: Item) => Described,
  searchIn = searchOrOffer<Item>,
) {
  const found = pageOf(searchIn(items, query), page, Math.min(MOST_ITEMS, per_page));
  return {
    ...found,
    items: found.items.map(({ item, similarity }) => ({ ...describe(item), similarity })),
  };
}

export function materialOperations(
  objects: Objects,
  stock: Stock,
  fontStyles: OwnStyles<FontStyleRecord>,
) {
  /** Where the files of an item are, by what stands behind its id in their names. */
  const filesOf = (folder: string, id: string, origin: string, file: string, cover: string) => ({
    url: stock.addressOf(`${folder}/${id}${file}`, origin),
    cover_url: stock.addressOf(`${folder}/${id}${cover}`, origin),
  });

  /** @param names of the files that the page of a list offers */
  const makeFirst = ({ page }: z.infer<typeof queryForm>, names: string[]) => {
    if (page === 1) stock.makeAhead(names.slice(0, MADE_AHEAD));
  };

  return {
    getMaterialDetail: taking(z.object({ path: text }), async ({ path: key }, call) => {
      const { path } = objects.fileOf(call.account().id, key);
      const { width, height } = await readMediaFacts(path);
      return { url: objects.addressOf(key, call.origin), width, height };
    }),

    getBGM: taking(queryForm, (sent, { origin }) => {
      const found = find(
        music,
        sent,
        ({ id, name, duration }) => ({
          asset_id: id,
          name,
          url_path: stock.addressOf(`music/${id}.m4a`, origin),
          cover_url_path: stock.addressOf(`music/${id}.jpg`, origin),
          duration,
        }),
        searchSounds,
      );
      makeFirst(
        sent,
        found.items.map((item) => `music/${item.asset_id}.m4a`),
      );
      return found;
    }),
    searchSoundEffects: taking(queryForm, (sent, { origin }) =>
      find(
        soundEffects,
        sent,
        ({ id, name, duration }) => ({
          asset_id: id,
          name,
          url_path: stock.addressOf(`sounds/${id}.m4a`, origin),
          duration,
        }),
        searchSounds,
      ),
    ),
    searchPhotos: taking(queryForm, (sent, { origin }) =>
      find(photos, sent, ({ id, width, height }) => ({
        id,
        width,
        height,
        ...filesOf("photos", id, origin, ".jpg", "-small.jpg"),
      })),
    ),
    searchVideos: taking(queryForm, (sent, { origin }) => {
      const found = find(videos, sent, ({ id, width, height, duration }) => ({
        id,
        width,
        height,
        duration,
        ...filesOf("videos", id, origin, ".mp4", ".jpg"),
      }));
      makeFirst(
        sent,
        found.items.map(({ id }) => `videos/${id}.mp4`),
      );
      return found;
    }),
    searchEmojis: taking(queryForm, (sent, { origin }) =>
      find(emojis, sent, ({ id }) => ({
        id,
        width: EMOJI_SIZE,
        height: EMOJI_SIZE,
        ...filesOf("emojis", id, origin, ".png", ".png"),
      })),
    ),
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

    addFontStyle: taking(stylesForm, ({ styles }, call) => {
      fontStyles.add(call.account().id, styles);
    }),

    updateFontStyle: taking(stylesForm, ({ styles }, call) => {
      if (!fontStyles.update(call.account().id, styles)) {
        throw new Refusal("NOT_FOUND", "The caption style does not exist", 404);
      }
    }),

    deleteFontStyle: taking(z.object({ ids: z.array(text) }), ({ ids }, call) => {
      fontStyles.delete(call.account().id, ids);
    }),

    /** Moving texts would need an engine that draws them. */
    getFlowerList: () => ({
      static: builtInStyles.map((style) => ({ ...style, id: String(style.id), icon: "", url: "" })),
      dynamic: [],
    }),
  } satisfies Partial<Handlers>;
}
