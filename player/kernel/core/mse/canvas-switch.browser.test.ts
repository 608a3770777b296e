import { expect, test, vi } from "vitest";
import { KEvents } from "#player/base";
import { drawWithTestCores, TestCore } from "#player/testing/canvas-core";
import { createTestPlayer } from "#player/testing/kernel-player";
import { mediaAddress } from "#testing/browser";

drawWithTestCores();

test("the canvas shows what the element can't decode, and the sound waits for it", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("film-hevc.mp4"));
  // The parameter sets, and the pictures of ten seconds.
  await expect.poll(() => TestCore.last?.samples.length).toBe(251);
  const core = TestCore.last;
  expect(core.calls).toEqual(["init hevc 8", "wasm from 0"]);
  expect(heard("videoRendererChange")).toMatchObject([
    { enabled: true, type: "canvas", canvas: expect.any(HTMLCanvasElement) },
  ]);
  // Without pictures "play" is only remembered.
  await video.play();
  expect([video.paused, core.pausedOnWaiting]).toEqual([true, false]);
  video.pause();
  expect(core.pausedOnWaiting).toBe(true);
  core.showPictures();
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  await video.play();
  video.currentTime = 7;
  await expect.poll(() => core.calls.at(-1)).toBe("seek 7");

  // Starved: the element waits without the viewer's doing.
  Object.assign(core, { waiting: true, pausedOnWaiting: false });
  core.host.evt.emit(KEvents.DECODER_WAITING, undefined);
  expect(video.paused).toBe(true);
  expect(core.pausedOnWaiting).toBe(false);
  // Whoever shows that it waits has to hear of the end too, though nothing plays.
  const onCanPlay = vi.fn();
  video.addEventListener("canplay", onCanPlay);
  core.showPictures();
  expect(onCanPlay).toHaveBeenCalledOnce();

  kernel.load(mediaAddress("film.mp4"));
  expect(core.calls.at(-1)).toBe("destroy");
  expect(heard("videoRendererChange").at(-1)).toMatchObject({ type: "video" });
  await expect.poll(() => video.videoWidth).toBe(640);
  expect(heard("error")).toEqual([]);
});

test("whoever hears that the canvas gives way to the next source may end the kernel", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("film-hevc.mp4"));
  await expect.poll(() => heard("videoRendererChange")).toHaveLength(1);
  kernel.once("videoRendererChange", () => kernel.destroy());
  kernel.load(mediaAddress("film.mp4"));
  expect([kernel.monitorData, video.getAttribute("src")]).toEqual([null, null]);
});

test("without a decoder such a film is an error that says so", async () => {
  const { kernel, heard } = createTestPlayer({ wasmDecoderEnabled: false });
  kernel.load(mediaAddress("film-hevc.mp4"));
  await expect.poll(() => heard("error")).toHaveLength(1);
  expect(heard("error")).toMatchObject([{ details: 108, reason: "buildin hevc dec no width." }]);
});
