import type { PicturePlanes } from "#editor-kernel/contract";

/** The standards for the colours of films whose planes the engine can read. */
const standards = new Map<unknown, PicturePlanes["standard"]>([
  ["bt709", "bt709"],
  ["smpte170m", "bt601"],
  ["bt470bg", "bt601"],
]);
/** Of films that mix the red, green and blue of usual screens. */
const usualPrimaries = new Set<unknown>(["bt709", "smpte170m"]);

/** Memory of pictures that are gone. Writing into new memory takes far longer than into used one. */
const spareMemory: Uint8Array<ArrayBuffer>[] = [];
const MOST_SPARE_BUFFERS = 4;

/** Takes back what `readPicturePlanes` gave, once. */
export function releasePicturePlanes({ bytes }: PicturePlanes): void {
  spareMemory.push(bytes);
  if (spareMemory.length > MOST_SPARE_BUFFERS) spareMemory.shift();
}

/**
 * Reads the picture that a film shows now, as its decoder left it in the page's memory. Nothing for
 * pictures that lie elsewhere, such as on the graphics card, for turned ones, and for those whose colours
 * the browser brings to usual screens: the element itself serves for those.
 */
export async function readPicturePlanes(
  video: HTMLVideoElement,
): Promise<PicturePlanes | undefined> {
  let frame: VideoFrame | undefined;
  try {
    frame = new VideoFrame(video);
    const { colorSpace, format, visibleRect } = frame;
    const standard = usualPrimaries.has(colorSpace.primaries) && standards.get(colorSpace.matrix);
    if (format !== "I420" || !visibleRect || !standard || !isUpright(frame)) return undefined;
    const bytes = takeMemory(frame.allocationSize());
    const [brightness, blue, red] = await frame.copyTo(bytes);
    if (!brightness || !blue || !red) return undefined;
    const { width, height } = visibleRect;
    const isFullRange = colorSpace.fullRange === true;
    return { bytes, layout: [brightness, blue, red], width, height, standard, isFullRange };
  } catch {
    return undefined;
  } finally {
    frame?.close();
  }
}

/** Browsers that can't tell may hold turned pictures too. */
function isUpright(frame: VideoFrame): boolean {
  return "rotation" in frame && frame.rotation === 0 && "flip" in frame && frame.flip === false;
}

function takeMemory(size: number): Uint8Array<ArrayBuffer> {
  const index = spareMemory.findIndex(({ length }) => length === size);
  const [spare] = index < 0 ? [] : spareMemory.splice(index, 1);
  return spare ?? new Uint8Array(size);
}
