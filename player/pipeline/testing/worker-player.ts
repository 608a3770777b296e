import { showPictureAt } from "#testing/browser";
import type { WorkerReply } from "../records/worker-messages.ts";
import { KEvents } from "../vocab/events.ts";
import { createEngineWorker, MuxWorker } from "../worker/create-engine-worker.ts";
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
  const video = document.createElement("video");
  video.muted = true;
  const source = new MediaSource();
  video.src = URL.createObjectURL(source);
  await once(source, "sourceopen");
  URL.revokeObjectURL(video.src);
  const [{ tracks }] = feeder.payloads(KEvents.PARSING_INIT_SEGMENT);
  const kinds = (["audio", "video"] as const).flatMap((kind) => {
    const info = tracks[kind];
    if (!info) return [];
    const codecs = info.codec ? `; codecs="${info.codec}"` : "";
    return [{ kind, buffer: source.addSourceBuffer(`${info.container}${codecs}`) }];
  });
  for (const { kind, buffer } of kinds) {
    for (const segment of feeder.segments(kind)) {
      if ("updateTimestampOffset" in segment) buffer.timestampOffset = segment.startPTS;
      buffer.appendBuffer(segment.payload);
      await once(buffer, "updateend");
    }
  }
  source.endOfStream();
  return video;
}

/** The colour of the picture's corner at a time, for `secondOfColour`. */
export async function cornerColourAt(
  video: HTMLVideoElement,
  time: number,
): Promise<[red: number, green: number, blue: number]> {
  await showPictureAt(video, time);
  const context = new OffscreenCanvas(video.videoWidth, video.videoHeight).getContext("2d");
  context?.drawImage(video, 0, 0);
  const [red = 0, green = 0, blue = 0] = context?.getImageData(40, 40, 1, 1).data ?? [];
  return [red, green, blue];
}

function once(target: EventTarget, event: string): Promise<Event> {
  return new Promise((resolve, reject) => {
    target.addEventListener(event, resolve, { once: true });
    const fail = () => reject(new Error(`an error came in place of "${event}"`));
    target.addEventListener("error", fail, { once: true });
  });
}
