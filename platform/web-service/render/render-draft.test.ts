import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { TaskErrorCode } from "#app/contract";
import { BMVideoProjectModel, PaddingAreaOptionsType, type VideoTrackAssetModel } from "#draft";
import {
  makeClip,
  makeMedia,
  readFrames,
  readSamples,
  readStreams,
  secondOfColour,
} from "#testing";
import type { FilmFormat } from "./film-format.ts";
import { renderDraft } from "./render-draft.ts";

const folder = mkdtempSync(join(tmpdir(), "render-"));
afterAll(() => rmSync(folder, { recursive: true }));

type Range = [start: number, end: number];
const rangeOf = ([startTime, endTime]: Range) => ({ startTime, endTime });
let lastId = 0;

function clip(path: string, start: number, source: Range, more: VideoTrackAssetModel = {}) {
  const displayRange = rangeOf([start, start + source[1] - source[0]]);
  const base = { id: ++lastId, duration: 30, clipRange: rangeOf(source), displayRange };
  return { path, base: { base, volume: 1, speed: 1, ...more } };
}

const usual: FilmFormat = { width: 320, height: 180, frameRate: 25, vcodec: "h264", format: "mp4" };

/** The addresses of the draft are names of test clips. */
async function render(
  draft: BMVideoProjectModel,
  format = usual,
  signal = new AbortController().signal,
  report = () => {},
) {
  const fileOf = (name: string) => made[name]?.() ?? makeClip(name).catch(() => undefined);
  return renderDraft(BMVideoProjectModel.encode(draft).finish(), format, {
    fileOf,
    signal,
    report,
    folder,
  });
}

/** Each frame shows its number, bit by bit in black and white fields, and each tenth of a second clicks. */
const CODE_LENGTH = 10;
function codedFilm(): Promise<string> {
  const fields = Array.from({ length: CODE_LENGTH }, (_, bit) => {
    const place = `x=${bit}*iw/${CODE_LENGTH}:w=iw/${CODE_LENGTH}:h=ih`;
    return `drawbox=${place}:c=white:t=fill:enable='mod(floor((n+0.5)/${2 ** bit}),2)'`;
  });
  const clicks = "if(lt(mod(t,0.1),0.005),0.8*sin(2*PI*1000*mod(t,0.1)),0)";
  return makeMedia("coded.mp4", [
    "-f",
    "lavfi",
    "-i",
    `color=black:s=320x180:r=25:d=30,${fields.join()}`,
    "-f",
    "lavfi",
    "-i",
    `aevalsrc='${clicks}':s=48000:d=30`,
    "-c:v",
    "libx264",
    "-g",
    "50",
    "-c:a",
    "aac",
  ]);
}

/** Two pictures, one from second 0 and one from second 4, under ten seconds of sound. */
async function stillScreen(): Promise<string> {
  const pictures = ["-vf", "select='eq(n,0)+eq(n,100)'", "-fps_mode", "vfr", "-c:v", "libx264"];
  return makeMedia("still-screen.mp4", ["-i", await makeClip("film.mp4"), ...pictures]);
}

const made: Record<string, () => Promise<string>> = {
  "coded.mp4": codedFilm,
  "still-screen.mp4": stillScreen,
};

test("a film has the format that is asked for, and shows and plays what its draft says", async () => {
  const { COLOR, FRAME } = PaddingAreaOptionsType;
  const at = (assetTransform: object) => ({ propertyKeyFrames: [{ assetTransform }] });
  const half = at({ scaleX: 50, scaleY: 50 });
  const red = { currentType: COLOR, color: { red: 1, alpha: 1 } };
  const blurred = {
    currentType: FRAME,
    currentFrameBlurOptions: { type: 1, gaussianBlurRadius: 0.02 },
  };
  const text = { text: "█████", textColor: 0x00ff00, textColorAlpha: 100 };
  const shown = { id: ++lastId, displayRange: rangeOf([1, 2]) };
  const draft = {
    trackAssets: [
      clip("film.mp4", 0, [1, 2], { ...half, volume: 0.5, paddingAreaOptions: red }),
      clip("film.mp4", 1, [7, 8], { ...half, isMute: true, paddingAreaOptions: blurred }),
    ],
    subTrackAssets: [
      clip("film-silent.mp4", 0, [4, 5], at({ positionY: 85, scaleX: 20, scaleY: 20 })),
    ],
    compTextAssets: [
      {
        base: {
          base: shown,
          compInfo: { layerInfos: [{ textInfo: text }] },
          ...at({ positionY: 10, scaleX: 10, scaleY: 10 }),
        },
      },
    ],
  };
  const size = { width: 180, height: 322 };
  const film = await render(draft, {
    width: 180,
    height: 321,
    frameRate: 30,
    vcodec: "h265",
    format: "mov",
  });
  expect(film).toMatch(/\.mov$/);
  expect(await readStreams(film)).toMatchObject([
    {
      codec_name: "hevc",
      codec_tag_string: "hvc1",
      ...size,
      r_frame_rate: "30/1",
      nb_frames: "60",
    },
    { codec_name: "aac", duration: "2.000000" },
  ]);

  const frames = await readFrames(film, size);
  const seen = [0, 29, 30, 59].map((number) => {
    const colourAt = frames[number] ?? (() => [0, 0, 0] as const);
    const second = (x: number, y: number) => secondOfColour(...colourAt(x, y));
    const isGreen = colourAt(50, 10)[1] > 200 && colourAt(50, 10)[0] < 50;
    return { picture: second(30, 50), behind: second(50, 2), over: second(42, 85), isGreen };
  });
  // Red comes nearest to the colour of second 0.
  const [first, last] = [
    { picture: 1, behind: 0, over: 4, isGreen: false },
    { picture: 7, behind: 7, over: 7, isGreen: true },
  ];
  expect(seen).toEqual([first, first, last, last]);

  const samples = await readSamples(film);
  const loudest = (from: number, to: number) =>
    Math.max(...samples.subarray(from * 48000, to * 48000));
  // The film's tone reaches 1/8.
  expect(loudest(0.1, 0.9)).toBeCloseTo(0.0625, 2);
  expect(loudest(1.1, 1.9)).toBeLessThan(0.001);
});

test("over many cuts every frame is the right one and every sound in its place", async () => {
  let start = 0;
  // Neither begins nor ends on a frame. Some go back in the source, some play it on.
  const cuts = Array.from({ length: 40 }, (_, index) => {
    const from = index % 7 === 6 ? 29 - index * 0.6 : index * 0.7 + 0.0137;
    const length = 0.4 + (index % 5) * 0.011;
    start += length;
    return { from, start: start - length, end: start };
  });
  const film = await render({
    trackAssets: cuts.map(({ from, start, end }) =>
      clip("coded.mp4", start, [from, from + end - start]),
    ),
  });

  const frames = await readFrames(film, { width: CODE_LENGTH, height: 1 });
  expect(frames).toHaveLength(Math.round(start * 25));
  const numbers = frames.map((colourAt) =>
    Array.from({ length: CODE_LENGTH }, (_, bit) =>
      colourAt((bit + 0.5) * (100 / CODE_LENGTH), 0)[0] > 128 ? 2 ** bit : 0,
    ).reduce((sum, part) => sum + part),
  );
  const sourceOf = (time: number) => {
    // Sums of times are off by a little.
    const cut = cuts.find(({ end }) => time + 1e-6 < end);
    return cut ? cut.from + time - cut.start : 0;
  };
  expect(numbers).toEqual(
    frames.map((_, number) => Math.floor(sourceOf((number + 0.5) / 25) * 25)),
  );

  const samples = await readSamples(film);
  const late = cuts.flatMap(({ from, start, end }) => {
    const click = Math.ceil(from * 10 + 0.1) / 10;
    const expected = Math.round((start + click - from) * 48000);
    if (expected / 48000 + 0.01 > end) return [];
    const heard = samples.subarray(expected - 240).findIndex((sample) => Math.abs(sample) > 0.3);
    return [heard - 240];
  });
  expect(late.length).toBeGreaterThan(30);
  expect(Math.max(...late.map(Math.abs))).toBeLessThan(48);
});

test("a picture that stands for seconds is seen wherever its film is cut", async () => {
  const film = await render({
    trackAssets: [clip("still-screen.mp4", 0, [2, 3]), clip("still-screen.mp4", 1, [7, 8])],
  });
  const frames = await readFrames(film, { width: 320, height: 180 });
  const seen = frames.map((colourAt) => secondOfColour(...colourAt(5, 5)));
  expect(seen).toEqual([...Array(25).fill(0), ...Array(25).fill(4)]);
});

test("a film that ends within a frame doesn't show what follows in its source", async () => {
  const film = await render({ trackAssets: [clip("film.mp4", 0, [0.5, 2])] });
  const frames = await readFrames(film, { width: 320, height: 180 });
  expect(secondOfColour(...(frames.at(-1)?.(5, 5) ?? [0, 0, 0]))).toBe(1);
});

test("the pictures of a film that is drawn in stretches last equally long", async () => {
  const draft = { trackAssets: [clip("film.mp4", 0, [0, 3.23])] };
  const [pictures] = await readStreams(await render(draft, { ...usual, frameRate: 30 }));
  expect(pictures).toMatchObject({ nb_frames: "97", avg_frame_rate: "30/1" });
});

test("a film that fails or is stopped leaves nothing running, and a missing part fails it", async () => {
  const film = (name: string) => ({ trackAssets: [clip(name, 0, [0, 9])] });
  await expect(render(film("none.mp4"))).rejects.toMatchObject({ name: "JobFailure" });
  const years = { trackAssets: [clip("film.mp4", 0, [0, 1e9])] };
  await expect(render(years)).rejects.toMatchObject({ code: TaskErrorCode.DURATION_UNSUITABLE });
  const stopping = new AbortController();
  const large = { ...usual, width: 1920, height: 1080 };
  await expect(
    render(film("film.mp4"), large, stopping.signal, () => stopping.abort()),
  ).rejects.toMatchObject({ name: "AbortError" });
  const programs = execFileSync("ps", ["-A", "-o", "args"], { encoding: "utf8" });
  expect(programs).not.toContain(folder);
});
