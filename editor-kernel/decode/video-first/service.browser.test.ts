import { expect, test } from "vitest";
import { mediaAddress } from "#testing/browser";
import { Bench, clip, draftOf, FRAME, secondOf } from "../testing/bench.ts";
import type { DecodedImageUnit } from "../video/decoded-image.ts";
import { Segments } from "./segments.ts";

const isFirstGeneration = true;

test("the timeline is cut at every start and end of a span", () => {
  const segments = new Segments([
    { refId: "a", start: 0, end: 5 },
    { refId: "b", start: 3, end: 8 },
  ]);
  expect(segments.points).toEqual([0, 3, 5, 8]);
  const spans = [0, 3, 5, 8].map((time) => [...segments.spansOf(segments.indexAt(time))]);
  expect(spans).toEqual([["a"], ["a", "b"], ["b"], []]);
});

test("it shows what the draft has at a time and plays across a cut", async () => {
  const bench = await Bench.start({ isFirstGeneration });
  bench.load(
    draftOf(clip(4, 5.6), clip(1, 2), clip(0, 2, mediaAddress("picture.png"))).fetchModel(),
  );
  for (const [time = 0, second] of [
    [0.5, 4],
    [2.5, 1],
    [1.5, 5],
  ]) {
    const units = await bench.still(time);
    expect(units.map(secondOf)).toEqual([second]);
  }
  expect((await bench.still(3.5)).map(({ assetPts }) => assetPts)).toEqual([0]);

  /** Source seconds by clip. */
  const seen = new Map<string, number>();
  let time = 1.1;
  const onFrame = ([unit]: DecodedImageUnit[]) => unit && seen.set(unit.referenceId, unit.assetPts);
  // On a clock of its own, so that a busy machine can't skip the cut.
  await bench.play(time, 2, onFrame, () => (time += 0.1));
  const [before = 0, after = 0] = seen.values();
  expect(before).toBeGreaterThan(5);
  expect(after).toBeGreaterThanOrEqual(1);
  expect(after).toBeLessThan(5);
  await bench.stop();
  expect(bench.films.every(({ paused }) => paused)).toBe(true);
});

test("an edit while it plays leaves the film where it is", async () => {
  const bench = await Bench.start({ isFirstGeneration });
  const draft = draftOf(clip(0, 8)).fetchModel();
  bench.load(draft);
  const playing = bench.play(5, 8);
  const reached = () => bench.films[0]?.currentTime ?? 0;
  await expect.poll(reached).toBeGreaterThan(5.1);
  // The last frame of a busy machine may be long ago.
  bench.tick(reached());
  bench.load(structuredClone(draft));
  bench.tick(reached());
  expect(reached()).toBeGreaterThanOrEqual(5);
  await bench.stop();
  await playing;
});

test("dead pictures and films are left out until they come", async () => {
  const bench = await Bench.start({ isFirstGeneration });
  // Picture and sound ask for it, and then for the reason.
  const film = mediaAddress("film-silent.mp4", { status: 410, times: 4 });
  const builder = draftOf(clip(0, 2, film));
  const address = mediaAddress("picture.png", { status: 410, times: 1 });
  const picture = builder.addSubAsset(clip(0, 2, address));
  builder.setDisplayRangeOfAsset(picture, { startTime: 0, endTime: 2 });
  bench.load(builder.fetchModel());
  expect(await bench.still(0.5)).toEqual([]);
  await expect.poll(() => bench.still(0.5)).toHaveLength(2);
});

test("late pictures time out, and a draft without pictures can't be shown", async () => {
  const bench = await Bench.start({ isFirstGeneration });
  await expect(bench.video.fetchDecodedImageUnits(0, FRAME)).rejects.toThrow(
    "SegmentRanges Invalid",
  );
  bench.load(draftOf(clip(0, 2, mediaAddress("film.mp4", { delay: 5000 }))).fetchModel());
  const late = { category: "tvd", code: 1, message: "fetchDecodedImageUnits pts:0 timeout:0.04" };
  await expect(bench.video.fetchDecodedImageUnits(0, FRAME)).rejects.toMatchObject(late);
});
