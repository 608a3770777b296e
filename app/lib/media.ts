import { MOST_PIXELS, type VisualItem } from "#app/contract";

/** Longest side of a thumbnail, in pixels. */
const THUMBNAIL_SIZE = 640;

interface VideoInfo {
  /** An early frame, as a data address. */
  thumbnail: string;
  /** In seconds. */
  duration: number;
  width: number;
  height: number;
}

/** Rejects when the browser can't read the video. */
export async function getVideoInfo(source: Blob | string): Promise<VideoInfo> {
  const video = await loadVideo(source);
  try {
    const { duration, videoWidth: width, videoHeight: height } = video;
    if (width === 0) throw new Error("The file has no picture");
    await seekVideo(video, Math.min(1, duration / 2));
    return { thumbnail: drawThumbnail(video), duration, width, height };
  } finally {
    releaseVideo(video);
  }
}

/** The caller releases the element by `releaseVideo`; there is none after an error. */
export async function calcVideoFileDuration(
  file: Blob,
): Promise<{ duration: number; videoElement?: HTMLVideoElement; error: boolean }> {
  try {
    const videoElement = await loadVideo(file);
    return { duration: videoElement.duration, videoElement, error: false };
  } catch {
    return { duration: 0, error: true };
  }
}

async function loadVideo(source: Blob | string): Promise<HTMLVideoElement> {
  const video = document.createElement("video");
  video.muted = true;
  video.preload = "auto";
  // Without it, the page may show a video of another origin but not read its pictures.
  video.crossOrigin = "anonymous";
  video.src = typeof source === "string" ? source : URL.createObjectURL(source);
  try {
    await next(video, "loadeddata");
    return video;
  } catch (error) {
    releaseVideo(video);
    throw error;
  }
}

/** Resolves once the video shows the picture of that time, in seconds. */
export function seekVideo(video: HTMLVideoElement, time: number): Promise<void> {
  const sought = next(video, "seeked");
  video.currentTime = time;
  return sought;
}

function next(video: HTMLVideoElement, event: "loadeddata" | "seeked"): Promise<void> {
  return new Promise((resolve, reject) => {
    video.addEventListener(event, () => resolve(), { once: true });
    video.addEventListener(
      "error",
      () => reject(new Error(video.error?.message || "The video can't be read")),
      { once: true },
    );
  });
}

function drawThumbnail(video: HTMLVideoElement): string {
  const scale = Math.min(1, THUMBNAIL_SIZE / Math.max(video.videoWidth, video.videoHeight));
  const canvas = document.createElement("canvas");
  canvas.width = Math.round(video.videoWidth * scale);
  canvas.height = Math.round(video.videoHeight * scale);
  canvas.getContext("2d")?.drawImage(video, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL("image/jpeg");
}

/** Lets go of the file and of the decoder. */
export function releaseVideo(video: HTMLVideoElement): void {
  if (video.src.startsWith("blob:")) URL.revokeObjectURL(video.src);
  video.removeAttribute("src");
  video.load();
}

interface ImageInfo {
  /** A local address, which the caller revokes. */
  originUrl: string;
  width: number;
  height: number;
}

/** Nothing when the picture can't be decoded, or moves: what is made of pictures takes still ones. */
export async function getImageInfo(file: Blob): Promise<ImageInfo | undefined> {
  if (await isMovingWebp(file)) return undefined;
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    await image.decode();
    return { originUrl: image.src, width: image.naturalWidth, height: image.naturalHeight };
  } catch {
    URL.revokeObjectURL(image.src);
    return undefined;
  }
}

/** The type of a file doesn't tell. The extended header (RFC 9649, 2.7) has a bit for it. */
async function isMovingWebp(file: Blob): Promise<boolean> {
  const header = new Uint8Array(await file.slice(0, 21).arrayBuffer());
  const kind = String.fromCharCode(...header.subarray(8, 16));
  return kind === "WEBPVP8X" && ((header[20] ?? 0) & 2) !== 0;
}

export function hasTooManyPixels({ width, height }: Pick<ImageInfo, "width" | "height">): boolean {
  return width * height > MOST_PIXELS;
}

/** An address that shows the picture, which the caller revokes; empty for an unreadable one. */
export async function getSafeImageUrl(file: Blob): Promise<string> {
  return (await getImageInfo(file))?.originUrl ?? "";
}

/** Of what a search of the editor's material found. */
export function isVideo(item: VisualItem): boolean {
  return item.duration !== undefined;
}
