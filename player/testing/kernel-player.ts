import { onTestFinished, test } from "vitest";
import type { PublicEvent } from "../kernel/bus/public-events.ts";
import { Events, type KernelOptions, VeskPlayerKernel } from "../kernel/index.ts";

export interface TestPlayer {
  kernel: VeskPlayerKernel;
  video: HTMLVideoElement;
  /** The payloads of a public event, oldest first. */
  heard(event: PublicEvent): unknown[];
}

/** A kernel on a video element of its own, both gone after the test. */
export function createTestPlayer(
  options: KernelOptions = {},
  onFinished = onTestFinished,
): TestPlayer {
  const video = document.createElement("video");
  video.crossOrigin = "anonymous";
  video.muted = true;
  // Several stand in sight at once: of the others a browser shows few pictures.
  video.width = 160;
  document.body.append(video);
  const kernel = new VeskPlayerKernel(video, options);
  const events: { event: PublicEvent; payload: unknown }[] = [];
  for (const event of [...Object.values(Events), "abLoopEnded", "audioTrackSwitchFailed"] as const)
    kernel.on(event, (payload) => events.push({ event, payload }));
  onFinished(() => {
    kernel.destroy();
    video.remove();
  });
  const heard = (name: PublicEvent) =>
    events.filter(({ event }) => event === name).map(({ payload }) => payload);
  return { kernel, video, heard };
}

/**
 * For films that mostly wait, and so can do it side by side. Each test then has to know what is its own:
 * it takes `expect` and `createTestPlayer` from its context.
 */
export const testBeside = test.extend(
  "createTestPlayer",
  ({ onTestFinished }) =>
    (options?: KernelOptions) =>
      createTestPlayer(options, onTestFinished),
).concurrent;
