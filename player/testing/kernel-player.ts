import { onTestFinished } from "vitest";
import type { PublicEvent } from "../kernel/bus/public-events.ts";
import { Events, type KernelOptions, VeskPlayerKernel } from "../kernel/index.ts";

export interface TestPlayer {
  kernel: VeskPlayerKernel;
  video: HTMLVideoElement;
  /** The payloads of a public event, oldest first. */
  heard(event: PublicEvent): unknown[];
}

/** A kernel on a video element of its own, both gone after the test. */
export function createTestPlayer(options: KernelOptions = {}): TestPlayer {
  const video = document.createElement("video");
  video.crossOrigin = "anonymous";
  video.muted = true;
  document.body.append(video);
  const kernel = new VeskPlayerKernel(video, options);
  const events: { event: PublicEvent; payload: unknown }[] = [];
  for (const event of [...Object.values(Events), "abLoopEnded", "audioTrackSwitchFailed"] as const)
    kernel.on(event, (payload) => events.push({ event, payload }));
  onTestFinished(() => {
    kernel.destroy();
    video.remove();
  });
  const heard = (name: PublicEvent) =>
    events.filter(({ event }) => event === name).map(({ payload }) => payload);
  return { kernel, video, heard };
}
