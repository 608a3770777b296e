/*
 * Loads the ready-made colour map for 10-bit pictures. The range picks the folder and the
 * browser's abilities pick the image type; each image is decoded through a canvas and its bytes
 * are copied to their place in the converter's memory.
 */
import type { Logger } from "#logging";
import { playerSettings } from "#player/base";
import { create2dContext, createCanvas, isPageCanvas } from "../canvas/canvas-utils.ts";

const TAG = "map10bit";

const SLICES = [1, 2, 3, 4, 5, 6, 7, 8];
/**
 * Eight slices fill the map of 4096 * 4096 * 4 bytes; the last starts at 56 MiB.
 */
const SLICE_BYTES = 8 * 1024 * 1024;

/** Fills in the colours of pictures above 8 bits, which come as eight images. */
export async function loadMap10bit(
  logger: Logger,
  isFull: boolean,
  readMap: () => Uint8Array | undefined,
): Promise<boolean> {
  logger.i(TAG, "init yuv2rgb map. full: ", isFull);
  const folder = `${playerSettings.decoderUrl ?? ""}colour-maps/${isFull ? "full" : "limit"}/`;
  const type = canMakeWebp() ? "webp" : "png";
  // All slices load at once. Each turns its own failure into false, so `Promise.all` waits for the
  // others instead of rejecting.
  const loaded = SLICES.map(async (slice) => {
    const url = `${folder}map_10bit_${slice}.${type}`;
    logger.i(TAG, "load map slice. url: ", url, " idx: ", slice);
    try {
      const pixels = await readPixels(url);
      // The map is read anew after the wait, because memory that has grown is another array.
      readMap()?.set(pixels, (slice - 1) * SLICE_BYTES);
      return true;
    } catch (failure) {
      logger.e(TAG, "map slice failed", slice, failure);
      return false;
    }
  });
  return (await Promise.all(loaded)).every(Boolean);
}

async function readPixels(url: string): Promise<Uint8ClampedArray> {
  const answer = await fetch(url);
  // `fetch` doesn't reject on a status such as 404.
  if (!answer.ok) throw new Error(`${url} answers ${answer.status}`);
  // The pixels are table data, so no colour profile may alter them.
  const image = await createImageBitmap(await answer.blob(), { colorSpaceConversion: "none" });
  try {
    const { width, height } = image;
    const surface = createCanvas();
    Object.assign(surface, { width, height });
    const context = create2dContext(surface, { willReadFrequently: true });
    if (!context) throw new Error("There is no canvas to read the image from");
    context.drawImage(image, 0, 0);
    return context.getImageData(0, 0, width, height).data;
  } finally {
    image.close();
  }
}

/** Who makes it can read it. */
function canMakeWebp(): boolean {
  if (typeof OffscreenCanvas !== "undefined") return true;
  const surface = createCanvas();
  // A browser that can't encode WebP answers with a PNG here.
  return isPageCanvas(surface) && surface.toDataURL("image/webp").startsWith("data:image/webp");
}
