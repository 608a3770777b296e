/*
 * Holds a few finished briefs in three languages and shapes them into filled-in script forms.
 * Choices such as style and format are shared by the languages of an example, and so are its
 * materials, while the texts differ. describeExamples puts both together for each locale and turns
 * the names of materials into assets with addresses, for which it needs the stock and the origin.
 */
import { extname } from "node:path";
import type { ScriptConfigExample } from "#app/contract";
import { STOCK_PATH, type Stock } from "../materials/stock/stock.ts";

/**
 * These fields go into the finished form under the names they have here, so renaming one changes
 * what the page receives.
 */
interface Brief {
  subject: string;
  details: string;
  /**
   * The wording is that of the groups in audiences.ts, in the language of the brief.
   */
  target_audience: string[];
}

/**
 * Leaves out what is worked out later: the assets come from the materials, the language from the
 * locale, and the fields of a brief from the chosen text. What remains of the contract has to be
 * given in each example.
 */
interface Example extends Omit<ScriptConfigExample, "assets" | "language" | keyof Brief> {
  /** Of the stock. */
  materials: string[];
  /** By the locales of the application. */
  briefs: { en: Brief; zh: Brief; "pt-BR": Brief };
}

/**
 * Spread first into each example, so that a field written after it would win.
 */
const usual = { duration: 30, use_intelligent_pack: false };

/**
 * The order here is the order in the answer, for each locale alike. Materials are names within the
 * stock, with their folder, and keep their order as assets. The numbered points of the details are
 * parted by line breaks inside a single string.
 */
const examples: Example[] = [
  {
    ...usual,
    style_id: "auto",
    aspect_ratio: "9:16",
    materials: [
      "videos/lake-day.mp4",
      "videos/forest-day.mp4",
      "videos/lake-evening.mp4",
      "photos/lake-evening.jpg",
    ],
    briefs: {
      en: {
        subject: "Lakeside Cabins",
        details:
          "1. Twelve wooden cabins stand right on the shore of a quiet lake.\n2. Each has a wood stove, a terrace and its own rowing boat.\n3. The forest with its marked paths begins behind the door.\n4. Book two nights by the end of May and get the third one free.",
        target_audience: ["couples", "young families"],
      },
      zh: {
        subject: "湖畔木屋",
        details:
          "1. 十二座木屋紧邻宁静的湖岸。\n2. 每座都有柴炉、露台和自己的小船。\n3. 推开门就是带路标的森林小径。\n4. 五月底前预订两晚，第三晚免费。",
        target_audience: ["情侣", "年轻家庭"],
      },
      "pt-BR": {
        subject: "Cabanas do Lago",
        details:
          "1. Doze cabanas de madeira ficam bem na margem de um lago tranquilo.\n2. Cada uma tem fogão a lenha, varanda e um barco a remo próprio.\n3. A floresta, com trilhas sinalizadas, começa atrás da porta.\n4. Reserve duas noites até o fim de maio e ganhe a terceira.",
        target_audience: ["casais", "famílias jovens"],
      },
    },
  },
  {
    ...usual,
    style_id: "story",
    aspect_ratio: "16:9",
    materials: [
      "videos/city-day.mp4",
      "videos/harbour-day.mp4",
      "videos/city-evening.mp4",
      "photos/harbour-night.jpg",
    ],
    briefs: {
      en: {
        subject: "Night Walk",
        details:
          "1. A guide leads ten people at most through the old town and the harbour.\n2. The tour takes ninety minutes and starts every evening at seven.\n3. A warm drink on the pier is part of it.\n4. Tickets cost eighteen dollars and can be changed until noon.",
        target_audience: ["office workers", "weekend travellers"],
      },
      zh: {
        subject: "夜行城市漫步",
        details:
          "1. 导游带领最多十人走过老城和港口。\n2. 全程九十分钟，每晚七点出发。\n3. 还包括码头上的一杯热饮。\n4. 票价一百二十元，中午前可改期。",
        target_audience: ["上班族", "周末出游的人"],
      },
      "pt-BR": {
        subject: "Passeio Noturno",
        details:
          "1. Um guia leva no máximo dez pessoas pela cidade antiga e pelo porto.\n2. O passeio dura noventa minutos e começa todas as noites às sete.\n3. Uma bebida quente no píer está incluída.\n4. O ingresso custa noventa reais e pode ser trocado até o meio-dia.",
        target_audience: ["quem trabalha em escritório", "quem viaja no fim de semana"],
      },
    },
  },
  {
    ...usual,
    style_id: "question",
    aspect_ratio: "1:1",
    materials: [
      "videos/mountains-day.mp4",
      "videos/winter-day.mp4",
      "photos/winter-morning.jpg",
      "videos/mountains-evening.mp4",
    ],
    briefs: {
      en: {
        subject: "Summit winter boots",
        details:
          "1. The boots keep you warm down to minus twenty degrees.\n2. Their soles hold on ice and on wet rock.\n3. A pair weighs less than a bottle of water.\n4. They come in six colours, with a new pair for free if they leak within two years.",
        target_audience: ["hikers"],
      },
      zh: {
        subject: "巅峰冬靴",
        details:
          "1. 零下二十度依然保暖。\n2. 鞋底在冰面和湿岩上都能抓牢。\n3. 一双比一瓶水还轻。\n4. 共有六种颜色，两年内漏水免费换新。",
        target_audience: ["徒步爱好者"],
      },
      "pt-BR": {
        subject: "Botas de inverno Cume",
        details:
          "1. As botas aquecem até vinte graus negativos.\n2. As solas seguram no gelo e na pedra molhada.\n3. O par pesa menos que uma garrafa de água.\n4. São seis cores, e um par novo de graça se entrar água em dois anos.",
        target_audience: ["quem faz trilhas"],
      },
    },
  },
];
/**
 * The form's language isn't the same as the locale of the page: "pt-BR" becomes "pt", which is
 * also the key that audiences.ts uses for Portuguese.
 */
const languages = { en: "en", zh: "zh", "pt-BR": "pt" };

/** Filled-in forms with materials, by the locales of the application. */
export function describeExamples(
  stock: Stock,
  origin: string,
): Record<string, ScriptConfigExample[]> {
  // For "videos/lake-day.mp4" the type is "video" and the name shown is "lake-day.mp4". Whatever
  // doesn't end in .mp4 counts as an image, so a sound or a film of another kind would need a case
  // of its own.
  const assetOf = (name: string) => ({
    // The path by which the makers of films find a file of the stock.
    key: `/${STOCK_PATH}/${name}`,
    url: stock.addressOf(name, origin),
    type: extname(name) === ".mp4" ? "video" : "image",
    name: name.replace(/^.*\//, ""),
  });
  // Taking briefs and materials out of the example keeps them from the result, which then holds
  // the shared choices, the one brief of this locale and the assets. For "zh" the first example
  // becomes a form with the subject 湖畔木屋, the language "zh" and four assets.
  const inLocale = (locale: keyof Example["briefs"]) =>
    examples.map(({ briefs, materials, ...choices }) => ({
      ...choices,
      ...briefs[locale],
      language: languages[locale],
      assets: materials.map(assetOf),
    }));
  // The outer keys are locales, so the Portuguese forms stand under "pt-BR" although each says
  // "pt" inside. A further locale needs a brief in each example, an entry in languages and a key
  // here.
  return { en: inLocale("en"), zh: inLocale("zh"), "pt-BR": inLocale("pt-BR") };
}
