import { expect, vi } from "vitest";
import { KEvents } from "#player/base";
import { secondOfColour, showPictureAt } from "#testing/browser";
import type { WorkerReply } from "../pipeline/records/worker-messages.ts";
import { createEngineWorker, MuxWorker } from "../pipeline/worker/create-engine-worker.ts";
import { appendSegments } from "./append-segments.ts";
import { Feeder, type FeedOptions, type FragmentOptions } from "./feeder.ts";

/** Sends a whole source through the mux worker. Only in a browser. */
export async function feedWorker(
  source: Uint8Array,
  options: FeedOptions & FragmentOptions = {},
): Promise<Feeder> {
  const worker = createEngineWorker(MuxWorker);
  if (!worker) throw new Error("no worker");
  const replies: WorkerReply[] = [];
  const post = worker.postMessage.bind(worker);
  const feeder = new Feeder(replies, post, { vendor: navigator.vendor, ...options });
  try {
    await new Promise<void>((resolve, reject) => {
      worker.addEventListener("error", ({ message }) => reject(new Error(message)));
      worker.addEventListener("message", ({ data }: MessageEvent<WorkerReply>) => {
        replies.push(data);
        if (data.event === KEvents.LOAD_END) resolve();
      });
      feeder.push(source, options).end();
    });
  } finally {
    worker.terminate();
  }
  return feeder;
}

/** A video element that holds everything that the pipeline put out. */
export async function showSegments(feeder: Feeder): Promise<HTMLVideoElement> {
  const [{ tracks }] = feeder.payloads(KEvents.PARSING_INIT_SEGMENT);
  const segments = [...feeder.segments("audio"), ...feeder.segments("video")];
  const { video } = await appendSegments(tracks, segments);
  return video;
}

/** The time of the picture that an element shows, in seconds. */
export function timeShown(video: HTMLVideoElement): number {
  const picture = new VideoFrame(video);
  picture.close();
  return picture.timestamp / 1e6;
}

/** For a picture to be shown on a busy machine. */
const LOOKING_MS = 60_000;

/** Which second of a test film the picture at a time belongs to, by its colour. */
export async function secondAt(video: HTMLVideoElement, time: number): Promise<number> {
  return secondOfColour(...(await cornerColourAt(video, time)));
}

/**
 * The colour of the picture's corner at a time. A film that plays has often gone on
 * before anybody can look at it: then it is sought again.
 */
export async function cornerColourAt(
  video: HTMLVideoElement,
  time: number,
): Promise<[red: number, green: number, blue: number]> {
  const context = new OffscreenCanvas(1, 1).getContext("2d");
  // Also for tests that run side by side, whose `expect` nobody else has.
  await vi.waitFor(async () => {
    await showPictureAt(video, time);
    const picture = new VideoFrame(video);
    context?.drawImage(picture, -40, -40);
    picture.close();
    expect(picture.timestamp / 1e6).toBeCloseTo(time, 0);
  }, LOOKING_MS);
  const [red = 0, green = 0, blue = 0] = context?.getImageData(0, 0, 1, 1).data ?? [];
  return [red, green, blue];
}
