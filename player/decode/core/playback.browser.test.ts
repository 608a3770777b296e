/*
 * Plays whole films through VideoDecProxy in a browser and judges it by what the canvas shows and
 * what the bus tells. A stage plays the kernel's part, an inline feeder cuts a film into payloads,
 * and show() joins both to a core that has become ready or has failed. The expected colour changes
 * with the second of the film, so the hue of one pixel tells which second is on show. Workers and
 * the element answer in their own time, so what depends on them is polled for.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { CodecType, Decoder, KEvents, VideoRendererType } from "#player/base";
import { createDecodeStage, type DecodeStage } from "#player/testing/decode-stage";
import { createInlineFeeder } from "#player/testing/feeder";
import { mediaAddress, SECOND_COLOURS } from "#testing/browser";
import type { DecMediaInfo } from "../contracts.ts";
import { VideoDecProxy } from "./video-dec-proxy.ts";

/** Starts the core and gives it the whole film, as the kernel does. After it may come pictures of the element's. */
async function show(
  stage: DecodeStage,
  film: string,
  bitDepth = 8,
  descriptions: DecMediaInfo[] = [],
  next?: Decoder,
): Promise<VideoDecProxy> {
  const answer = await fetch(mediaAddress(film));
  const feeder = createInlineFeeder({ typeSupported: { hevc: false } });
  feeder.load(new Uint8Array(await answer.arrayBuffer())).end();
  stage.cOutput.updateRendererType(VideoRendererType.canvas);
  // Collected before the core exists, so that no early answer is missed.
  const ready = stage.collect(KEvents.DEC_VIDEO_READY);
  const core = new VideoDecProxy(stage.context);
  onTestFinished(() => core.destroy());
  core.init(CodecType.hevc, bitDepth);
  for (const info of descriptions) core.setMediaInfo(info);
  stage.context.evt.emit(KEvents.VIDEO_RENDERER_CHANGE, { enabled: true, type: "canvas" });
  // Opens a span from second 0 without an end. Without it isCanvasRenderer would be false and the
  // output would go to the element.
  core.decoderChange(Decoder.wasm, 0);
  // Sound segments are counted before the data go in: until there is one, the workers are told -1
  // for time 0.
  for (const data of feeder.payloads(KEvents.PARSING_DATA)) core.onParsingData(data);
  for (const data of feeder.payloads(KEvents.RAW_DATA)) core.appendData(data);
  // For a decoder other than wasm, decoderChange ends the data by itself.
  if (next) core.decoderChange(next, 10);
  else core.endOfData();
  // An error ends the wait too, so a test that must run without errors has to look at stage.errors
  // itself.
  await expect.poll(() => ready.length + stage.errors.length).toBeGreaterThan(0);
  return core;
}

/** Deep pictures are drawn darker, so only the mixture counts. */
function hueOf(red: number, green: number, blue: number): string {
  // A channel counts when it is above 60% of the strongest. With 200, 100, 40 the limit is 120,
  // which gives "100"; black gives "000", as 0 is not above 0.
  const strongest = Math.max(red, green, blue);
  return [red, green, blue].map((value) => (value > 0.6 * strongest ? 1 : 0)).join("");
}

/**
 * The colour is read as a hex number and split by bytes: "#ff8000" becomes 255, 128, 0, and with a
 * limit of 153 the hue "100".
 */
function hueOfSecond(second: number): string {
  const value = Number.parseInt(SECOND_COLOURS[second].slice(1), 16);
  return hueOf(value >> 16, (value >> 8) & 255, value & 255);
}

const hueShown = (stage: DecodeStage) => {
  const [red, green, blue] = stage.pixelAt(0.05, 0.1);
  return hueOf(red, green, blue);
};

test.each([
  ["film-hevc.mp4", 8, {}],
  ["film-hevc-10bit.mp4", 10, {}],
  ["film-hevc.mp4", 8, { maxVideoDecThreads: 1 }],
  ["film-hevc.mp4", 8, { mainThreadDecoding: true, mainThreadRendering: true }],
  ["film-hevc-10bit.mp4", 10, { preferCanvasType: "canvas2d" }],
] as const)("%s of %i bits is shown in step with the sound, %o", async (film, bits, options) => {
  const stage = createDecodeStage("film.mp4", options);
  await show(stage, film, bits);
  await expect.poll(() => hueShown(stage)).toBe(hueOfSecond(0));
  const { video } = stage;
  // One thread for everything is slower.
  video.playbackRate = "mainThreadDecoding" in options ? 1 : 2;
  const delays: number[] = [];
  stage.context.evt.on(KEvents.RENDERER_DRAW, ({ mediaTime, presentationTime }) => {
    // On a busy machine the page hears of it late, and the sound may have gone on or been held.
    const heardAfter = video.paused ? 0 : (performance.now() - presentationTime) / 1000;
    // At rate 2, an element at 3.10 and a picture of 3.04 are 0.03 s of real time apart; if the
    // event was heard 0.03 s after the drawing, the delay is 0.
    delays.push((video.currentTime - mediaTime) / video.playbackRate - heardAfter);
  });
  await video.play();
  while (video.currentTime < 5) await new Promise((resolve) => setTimeout(resolve, 100));
  // The median, so that a few late pictures don't decide. slice() cuts the fraction off: of 5
  // delays it starts at index 2. If nothing was drawn, the value is undefined and the next check
  // fails.
  const [middle] = delays.sort((a, b) => a - b).slice(delays.length / 2);
  // With 0 digits this allows less than half a second either way.
  expect(middle).toBeCloseTo(0, 0);
  // The core gets no seek here: it learns of the jump from the element's time in pushState.
  video.currentTime = 9.5;
  await expect.poll(() => video.ended).toBe(true);
  await expect.poll(() => hueShown(stage)).toBe(hueOfSecond(9));
  expect(stage.errors).toEqual([]);
});

test("seeks show the picture of their time, and of several quick ones the last counts", async () => {
  const stage = createDecodeStage("film.mp4");
  const core = await show(stage, "film-hevc.mp4");
  const answers = stage.collect(KEvents.DECODER_SEEK);
  let id = 0;
  const seek = (sec: number) => {
    stage.video.currentTime = sec;
    core.seek(sec, ++id);
  };
  // Forwards, back, within one second, to the start and to the very end, where second 10 has no
  // colour and that of second 9 has to stay.
  for (const sec of [7.5, 2.5, 2.7, 0, 10, 4.5]) {
    seek(sec);
    await expect.poll(() => hueShown(stage)).toBe(hueOfSecond(Math.min(9, Math.floor(sec))));
  }
  // The first of these goes to the renderer. The other two come before its answer and share one
  // pending place, so 5.5 replaces 8.5, whose id is asked of nobody.
  for (const sec of [1.5, 8.5, 5.5]) seek(sec);
  await expect.poll(() => hueShown(stage)).toBe(hueOfSecond(5));
  expect(answers.map((answer) => answer.id)).not.toContain(id - 1);
  expect(answers.every(({ hitCache }) => hitCache)).toBe(true);

  // The late answer to an earlier seek doesn't end the one that is under way.
  const asked = stage.collect(KEvents.RENDERER_SEEK);
  // This seek has id 10 and waits for the renderer, while the made-up answer carries id 9. If that
  // answer cleared the seek, the next one, id 11, would go to the renderer as well. As it is, 11
  // waits and then goes to the decoder, so the renderer answers for 10 alone.
  seek(7.5);
  stage.context.evt.emit(KEvents.DECODER_SEEK, { hitCache: true, id: id - 1 });
  seek(3.5);
  await expect.poll(() => hueShown(stage)).toBe(hueOfSecond(3));
  expect(asked.map((answer) => answer.id)).toEqual([id - 1]);
  expect(stage.errors).toEqual([]);
});

test("steps go from picture to picture, and a screenshot has the size of the film", async () => {
  const stage = createDecodeStage("film.mp4");
  const core = await show(stage, "film-hevc.mp4");
  const steps = stage.collect(KEvents.STEP);
  const screenshots = stage.collect(KEvents.SCREENSHOT);
  const drawn = stage.collect(KEvents.RENDERER_DRAW);
  stage.video.currentTime = 3.5;
  core.seek(3.5, 1);
  // Pictures are 40 ms apart here, so 3.5 s falls into the one that lasts from 3.48 to 3.52.
  await expect.poll(() => drawn.at(-1)?.mediaTime).toBe(3.48);
  await expect.poll(() => core.waiting).toBe(false);
  const times: number[] = [];
  for (const type of ["next", "next", "prev"] as const) {
    core.step(type);
    await expect.poll(() => steps.length).toBe(times.length + 1);
    times.push(steps.at(-1)?.time ?? -1);
    await new Promise((resolve) => setTimeout(resolve, 200));
  }
  expect(times).toEqual([3520, 3560, 3520]);
  core.screenshot({ id: "shot" });
  await expect.poll(() => screenshots.length).toBe(1);
  expect(screenshots[0]).toMatchObject({ id: "shot", pts: 3520 });
  // An event without an image leaves both sizes undefined, and the check below fails.
  const image = "image" in screenshots[0] ? screenshots[0].image : undefined;
  expect([image?.width, image?.height]).toEqual([640, 360]);
});

// Both descriptions come before the decoder is ready, so the second replaces the first and is
// handed on in onDecoderReady. Turned by 90 degrees, 640 by 360 becomes 360 by 640.
test("what becomes known of a film while its decoder starts counts at once", async () => {
  const stage = createDecodeStage("film.mp4");
  const core = await show(stage, "film-hevc.mp4", 8, [{}, { rotation: 90 }]);
  const screenshots = stage.collect(KEvents.SCREENSHOT);
  await expect.poll(() => stage.pixelAt(0.5, 0.1)[3]).toBe(255);
  core.screenshot({});
  await expect.poll(() => screenshots.length).toBe(1);
  expect(screenshots).toMatchObject([{ image: { width: 360, height: 640 } }]);
});

// Needs no film and no init: the answers come from the spans and the element's time, which stays
// at 0. The span from 8 doesn't hold 0; a change at 0 drops it and opens another; an end at 4
// leaves 0 inside; one at 0 drops the span again.
test("who draws is what was said last of a time or an earlier one", () => {
  const core = new VideoDecProxy(createDecodeStage("film.mp4").context);
  onTestFinished(() => core.destroy());
  const drawsAfter = (decoder: Decoder, sec: number) => {
    core.decoderChange(decoder, sec);
    return core.isCanvasRenderer;
  };
  // A level was to begin at second 8, then the viewer went back to the start.
  expect(drawsAfter(Decoder.wasm, 8)).toBe(false);
  expect(drawsAfter(Decoder.wasm, 0)).toBe(true);
  expect(drawsAfter(Decoder.buildin, 4)).toBe(true);
  expect(drawsAfter(Decoder.buildin, 0)).toBe(false);
  // An element that is sent there stands a little before.
  expect(drawsAfter(Decoder.wasm, 0.0000004)).toBe(true);
});

// The wasm pictures end at second 10 and decoderChange tells the decoder so. Near 9.7 few are
// left, and without that end the wait for more could hold the element for good.
test("nobody waits for more pictures than there are before the element takes over", async () => {
  const stage = createDecodeStage("film.mp4");
  const core = await show(stage, "film-hevc.mp4", 8, [], Decoder.buildin);
  const { video } = stage;
  await video.play();
  video.currentTime = 9.7;
  core.seek(9.7, 1);
  await expect.poll(() => video.ended).toBe(true);
});

test("the sound goes on when the viewer leaves the canvas while it waits for pictures", async () => {
  const stage = createDecodeStage("film.mp4");
  const core = await show(stage, "film-hevc.mp4");
  const { context, video } = stage;
  // The canvas now has the seconds from 0 up to 5, so the wait below begins inside its span and
  // the jump to 7 leaves it. pushState then switches the output and emits DEC_VIDEO_READY, on
  // which onReady plays the element again.
  core.decoderChange(Decoder.buildin, 5);
  await video.play();
  context.evt.emit(KEvents.DECODER_WAITING, undefined);
  expect(video.paused).toBe(true);
  video.currentTime = 7;
  await expect.poll(() => video.paused).toBe(false);
});

test("in a hidden page the film goes on", async () => {
  const stage = createDecodeStage("film.mp4");
  await show(stage, "film-hevc.mp4");
  // The callback is dropped, so the frame loop stands still and the interval of followVisibility
  // has to push the state.
  const frames = vi.spyOn(globalThis, "requestAnimationFrame").mockReturnValue(0);
  onTestFinished(() => frames.mockRestore());
  stage.context.evt.emit(KEvents.VISIBILITY_CHANGE, { hidden: true });
  const drawn = stage.collect(KEvents.RENDERER_DRAW);
  await stage.video.play();
  await expect.poll(() => drawn.at(-1)?.mediaTime).toBeGreaterThan(2);
  expect(stage.video.ended).toBe(false);
});

test("the viewer's pause outlasts a wait for pictures", async () => {
  const stage = createDecodeStage("film.mp4");
  const core = await show(stage, "film-hevc.mp4");
  const { evt } = stage.context;
  await stage.video.play();
  evt.emit(KEvents.DECODER_WAITING, undefined);
  // pausedOnWaiting is false because the element was playing when the wait began; the pause itself
  // comes from the wait.
  expect([core.waiting, core.pausedOnWaiting, stage.video.paused]).toEqual([true, false, true]);
  // A seek has found its picture, but there are not enough yet to go on.
  evt.emit(KEvents.DECODER_SEEK, { hitCache: true, id: 1 });
  expect(core.waiting).toBe(true);
  evt.emit(KEvents.DEC_VIDEO_READY, undefined);
  expect([core.waiting, stage.video.paused]).toEqual([false, false]);
  evt.emit(KEvents.DECODER_WAITING, undefined);
  // This is how a pause during the wait is told: onReady plays just when the value is false.
  core.pausedOnWaiting = true;
  evt.emit(KEvents.DEC_VIDEO_READY, undefined);
  expect(stage.video.paused).toBe(true);
});

test("after the end of a core no worker and no canvas is left", async () => {
  // Spied on before the stage is made, so calls on all workers of the page count. show() destroys
  // the core once more when the test is over, so destroy() has to bear a second call.
  const stopped = vi.spyOn(Worker.prototype, "terminate");
  onTestFinished(() => stopped.mockRestore());
  const stage = createDecodeStage("film.mp4");
  const core = await show(stage, "film-hevc.mp4");
  core.destroy();
  expect(stopped).toHaveBeenCalledTimes(2);
  expect(document.querySelector("canvas")).toBeNull();
});
