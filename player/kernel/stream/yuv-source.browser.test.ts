/*
 * Plays made-up raw films whose pictures hold their own number in every byte, so that a wrongly
 * cut or wrongly timed picture shows in the samples the test canvas core has received. Size and
 * rate come from the file's name. The first test covers playing, seeking and starting later, the
 * second a name without a size.
 */
import { expect, test } from "vitest";
import { KEvents } from "#player/base";
import { drawWithTestCores, TestCore } from "#player/testing/canvas-core";
import { createTestPlayer } from "#player/testing/kernel-player";

drawWithTestCores();

/** Ten seconds of grey, each picture lighter than the one before, and half a picture more. */
function rawFilm(count: number, size: number): Uint8Array<ArrayBuffer> {
  // The half picture at the end must not count: 100.5 times 24 bytes still give 100 pictures.
  const film = new Uint8Array((count + 0.5) * size);
  for (let index = 0; index < count; index++) film.fill(index, index * size, (index + 1) * size);
  return film;
}

/** The number that was written into a picture, and its time in ms. */
const shown = () =>
  TestCore.last.samples.map(({ yuv }) => [yuv?.y.bytes[0], yuv?.v.bytes[0], yuv?.format.pts]);

test("raw pictures are shown at their times, also after a seek", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(new File([rawFilm(100, 24)], "grey_4x4_10.yuv"));
  await expect.poll(() => TestCore.last?.samples.length).toBeGreaterThan(10);
  // At 10 pictures a second each lasts 100 ms, so picture 2 is due at 200 ms. Comparing the first
  // bytes of y and v shows that both planes were cut from the same picture.
  expect(shown().slice(0, 3)).toEqual([0, 1, 2].map((index) => [index, index, 100 * index]));
  const [first] = TestCore.last.samples;
  expect(first?.yuv).toMatchObject({ y: { stride: 4 }, u: { stride: 2 }, v: { stride: 2 } });
  expect(kernel.totalVideoFrames).toBe(100);
  expect(video.duration).toBeCloseTo(10, 0);

  TestCore.last.showPictures();
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  kernel.currentVideoFrame = 77;
  await expect.poll(() => video.seeking).toBe(false);
  // The canvas no longer has the picture.
  TestCore.last.host.evt.emit(KEvents.DECODER_SEEK, { id: 1, hitCache: false });
  // Picture 77 at 100 ms each is due at 7700 ms, and it has to be the first one sent after the
  // seek.
  await expect.poll(() => shown()[0]).toEqual([77, 77, 7700]);
  expect(heard("error")).toEqual([]);

  TestCore.last.samples = [];
  kernel.load(new File([rawFilm(100, 24)], "grey_4x4_10.yuv"), { startFromSec: 5 });
  await expect.poll(() => TestCore.last.samples.length).toBeGreaterThan(1);
  // Five seconds at 100 ms a picture make number 50 the first one.
  expect(shown().slice(0, 2)).toEqual([50, 51].map((index) => [index, index, 100 * index]));
});

test("a file whose name says no size can't be shown", async () => {
  const { kernel, heard } = createTestPlayer();
  kernel.load(new File([rawFilm(10, 24)], "grey.yuv"));
  await expect.poll(() => heard("error").length).toBeGreaterThan(0);
  // The full stop after "error" belongs to the message for missing parameters; the one for an
  // unusable picture size goes on with a comma.
  expect(heard("error")[0]).toMatchObject({ details: 301, reason: /^yuv params error\. / });
});
