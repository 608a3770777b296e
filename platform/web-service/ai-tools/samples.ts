import { writeFile } from "node:fs/promises";
import type { Canvas } from "@napi-rs/canvas";
import type {
  AiToolsResources,
  AiToolsTaskRequest,
  BackgroundParameters,
  ImageParameters,
  TryOnParameters,
} from "#app/contract";
import { type MakeFile, STOCK_PATH, type Stock } from "../materials/stock/stock.ts";
import { loadImage } from "../media/canvas.ts";
import { frames } from "../pictures/compose.ts";
import { paintStudio } from "../pictures/grounds.ts";
import { encodePicture, shrink } from "./encode-picture.ts";
import { makePictures } from "./make-pictures.ts";
import { paintMask, paintModel, paintProduct } from "./sample-pictures.ts";

/** The key by which jobs find a file of the stock. */
const keyOf = (name: string) => `/${STOCK_PATH}/${name}`;
const nameOf = (key: string) => key.slice(keyOf("").length);
const own = (name: string) => `ai-tools/${name}`;

/** What forms may be filled from, by the names in the stock. */
const pictures = {
  [own("perfume.jpg")]: () => paintProduct("perfume"),
  [own("mug.jpg")]: () => paintProduct("mug"),
  [own("handbag.jpg")]: () => paintProduct("handbag"),
  [own("earring.jpg")]: () => paintProduct("earring"),
  [own("shirt.jpg")]: () => paintProduct("shirt"),
  [own("portrait.jpg")]: () => paintModel("portrait"),
  [own("figure.jpg")]: () => paintModel("figure"),
  [own("ears.png")]: () =>
    paintMask([
      [25, 62, 5],
      [75, 62, 5],
    ]),
};
const picture = (name: string) => keyOf(own(name));

/** Backgrounds by category; all names are texts of the catalogue. */
const landscapes = [
  {
    category: "Nature",
    items: {
      "mountains-day": "Mountains",
      "meadow-day": "Meadow",
      "forest-morning": "Forest",
      "lake-evening": "Lake",
      "desert-evening": "Desert",
      "winter-day": "Winter",
    },
  },
  {
    category: "Seaside",
    items: { "beach-day": "Beach", "beach-evening": "Sunset", "harbour-morning": "Harbour" },
  },
  {
    category: "City",
    items: { "city-day": "Skyline", "city-night": "Night", "lights-evening": "Lights" },
  },
];
const studios = ["Red", "Yellow", "Green", "Blue", "Purple", "Pink"];
const studioFile = (colour: string) => own(`studio-${colour.toLowerCase()}.jpg`);
const landscapeFile = (id: string) => `photos/${id}.jpg`;

const tryOns: { id: string; type: string; params: TryOnParameters }[] = [
  {
    id: "earrings",
    type: "jewelry",
    params: {
      product_image: picture("earring.jpg"),
      model_image: picture("portrait.jpg"),
      mask_image: picture("ears.png"),
    },
  },
  {
    id: "bag",
    type: "bags",
    params: {
      product_image: picture("handbag.jpg"),
      model_image: picture("figure.jpg"),
      product_ratio: "1:1",
    },
  },
  {
    id: "clothes",
    type: "clothes",
    params: {
      product_image: picture("shirt.jpg"),
      model_image: picture("figure.jpg"),
      product_ratio: "1:1",
    },
  },
];
const backgrounds: { id: string; background: string; params: BackgroundParameters }[] = [
  { product: "perfume.jpg", background: "meadow-day", product_ratio: "1:1" },
  { product: "mug.jpg", background: "mountains-day", product_ratio: "16:9" },
  { product: "handbag.jpg", background: "city-night", product_ratio: "9:16" },
].map(({ product, background, product_ratio }) => ({
  id: `on-${background}`,
  background,
  params: {
    product_image: picture(product),
    background_image: keyOf(landscapeFile(background)),
    product_ratio,
  },
}));
const mattings = ["perfume", "mug", "handbag"].map((name) => ({
  id: `cut-${name}`,
  params: { image: picture(`${name}.jpg`) },
}));
/** The prompts are texts of the catalogue, and the pictures are upright as the page shows them. */
const posters: { id: string; params: ImageParameters }[] = [
  {
    id: "poster-coffee",
    params: {
      prompt: "Good morning! Fresh coffee in the mountains",
      image1: picture("mug.jpg"),
      product_ratio: "9:16",
      batch_cnt: "1",
    },
  },
  {
    id: "poster-summer",
    params: { prompt: "Summer holidays at the beach", product_ratio: "9:16", batch_cnt: "1" },
  },
  {
    id: "poster-flowers",
    params: {
      prompt: "A scent like a meadow full of flowers",
      image1: picture("perfume.jpg"),
      product_ratio: "9:16",
      batch_cnt: "1",
    },
  },
];

const resultFile = (id: string) => own(`${id}-result.${id.startsWith("cut-") ? "png" : "jpg"}`);
const tasks: [id: string, task: AiToolsTaskRequest][] = [
  ...tryOns.map(({ id, params }): [string, AiToolsTaskRequest] => [
    id,
    { title: id, lumora_tool_type: "jewelry_model", params },
  ]),
  ...backgrounds.map(({ id, params }): [string, AiToolsTaskRequest] => [
    id,
    { title: id, lumora_tool_type: "replace_background", params },
  ]),
  ...mattings.map(({ id, params }): [string, AiToolsTaskRequest] => [
    id,
    { title: id, lumora_tool_type: "image_matting", params },
  ]),
  ...posters.map(({ id, params }): [string, AiToolsTaskRequest] => [
    id,
    { title: id, lumora_tool_type: "flux2_ai_image", params },
  ]),
];

/** Longest side of a sample's result. */
const RESULT_SIDE = 640;

const write = async (path: string, canvas: Canvas) =>
  writeFile(path, await encodePicture(canvas, path.endsWith(".png") ? "png" : "jpg"));

/** The samples as files of the stock. Their results are made as the tools make them. */
export const aiToolFiles: ReadonlyMap<string, MakeFile> = new Map<string, MakeFile>([
  ...Object.entries(pictures).map(([name, paint]): [string, MakeFile] => [
    name,
    (path) => write(path, paint()),
  ]),
  ...studios.map((colour): [string, MakeFile] => [
    studioFile(colour),
    (path) => write(path, paintStudio(frames["1:1"], colour)),
  ]),
  ...tasks.map(([id, task]): [string, MakeFile] => [
    resultFile(id),
    async (path, signal, stock) => {
      const read = async (key: string) => {
        const file = await stock.fileOf(nameOf(key));
        if (!file) throw new Error(`The stock has no "${key}"`);
        return loadImage(file);
      };
      const { pictures } = await makePictures(task, { signal, read, report() {} });
      for (const made of pictures) await write(path, shrink(made, RESULT_SIDE));
    },
  ]),
]);

/** What the forms of the AI tools offer to begin with. */
export function describeSamples(stock: Stock, origin: string): AiToolsResources {
  const addressOf = (key: string) => stock.addressOf(nameOf(key), origin);
  const result = (id: string) => ({ id, result_url: stock.addressOf(resultFile(id), origin) });
  const product = ({ product_image }: { product_image: string }) => ({
    product_image,
    product_url: addressOf(product_image),
  });
  const preset = (id: string, name: string, file: string, preview = file) => ({
    id,
    name,
    key: keyOf(file),
    url: stock.addressOf(preview, origin),
  });
  return {
    bg_for_replace: [
      ...landscapes.map(({ category, items }) => ({
        category,
        items: Object.entries(items).map(([id, name]) =>
          preset(id, name, landscapeFile(id), `photos/${id}-small.jpg`),
        ),
      })),
      {
        category: "Studio",
        items: studios.map((colour) => preset(`studio-${colour}`, colour, studioFile(colour))),
      },
    ],
    sample_try_on: tryOns.map(({ id, type, params }) => ({
      ...result(id),
      type,
      ...product(params),
      product_ratio: params.product_ratio ?? "1:1",
      model_image: params.model_image ?? undefined,
      model_url: params.model_image ? addressOf(params.model_image) : undefined,
      mask_image: params.mask_image ?? undefined,
    })),
    sample_replace_bg: backgrounds.map(({ id, background, params }) => ({
      ...result(id),
      ...product(params),
      product_ratio: params.product_ratio,
      background_image_id: background,
      background_image: params.background_image,
      background_url: addressOf(params.background_image),
    })),
    sample_image_matting: mattings.map(({ id, params: { image } }) => ({
      ...result(id),
      image,
      image_url: addressOf(image),
    })),
    flux2_ai_image: posters.map(({ id, params: { prompt, image1, product_ratio } }) => ({
      ...result(id),
      prompt,
      product_ratio,
      images: image1 ? [{ url: addressOf(image1), key: image1 }] : [],
    })),
  };
}
