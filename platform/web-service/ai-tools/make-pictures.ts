import type { Canvas, Image } from "@napi-rs/canvas";
import type { AiToolsTaskRequest, ImageParameters, TryOnParameters } from "#app/contract";
import type { Size } from "#draft";
import { composeBackground, composeInAreas, composeOnFigure, frames } from "../pictures/compose.ts";
import { type CutOut, cutOut } from "../pictures/cut-out.ts";
import { paintLandscape, paintStudio } from "../pictures/grounds.ts";
import { paintedAreas } from "../pictures/painted-areas.ts";
import { paintPoster } from "../pictures/poster.ts";

interface PictureTools {
  signal: AbortSignal;
  /** @param share what is done, from 0 to 1 */
  report(share: number): void;
  /** Reads an uploaded picture by its storage key. */
  read(key: string): Promise<Image>;
}

export interface MadePictures {
  pictures: Canvas[];
  /** "png" keeps what is see-through. */
  format: "png" | "jpg";
}

/** Does what a form of the AI tools asks for. */
export async function makePictures(
  task: AiToolsTaskRequest,
  tools: PictureTools,
): Promise<MadePictures> {
  const { read, signal } = tools;
  switch (task.lumora_tool_type) {
    case "image_matting": {
      const { picture } = await cutOut(await read(task.params.image), signal);
      return { pictures: [picture], format: "png" };
    }
    case "replace_background": {
      const { product_image, background_image, product_ratio } = task.params;
      const background = await read(background_image);
      const product = await cutOut(await read(product_image), signal);
      const picture = composeBackground(product, background, frameOf(product_ratio));
      return { pictures: [picture], format: "jpg" };
    }
    case "jewelry_model":
    case "bag_model":
      return { pictures: [await tryOn(task.params, tools)], format: "jpg" };
    case "flux2_ai_image":
      return { pictures: await paintPosters(task.params, tools), format: "jpg" };
  }
}

function frameOf(ratio: string): Size {
  const frame = Object.entries(frames).find(([known]) => known === ratio)?.[1];
  if (!frame) throw new Error(`No picture has the ratio "${ratio}"`);
  return frame;
}

async function tryOn(
  { product_image, model_image, model_prompt = "", mask_image, product_ratio }: TryOnParameters,
  { read, report, signal }: PictureTools,
): Promise<Canvas> {
  const product = await cutOut(await read(product_image), signal);
  report(0.4);
  const frame = product_ratio ? frameOf(product_ratio) : undefined;
  if (!model_image) {
    const size = frame ?? frameOf("1:1");
    const ground = paintLandscape(size, model_prompt, 0) ?? paintStudio(size, model_prompt);
    return composeBackground(product, ground, size);
  }
  const model = await read(model_image);
  const areas = mask_image ? paintedAreas(await read(mask_image)) : [];
  if (areas.length > 0) return composeInAreas(product, model, areas);
  const { box } = await cutOut(model, signal);
  return composeOnFigure(product, model, box, frame);
}

async function paintPosters(task: ImageParameters, { read, report, signal }: PictureTools) {
  const { image1, image2, image3, image4, image5 } = task;
  const keys = [image1, image2, image3, image4, image5].filter((key) => key !== undefined);
  const things: CutOut[] = [];
  for (const key of keys) {
    things.push(await cutOut(await read(key), signal));
    report((0.8 * things.length) / keys.length);
  }
  const frame = frameOf(task.product_ratio);
  return Array.from({ length: Number(task.batch_cnt) }, (_, index) =>
    paintPoster(task.prompt, things, frame, index),
  );
}
