import type { MediaSegment, ParsingInitSegmentPayload } from "../pipeline/records/payloads.ts";

/**
 * Gives segments to media-source buffers, as the player does. Answers the video element that plays
 * them, and the buffer of each kind of track. Only in a browser.
 */
export async function appendSegments(
  tracks: ParsingInitSegmentPayload["tracks"],
  segments: readonly MediaSegment[],
) {
  const video = document.createElement("video");
  video.muted = true;
  const source = new MediaSource();
  video.src = URL.createObjectURL(source);
  await once(source, "sourceopen");
  URL.revokeObjectURL(video.src);
  const buffers = (["audio", "video"] as const).flatMap((kind) => {
    const info = tracks[kind];
    if (!info) return [];
    const codecs = info.codec ? `; codecs="${info.codec}"` : "";
    return [{ kind, buffer: source.addSourceBuffer(`${info.container}${codecs}`) }];
  });
  for (const { kind, buffer } of buffers) {
    for (const segment of segments) {
      if (segment.type !== kind) continue;
      if ("updateTimestampOffset" in segment) buffer.timestampOffset = segment.startPTS;
      buffer.appendBuffer(segment.payload);
      await once(buffer, "updateend");
    }
  }
  source.endOfStream();
  return { video, buffers };
}

/** Waits for an event; an error in its place fails. */
export function once(target: EventTarget, event: string): Promise<Event> {
  return new Promise((resolve, reject) => {
    target.addEventListener(event, resolve, { once: true });
    const fail = () => reject(new Error(`an error came in place of "${event}"`));
    target.addEventListener("error", fail, { once: true });
  });
}
