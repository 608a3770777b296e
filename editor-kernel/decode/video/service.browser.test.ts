import { expect, test, vi } from "vitest";
import { BMAssetMediaType } from "#draft";
import { mediaAddress } from "#testing/browser";
import { Bench, clip, draftOf, FRAME, secondOf } from "../testing/bench.ts";
import type { DecodedImageUnit } from "./decoded-image.ts";

test("a seek shows the second of the source that the draft has there", async () => {
  const bench = await Bench.start();
  bench.load(draftOf(clip(4, 6), clip(0, 2)).fetchModel());
  for (const [time, second] of [
    [0.5, 4],
    [2.5, 0],
    [1.5, 5],
    [3.5, 1],
  ]) {
    const [unit, ...others] = await bench.still(time ?? 0);
    expect(others).toEqual([]);
    expect(unit && secondOf(unit)).toBe(second);
    expect(unit?.assetPts).toBeCloseTo(unit?.assetExpectedPts ?? -1);
  }
});

test("a seek that follows quickly lets the one before end, so that a drag shows pictures", async () => {
  const bench = await Bench.start();
  bench.load(draftOf(clip(0, 10)).fetchModel());
  await bench.still(0);
  const [film] = bench.films;
  bench.video.seek(3);
  bench.video.seek(6);
  expect(film?.currentTime).toBeCloseTo(3);
  bench.tick(6, false);
  // Longer than a frame has: on a busy machine the next one might come between.
  expect((await bench.video.fetchDecodedImageUnits(6, 10)).map(secondOf)).toEqual([3]);
  await expect.poll(async () => (await bench.still(6)).map(secondOf)).toEqual([6]);
});

test("the end of a draft shows its last picture", async () => {
  const bench = await Bench.start();
  bench.load(draftOf(clip(0, 1.1)).fetchModel());
  expect(await bench.still(1.1)).toHaveLength(1);
});

test("a film cut in ten places plays through one element without a seek", async () => {
  const bench = await Bench.start();
  const cuts = Array.from({ length: 10 }, (_, index) => clip(index * 0.6, (index + 1) * 0.6));
  bench.load(draftOf(...cuts).fetchModel());
  await bench.still(0);
  const [film] = bench.films;
  let seeks = 0;
  film?.addEventListener("seeking", () => seeks++);
  const seen = new Set<string>();
  const onFrame = ([unit]: DecodedImageUnit[]) => unit && seen.add(unit.referenceId);
  // On the film's own clock, so that a busy machine can't put it out of step.
  await bench.play(0, 5.9, onFrame, () => film?.currentTime ?? 0);
  expect(bench.films).toHaveLength(1);
  expect(seeks).toBe(0);
  expect(seen.size).toBeGreaterThan(3);
});

test("a clip from elsewhere in the source is in place when its time comes", async () => {
  const bench = await Bench.start();
  bench.load(draftOf(clip(0, 2), clip(7, 9)).fetchModel());
  const seen = new Set<number>();
  let time = 0;
  const onFrame = ([unit]: DecodedImageUnit[]) => unit && seen.add(secondOf(unit));
  // On a clock of its own, so that a busy machine can't skip a second.
  await bench.play(0, 2.8, onFrame, () => (time += 0.04));
  expect([...seen]).toEqual([0, 1, 7]);
});

test("while the playhead rests, the next clips get ready for a play", async () => {
  const bench = await Bench.start();
  const next = mediaAddress("film.mp4?next");
  bench.load(draftOf(clip(0, 1), clip(5, 6, next), clip(0, 8)).fetchModel());
  await bench.still(0.5);
  expect(bench.films).toHaveLength(1);
  bench.rest(0.5);
  const film = bench.films.find(({ src }) => src === next);
  await expect.poll(() => film?.currentTime).toBeCloseTo(5);
  // It stays in place while the same frame is drawn again.
  await bench.still(0.5);
  bench.load(draftOf(clip(0, 1), clip(7, 8, next)).fetchModel());
  bench.rest(0.5);
  await expect.poll(() => film?.currentTime).toBeCloseTo(7);
  expect(bench.films.filter(({ src }) => src === next)).toEqual([film]);
});

test("edits reload nothing that stays, and notice a changed address", async () => {
  const bench = await Bench.start();
  const builder = draftOf(clip(0, 2), clip(5, 7));
  const draft = builder.fetchModel();
  bench.load(draft);
  await bench.play(0, 0.3);
  const made = bench.videos.length;
  for (let edit = 0; edit < 10; edit++) {
    bench.load(structuredClone(draft));
    await bench.play(0, 0.1);
    await bench.stop();
  }
  expect(bench.videos.length).toBe(made);

  const changed = structuredClone(draft);
  const [first] = changed.trackAssets ?? [];
  if (first) first.path = mediaAddress("film-silent.mp4");
  bench.load(changed);
  await bench.still(0.5);
  expect(bench.videos.at(-1)?.src).toContain("film-silent.mp4");
});

test("a clip and its copy below it part when one gets another speed", async () => {
  const bench = await Bench.start();
  const builder = draftOf(clip(0, 8));
  const copy = builder.addSubAsset(clip(0, 8));
  builder.setDisplayRangeOfAsset(copy, { startTime: 0, endTime: 8 });
  const draft = builder.fetchModel();
  bench.load(draft);
  await bench.still(0);
  expect(bench.films).toHaveLength(1);

  const changed = structuredClone(draft);
  const film = changed.trackAssets?.[0]?.base;
  if (film) film.speed = 2;
  bench.load(changed);
  expect((await bench.still(1.5)).map(secondOf).sort()).toEqual([1, 3]);
});

test("a film that turns out to be a still picture is shown as one", async () => {
  const bench = await Bench.start();
  const draft = draftOf(clip(0, 2, mediaAddress("picture.png"))).fetchModel();
  const [asset = {}] = draft.trackAssets ?? [];
  asset.mediaType = BMAssetMediaType.ASSET_MEDIA_TYPE_VIDEO;
  bench.load(draft);
  await expect(bench.video.fetchDecodedImageUnits(0, FRAME)).rejects.toMatchObject({ code: 1 });
  asset.mediaType = BMAssetMediaType.ASSET_MEDIA_TYPE_STATIC_IMAGE;
  bench.load(draft);
  expect(await bench.still(0)).toHaveLength(1);
});

test("dead pictures and films are left out until they come", async () => {
  const bench = await Bench.start();
  const failed: string[] = [];
  bench.pool.on("mediaObjectFatalError", ({ uuid }) => failed.push(uuid));
  const builder = draftOf(clip(0, 2));
  for (const address of [
    mediaAddress("picture.png"),
    mediaAddress("picture.png", { status: 404, times: 2 }),
    // Picture and sound ask for it, and then for the reason.
    mediaAddress("film-silent.mp4", { status: 404, times: 4 }),
  ])
    builder.setDisplayRangeOfAsset(builder.addSubAsset(clip(0, 2, address)), {
      startTime: 0,
      endTime: 2,
    });
  bench.load(builder.fetchModel());
  const units = await bench.still(0.5);
  expect(units.map(({ image }) => [image.width, image.height])).toEqual([
    [640, 360],
    [640, 360],
  ]);
  await expect.poll(() => bench.still(0.5)).toHaveLength(4);
  expect(failed, "each is told once").toEqual([...new Set(failed)]);
});

test("a frame that waits too long times out, and its other pictures are released", async () => {
  const bench = await Bench.start();
  const builder = draftOf(clip(0, 2));
  const slow = builder.addSubAsset(clip(0, 2, mediaAddress("film.mp4", { delay: 3000 })));
  builder.setDisplayRangeOfAsset(slow, { startTime: 1, endTime: 2 });
  bench.load(builder.fetchModel());
  await bench.still(0.5);
  const close = vi.spyOn(ImageBitmap.prototype, "close");
  bench.video.seek(1.5);
  await expect.poll(() => bench.films[0]?.readyState).toBe(4);
  const started = performance.now();
  await expect(bench.video.fetchDecodedImageUnits(1.5, FRAME)).rejects.toMatchObject({
    category: "tvd",
    code: 1,
  });
  expect(performance.now() - started).toBeLessThan(1500); // The film comes after twice that time.
  expect(close).toHaveBeenCalledTimes(1);
  expect(await bench.video.fetchDecodedImageUnits(9, FRAME)).toEqual([]);
});
