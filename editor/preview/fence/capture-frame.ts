import { startTimer } from "./start-timer.ts";

/** An element this near to a time, in seconds, shows its picture well enough. */
const TOLERANCE = 0.1;

/** Milliseconds after which a picture of another time is the film's own, such as its last one under longer sound. */
const LONGEST_OLD_PICTURE = 500;

/** A copy of the picture that a film shows at a time of its own, in seconds. */
export async function captureFrame(
  video: HTMLVideoElement,
  time: number,
  signal: AbortSignal,
): Promise<OffscreenCanvas> {
  const stopTotal = startTimer("Total Render Time");
  // The film may still be on its way to an earlier place, or without data: then it will start there.
  if (Math.abs(video.currentTime - time) > TOLERANCE) video.currentTime = time;
  while (video.seeking || video.readyState < HTMLMediaElement.HAVE_CURRENT_DATA) {
    const stopWaiting = startTimer(video.seeking ? "Video seeking" : "Waiting for video data");
    await eventOf(video, video.seeking ? "seeked" : "loadeddata", signal);
    stopWaiting();
  }
  const picture = await pictureOf(video, signal);
  const stop = startTimer("Capture frame");
  const canvas = new OffscreenCanvas(picture.displayWidth, picture.displayHeight);
  canvas.getContext("2d")?.drawImage(picture, 0, 0);
  picture.close();
  stop();
  stopTotal();
  return canvas;
}

/**
 * The picture at the element's time. On a busy machine an element that has just arrived there may have none yet,
 * or still the one of before.
 */
async function pictureOf(video: HTMLVideoElement, signal: AbortSignal): Promise<VideoFrame> {
  const arrival = performance.now();
  while (true) {
    signal.throwIfAborted();
    const picture = shownPicture(video);
    const mayBeOld = performance.now() - arrival < LONGEST_OLD_PICTURE;
    if (picture && (!mayBeOld || isShownAt(picture, video.currentTime))) return picture;
    picture?.close();
    await new Promise(requestAnimationFrame);
  }
}

function shownPicture(video: HTMLVideoElement): VideoFrame | undefined {
  try {
    return new VideoFrame(video);
  } catch (error) {
    if (error instanceof DOMException && error.name === "InvalidStateError") return undefined;
    throw error;
  }
}

function isShownAt({ timestamp, duration }: VideoFrame, time: number): boolean {
  const start = timestamp / 1e6;
  const end = start + (duration ?? 0) / 1e6;
  return start - TOLERANCE <= time && time <= end + TOLERANCE;
}

function eventOf(
  video: HTMLVideoElement,
  name: "loadeddata" | "seeked",
  signal: AbortSignal,
): Promise<void> {
  return new Promise((resolve, reject) => {
    video.addEventListener(name, () => resolve(), { once: true, signal });
    video.addEventListener("error", () => reject(video.error), { once: true, signal });
    signal.addEventListener("abort", () => reject(signal.reason), { once: true });
  });
}
