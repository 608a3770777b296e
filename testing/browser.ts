// What tests in a browser share.
import { beforeEach, inject, onTestFinished } from "vitest";
import { type Faults, withFaults } from "./faults.ts";
import type { LoggedRequest } from "./media-server.ts";

export { SECOND_COLOURS, secondOfColour } from "./colours.ts";
export { liveFolder } from "./live-hls.ts";
export { publishStream } from "./publish-stream.ts";
export { SPOKEN_WORDS } from "./spoken-film.ts";
export { withFaults };

/** The address of a named test clip, on a server that runs for the whole test run. */
export function mediaAddress(name: string, faults: Faults = {}): string {
  return withFaults(inject("mediaServer") + name, faults);
}

/** When the test began; of several that run side by side, the first of them. */
let testStart = 0;
let running = 0;
beforeEach(() => {
  if (running++ === 0) testStart = Date.now();
  return () => {
    running--;
  };
});

/**
 * Every request since the test began whose address holds the text. A test that runs beside others asks for
 * one that is new each time: when it is tried again, its first requests are still among them.
 */
export async function mediaRequests(text: string): Promise<LoggedRequest[]> {
  const answer = await fetch(`${inject("mediaServer")}requests`);
  const requests: LoggedRequest[] = await answer.json();
  return requests.filter(
    ({ time, path, query }) => time >= testStart && `${path}?${query}`.includes(text),
  );
}

/**
 * What the page begins to request from now on, of addresses that hold the text. The server may only now hear of
 * what was requested before.
 */
export function requestsFromNow(text: string): string[] {
  const now = performance.now();
  const addresses: string[] = [];
  const observer = new PerformanceObserver((list) => {
    for (const { name, startTime } of list.getEntries())
      if (startTime > now && name.includes(text)) addresses.push(name);
  });
  observer.observe({ type: "resource" });
  onTestFinished(() => observer.disconnect());
  return addresses;
}

/** Seeks a video and waits until it shows the picture of that time. */
export async function showPictureAt(video: HTMLVideoElement, time: number): Promise<void> {
  // The new picture may come a moment after the seek has ended.
  const isShown = new Promise((resolve) => video.requestVideoFrameCallback(resolve));
  const hasSought = new Promise((resolve, reject) => {
    video.addEventListener("seeked", resolve, { once: true });
    video.addEventListener("error", () => reject(video.error), { once: true });
  });
  video.currentTime = time;
  await Promise.all([hasSought, isShown]);
}
