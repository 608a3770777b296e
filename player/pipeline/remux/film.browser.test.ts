import { expect, test } from "vitest";
import { mediaAddress } from "#testing/browser";
import { type Collector, createCollector, remuxAll } from "./lab/collect.ts";
import { cutSamples } from "./lab/cut-samples.ts";

async function fetchFilm() {
  const film = await fetch(mediaAddress("film.mp4"));
  return cutSamples(new Uint8Array(await film.arrayBuffer()));
}

/** Gives everything to media-source buffers, as the player does; answers what they then hold. */
async function append({ inits, segments }: Collector) {
  const video = document.createElement("video");
  const source = new MediaSource();
  video.src = URL.createObjectURL(source);
  await once(source, "sourceopen");
  const buffers = (["audio", "video"] as const).flatMap((kind) => {
    const info = inits[0][kind];
    if (!info) return [];
    const buffer = source.addSourceBuffer(`${info.container}; codecs="${info.codec}"`);
    return [{ kind, buffer }];
  });
  const ranges: Record<string, [start: number, end: number][]> = {};
  for (const { kind, buffer } of buffers) {
    for (const { type, payload } of segments) {
      if (type !== kind) continue;
      buffer.appendBuffer(payload);
      await once(buffer, "updateend");
    }
    const { buffered } = buffer;
    ranges[kind] = Array.from({ length: buffered.length }, (_, i) => [
      buffered.start(i),
      buffered.end(i),
    ]);
  }
  source.endOfStream();
  return { video, ranges };
}

function once(target: EventTarget, event: string) {
  return new Promise((resolve, reject) => {
    target.addEventListener(event, resolve, { once: true });
    target.addEventListener("error", () => reject(new Error(`no ${event}`)), { once: true });
  });
}

async function playEnd(video: HTMLVideoElement) {
  video.muted = true;
  video.currentTime = video.duration - 0.5;
  await video.play();
  await once(video, "ended");
  URL.revokeObjectURL(video.src);
}

test("plays a remuxed film", async () => {
  const collector = createCollector({}, {}, navigator.vendor);
  remuxAll(collector, await fetchFilm(), 1);
  const { video, ranges } = await append(collector);
  console.log(
    JSON.stringify(ranges),
    collector.segments
      .map((s) => [s.type, s.startDTS, s.endDTS, s.startPTS, s.endPTS].join())
      .slice(0, 8),
  );
  expect(ranges).toEqual({
    audio: [[0, expect.closeTo(10, 1)]],
    video: [[expect.closeTo(0, 1), expect.closeTo(10, 1)]],
  });
  await playEnd(video);
  expect(video.videoWidth).toBe(640);
});
