import { readFile } from "node:fs/promises";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { type ClipResult, LongToShortType } from "#app/contract";
import { makeClip, makeMedia, readFrames, readStreams, secondOfColour } from "#testing";
import { TestClient } from "../test-client.ts";

const client = new TestClient();
let token: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
});
afterAll(() => client.end());

async function submit(film: string, request: object) {
  const { key } = await client.store("film.mp4", await readFile(await makeClip(film)), token);
  const form = { title: "Film.mp4", file_bs_key: key, aspect_ratio: "original", ...request };
  return client.ask("POST long-to-short/jobs", form, token);
}

const progress = async (id: string) =>
  (await client.ask(`GET long-to-short/jobs/${id}`, undefined, token)).data;

async function clipsOf(film: string, request: object): Promise<ClipResult[]> {
  const { data } = await submit(film, request);
  const end = await vi.waitFor(
    async () => {
      const answer = await progress(data.file_id);
      expect(answer.status).toMatch(/COMPLETED|FAILED/);
      return answer;
    },
    { timeout: 150_000, interval: 100 },
  );
  expect(end).toMatchObject({ status: "COMPLETED" });
  return end.clip_results;
}

/** The seconds of the test film that a clip shows, by their colours. */
async function secondsOf({ url }: ClipResult): Promise<number[]> {
  const frames = await readFrames(url, { width: 16, height: 16 });
  return [...new Set(frames.map((colourAt) => secondOfColour(...colourAt(5, 50))))];
}

test("each mode makes another kind of film out of the chosen interval", async () => {
  const interval = { clip_begin: 2.8, clip_end: 9.5 };
  const [[story], [clip, ...more], [whole]] = await Promise.all([
    clipsOf("spoken.mp4", { type: LongToShortType.STORYLINE_REFINEMENT, story_line_id: "4" }),
    clipsOf("spoken.mp4", {
      type: LongToShortType.RAW_CLIPS_EXTRACTION,
      ...interval,
      aspect_ratio: "9:16",
      raw_clip_option_ids: [],
      raw_clip_option_custom: "Find where it is watched",
    }),
    clipsOf("spoken.mp4", { type: LongToShortType.NO_CLIPPING, ...interval }),
  ]);

  if (!story || !clip || !whole) throw new Error("A mode made nothing");
  expect(story.draft_segments?.length).toBeGreaterThan(1);
  expect(story.description).toMatch(/We have made a short film.*Now watch it again/i);

  expect(more).toEqual([]);
  expect(clip).toMatchObject({ title: "Now watch it again", width: 360, height: 640 });
  const [segment] = clip.draft_segments ?? [];
  expect(segment?.start).toBeGreaterThan(6.57);
  expect(segment?.start).toBeLessThan(7.34);
  const length = (segment?.end ?? 0) - (segment?.start ?? 0);
  const streams = await readStreams(clip.url);
  for (const { duration } of streams) expect(Number(duration)).toBeCloseTo(length, 1);
  expect(await secondsOf(clip)).toEqual([7, 8, 9]);

  expect(whole).toMatchObject({
    title: "Film",
    width: 640,
    draft_segments: [{ start: 2.8, end: 9.5 }],
  });
  expect(Math.abs(whole.duration - 6.7)).toBeLessThan(0.2);
  expect(await secondsOf(whole)).toEqual([2, 3, 4, 5, 6, 7, 8, 9]);
});

test("a part that ends before the film's pictures begin shows the first of them", async () => {
  // As a film is cut without encoding: its pictures begin with the next key picture, after five seconds.
  const cut = ["-i", await makeClip("film-sparse.mp4"), "-ss", "0.5", "-c", "copy"];
  const film = await readFile(await makeMedia("cut.mp4", cut));
  const { key: file_bs_key } = await client.store("cut.mp4", film, token);
  const part = { type: LongToShortType.NO_CLIPPING, clip_begin: 0.5, clip_end: 4 };
  const [whole] = await clipsOf("film.mp4", { ...part, file_bs_key });
  if (!whole) throw new Error("There is no film");
  expect(await secondsOf(whole)).toEqual([5]);
  const [, sound] = await readStreams(whole.url);
  expect(Number(sound.duration)).toBeCloseTo(3.5, 1);
});

test("a silent film is cut between its scenes", async () => {
  const type = LongToShortType.RAW_CLIPS_EXTRACTION;
  const clips = await clipsOf("film-silent.mp4", { type, raw_clip_option_ids: ["1"] });
  expect(clips.length).toBeGreaterThan(1);
  for (const clip of clips) {
    const [{ start, end } = { start: 0, end: 0 }] = clip.draft_segments ?? [];
    const seconds = Array.from({ length: Math.round(end - start) }, (_, index) => start + index);
    expect(await secondsOf(clip)).toEqual(seconds);
  }
});

test("a job that can't be done says why, and one that was deleted ends", async () => {
  const foreign = { type: LongToShortType.NO_CLIPPING, file_bs_key: "nowhere" };
  expect(await submit("film.mp4", foreign)).toMatchObject({ status: 404 });
  expect(await submit("film.mp4", { type: 1 })).toMatchObject({ status: 400 });

  const everything = "Remove the short one, the picture and what I watch";
  const type = LongToShortType.STORYLINE_REFINEMENT;
  const film = await readFile(await makeClip("spoken.mp4"));
  const { key: file_bs_key } = await client.store("spoken.mp4", film, token);
  const request = { type, story_line_custom: everything, file_bs_key };
  const { data } = await submit("spoken.mp4", request);
  await expect
    .poll(() => progress(data.file_id), { timeout: 150_000 })
    .toMatchObject({ status: "FAILED", error_code: 7 });
  await client.ask(`POST assets/${data.file_id}/delete`, {}, token);
  expect(await progress(data.file_id)).toMatchObject({ status: "FAILED" });
  // The form still holds the film.
  expect(await submit("spoken.mp4", request)).toMatchObject({ status: 200 });
});
