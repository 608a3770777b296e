import { startTimer } from "./start-timer.ts";

/** An element this near to a time, in seconds, shows its picture well enough. */
const TOLERANCE = 0.1;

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
  while (!hasPicture(video)) {
    signal.throwIfAborted();
    await new Promise(requestAnimationFrame);
  }
  const stop = startTimer("Capture frame");
  const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight);
  canvas.getContext("2d")?.drawImage(video, 0, 0);
  stop();
  stopTotal();
  return canvas;
}

/** On a busy machine an element says that it has data before it has a picture to draw. */
function hasPicture(video: HTMLVideoElement): boolean {
  try {
    new VideoFrame(video).close();
    return true;
  } catch (error) {
    if (error instanceof DOMException && error.name === "InvalidStateError") return false;
    throw error;
  }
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
