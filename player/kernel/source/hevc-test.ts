/*
 * Plays one tiny HEVC clip after the other and publishes which sizes gave a picture, in
 * `MediaCapabilities.playHEVCTest` and in local storage. `init` comes first, so that a stored
 * result spares the test; `start` does nothing if there is one or if the page already has its test
 * element. Media events lead from one clip to the next, while a single timeout limits both
 * together.
 */
import { type Logger, VeskLocalStorage } from "#logging";
import { AbstractDestroyable } from "#player/base";
import type { KernelTimer } from "../time/kernel-timer.ts";
import { type HevcTestResult, MediaCapabilities } from "./capabilities.ts";
import { hevcClips } from "./hevc-clips.generated.ts";

const TAG = "playback-hevc-test";
const STORAGE_KEY = "vesk-kernel-hevc";
const TIMEOUT_MS = 1000;

const definitions = ["fhd", "4k"] as const;

/** The first test of the page makes it; there is no second test. */
let testElement: HTMLVideoElement | undefined;

/**
 * Some browsers say that they play HEVC and show nothing. Two tiny films in an element that nobody
 * sees tell the truth, which is kept for a day.
 */
export class PlaybackHevcTest extends AbstractDestroyable {
  private readonly storage = new VeskLocalStorage();
  private result: HevcTestResult | undefined;
  /**
   * Set only while this instance has a test running, which is how `stop` knows whether there is
   * anything to end.
   */
  private deadline: number | undefined;
  private listening = new AbortController();

  constructor(
    private readonly logger: Logger,
    private readonly timer: KernelTimer,
  ) {
    super();
  }

  /** Looks for a result that is not older than `maxAge`, in ms. */
  init(maxAge: number): void {
    this.logger.i(TAG, "init");
    if (maxAge <= 0) return;
    const stored = this.storage.read(STORAGE_KEY, maxAge);
    if (!isResult(stored)) return;
    this.result = stored;
    MediaCapabilities.playHEVCTest = stored;
  }

  start(): void {
    const isTested = this.result !== undefined || testElement !== undefined;
    this.logger.i(TAG, "start. tested: ", isTested);
    if (isTested || typeof document === "undefined") return;
    testElement = document.createElement("video");
    testElement.preload = "metadata";
    // Both sizes begin as failed, so one that hasn't answered by the timeout stays false.
    this.result = { fhd: false, "4k": false };
    this.deadline = this.timer.addTimeout(() => {
      this.logger.i(TAG, "timeout");
      this.complete();
    }, TIMEOUT_MS);
    this.test(0);
  }

  /**
   * Destroying in the middle of a test publishes and stores nothing, as `complete` is not called.
   */
  override destroy(): void {
    this.stop();
    super.destroy();
  }

  private test(index: number): void {
    const definition = definitions[index];
    const video = testElement;
    // Also the normal end: after "4k" the index is 2, which has no definition.
    if (!definition || !video) {
      this.complete();
      return;
    }
    this.logger.i(TAG, "test: ", definition);
    this.listening = new AbortController();
    const { signal } = this.listening;
    const onEvent = () => {
      this.logger.i(TAG, "on video event. ", video.videoWidth, video.error);
      if (this.result) this.result[definition] = video.videoWidth > 0 && video.error === null;
      // The first of the three events decides. Without this, a later event of the same clip would
      // start the next test a second time.
      this.listening.abort();
      this.test(index + 1);
    };
    for (const event of ["error", "loadeddata", "loadedmetadata"])
      video.addEventListener(event, onEvent, { signal });
    video.src = hevcClips[definition];
    // The events say how it went.
    video.play().catch(() => {});
  }

  private complete(): void {
    this.logger.i(TAG, "complete result:", this.result);
    // Stops first, so that the timeout can't complete the test again.
    this.stop();
    MediaCapabilities.playHEVCTest = this.result;
    this.storage.write(STORAGE_KEY, this.result);
  }

  private stop(): void {
    // The element is shared by the page, so an instance without a running test must not empty it
    // under another one.
    if (this.deadline === undefined) return;
    this.timer.removeTimeout(this.deadline);
    this.deadline = undefined;
    this.listening.abort();
    testElement?.removeAttribute("src");
    testElement?.load();
  }
}

function isResult(value: unknown): value is HevcTestResult {
  return typeof value === "object" && value !== null && "fhd" in value && "4k" in value;
}
