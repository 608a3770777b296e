/*
 * Checks when the renderer draws, waits and asks for more, with made-up pictures 40 ms apart and a
 * clock that the tests move through `updateState`. The renderer runs on the page with its real
 * timer, so drawing happens some time after a call and is polled for, while steps, seeks and
 * changes of output report before the call returns. Several expectations rest on the threshold of
 * 3 pictures that a new renderer starts with.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { KEvents } from "#player/base";
import { createDecodeStage } from "#player/testing/decode-stage";
import { createQuadrants } from "#player/testing/yuv-quadrants";
import { readClocks } from "../worker-link.ts";
import type { RendererState } from "../worker-messages.ts";
import { CanvasRenderer } from "./canvas-renderer.ts";

const state: RendererState = {
  streamTime: 0,
  width: 320,
  height: 180,
  stoped: false,
  output: "canvas",
  maxFrameBufLen: 16,
  pictMode: 0,
};

/** A renderer that holds pictures of these times, in ms. */
function createRenderer(...times: number[]) {
  const { context, collect } = createDecodeStage("film.mp4");
  const renderer = new CanvasRenderer(context.logger, context.evt);
  // Stops the renderer's timer, which would otherwise go on after the test.
  onTestFinished(() => renderer.destroy());
  renderer.init(1, context.getDecConfig(), document.createElement("canvas"), readClocks());
  // With three or more pictures the renderer becomes ready in this loop, before a test can listen
  // for it.
  for (const time of times) renderer.append(createQuadrants(320, 180, 8, time));
  return { renderer, collect };
}

test("the first picture shows though the sound begins earlier, and the next one in its time", async () => {
  const { renderer, collect } = createRenderer(3120, 3160, 3200, 3240);
  const drawn = collect(KEvents.RENDERER_DRAW);
  renderer.updateState(state);
  await expect.poll(() => drawn.length).toBe(1);
  // Gives the timer many turns: 3160 is far ahead of a clock at 0, so no second picture may
  // follow.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(drawn.map(({ mediaTime }) => mediaTime)).toEqual([3.12]);
});

test("the picture goes back with the clock, also where nobody has sought", async () => {
  const { renderer, collect } = createRenderer(0, 40, 80, 120, 160);
  const drawn = collect(KEvents.RENDERER_DRAW);
  for (const streamTime of [130, 50]) {
    renderer.updateState({ ...state, streamTime });
    // The start of the picture that covers the time: 130 gives 3 * 0.04 = 0.12 s, and 50 gives
    // 0.04 s.
    const due = Math.floor(streamTime / 40) * 0.04;
    await expect.poll(() => drawn.at(-1)?.mediaTime).toBe(due);
  }
});

test("a step counts from the clock, also while earlier pictures are still to be drawn", async () => {
  const { renderer, collect } = createRenderer(0, 40, 80, 120, 160);
  const drawn = collect(KEvents.RENDERER_DRAW);
  const steps = collect(KEvents.STEP);
  renderer.updateState(state);
  await expect.poll(() => drawn.length).toBe(1);
  // No timer runs between here and the steps. The first step itself draws 40 and 80, which are due
  // at 90, and moves to 120; the second draws 120 and moves to 160.
  renderer.updateState({ ...state, streamTime: 90 });
  renderer.step("next");
  renderer.step("next");
  expect(steps.map(({ time }) => time)).toEqual([120, 160]);
});

test("a canvas that is shown again waits for new pictures, without the old one", async () => {
  const { renderer, collect } = createRenderer(0, 40, 80);
  const drawn = collect(KEvents.RENDERER_DRAW);
  const waits = collect(KEvents.DECODER_WAITING);
  const ready = collect(KEvents.DEC_VIDEO_READY);
  renderer.updateState({ ...state, streamTime: 100 });
  await expect.poll(() => drawn.length).toBe(3);
  renderer.updateState({ ...state, streamTime: 200, output: "video" });
  expect(waits).toHaveLength(0);
  // The buffer has run dry at 80, so going back to the canvas starts one wait.
  renderer.updateState({ ...state, streamTime: 5000 });
  // A new size normally redraws the last picture, but the change of output has dropped it: still 3
  // drawn.
  renderer.updateState({ ...state, streamTime: 5000, width: 640 });
  expect([waits.length, ready.length, drawn.length]).toEqual([1, 0, 3]);
  renderer.append(createQuadrants(320, 180, 8, 5000));
  // One picture is below the threshold of 3; the end of the data is what lets it be drawn.
  renderer.endOfData(true);
  await expect.poll(() => drawn.at(-1)?.mediaTime).toBe(5);
});

test("a seek to just behind the pictures that it holds lets the decoder go on", async () => {
  const { renderer, collect } = createRenderer(0, 40, 80, 120, 160);
  const drawn = collect(KEvents.RENDERER_DRAW);
  const buffers = collect(KEvents.RENDERER_BUF_UPDATE);
  renderer.updateState(state);
  await expect.poll(() => drawn.length).toBe(1);
  expect(buffers.at(-1)?.needMore).toBe(false);
  // The last picture starts at 160, so this seek finds none. The threshold then rises from 3 to
  // the 16 of `maxFrameBufLen`, and the pictures that were enough before are now too few.
  renderer.seek(210, 1);
  expect(buffers.at(-1)?.needMore).toBe(true);
});

test("a screenshot without a graphics processor is an error, and no blank picture", async () => {
  const { renderer, collect } = createRenderer(0, 40, 80, 120);
  const drawn = collect(KEvents.RENDERER_DRAW);
  const screenshots = collect(KEvents.SCREENSHOT);
  renderer.updateState(state);
  await expect.poll(() => drawn.length).toBe(1);
  // Mocked on the prototype, since the renderer keeps its context to itself, and only after the
  // first picture has been drawn normally.
  const lost = vi.spyOn(WebGLRenderingContext.prototype, "isContextLost").mockReturnValue(true);
  onTestFinished(() => lost.mockRestore());
  renderer.screenshot({ id: "lost" });
  await expect.poll(() => screenshots.length).toBe(1);
  expect(screenshots).toMatchObject([{ id: "lost", errorMessage: "image data null" }]);
});
