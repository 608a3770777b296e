import { once } from "node:events";
import { Worker } from "node:worker_threads";
import type { Canvas, Image } from "@napi-rs/canvas";
import type { Size } from "#draft";
import { bundleProgram } from "../jobs/bundle-program.ts";
import { createCanvas, createImageData } from "../media/canvas.ts";
import type { FoundObject } from "./find-object.ts";
import type { Picture } from "./open-cv.ts";

export interface Box extends Size {
  x: number;
  y: number;
}

/** The object of a picture, on a see-through ground of the picture's size. */
export interface CutOut {
  picture: Canvas;
  /** Around the object. */
  box: Box;
}

/** Enough to find the object: more pixels take long and find no better edges. */
const SEARCHED_SIDE = 400;

/** Cuts out what a picture is about. Where nothing stands out, that is the whole picture. */
export async function cutOut(picture: Image | Canvas, signal: AbortSignal): Promise<CutOut> {
  const { width, height } = picture;
  const scale = Math.min(1, SEARCHED_SIDE / Math.max(width, height));
  const small = copy(picture, Math.ceil(width * scale), Math.ceil(height * scale));
  const { mask, box } = await findObject(small, signal);

  const cut = copy(picture, width, height);
  if (!box) return { picture: cut, box: { x: 0, y: 0, width, height } };
  if (mask) {
    const context = cut.getContext("2d");
    context.globalCompositeOperation = "destination-in";
    context.imageSmoothingQuality = "high";
    context.drawImage(opacityOf(mask, small), 0, 0, width, height);
  }
  const [across, down] = [width / small.width, height / small.height];
  return {
    picture: cut,
    box: {
      x: box.x * across,
      width: box.width * across,
      y: box.y * down,
      height: box.height * down,
    },
  };
}

const program = new URL("find-object.ts", import.meta.url);

/** Finds objects. To start it takes longer than a picture does, so all pictures share it, one after the other. */
let worker: Worker | undefined;
let ending: NodeJS.Timeout | undefined;
/** In milliseconds. It keeps more than a hundred megabytes. */
const LONGEST_REST = 20_000;
/** Settles when the worker has done all that it was asked for. */
let done: Promise<unknown> = Promise.resolve();

function findObject(picture: Canvas, signal: AbortSignal): Promise<FoundObject> {
  const found = done.then(() => askWorker(picture, signal));
  done = found.catch(() => {});
  return found;
}

async function askWorker(picture: Canvas, signal: AbortSignal): Promise<FoundObject> {
  signal.throwIfAborted();
  const { width, height } = picture;
  const pixels = picture.getContext("2d").getImageData(0, 0, width, height).data;
  clearTimeout(ending);
  // Without the loaders of the service, which it doesn't need.
  worker ??= new Worker(await bundleProgram(program), { execArgv: [] });
  worker.ref();
  try {
    worker.postMessage({ pixels, width, height } satisfies Picture);
    const [found] = await once(worker, "message", { signal });
    worker.unref();
    ending = setTimeout(endWorker, LONGEST_REST).unref();
    return found;
  } catch (error) {
    await endWorker();
    throw error;
  }
}

async function endWorker(): Promise<void> {
  const ended = worker;
  worker = undefined;
  await ended?.terminate();
}

function copy(picture: Image | Canvas, width: number, height: number): Canvas {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext("2d");
  context.imageSmoothingQuality = "high";
  context.drawImage(picture, 0, 0, width, height);
  return canvas;
}

/** A picture that is black where the mask is full, and see-through where it is empty. */
function opacityOf(mask: Uint8Array, { width, height }: Size): Canvas {
  const pixels = new Uint8ClampedArray(4 * width * height);
  for (const [index, opacity] of mask.entries()) pixels[4 * index + 3] = opacity;
  const canvas = createCanvas(width, height);
  canvas.getContext("2d").putImageData(createImageData(pixels, width, height), 0, 0);
  return canvas;
}
