import { describe, expect, it, onTestFinished, vi } from "vitest";
import { BMVideoProjectModel } from "#draft";
import { NetworkLine } from "#player/testing/network-line";
import { mediaAddress, secondOfColour } from "#testing/browser";
import { film, samples, sound } from "../lab/samples.ts";
import { startPreview } from "../lab/start-preview.ts";
import { KEvents } from "../vocabulary/events.ts";
import type { PreviewPlayerImpl, PreviewPlayerOptions } from "./preview-player.ts";
import type { KEventName } from "./public-events.ts";

const filmAddress = mediaAddress("film.mp4");
const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

interface Look {
  /** The second of the test film whose colour is seen at a place from the top left, 0 to 1. */
  look(x: number, y: number): number;
}

/**
 * Looks at the canvas. A canvas that the page draws on can be read only right after a frame, so each
 * is copied; the frames of a worker come a moment later and stay.
 */
function watch(player: PreviewPlayerImpl, canvas: HTMLCanvasElement, useWebWorker: boolean): Look {
  const copy = new OffscreenCanvas(160, 90);
  const context = copy.getContext("2d", { willReadFrequently: true });
  const take = () => context?.drawImage(canvas, 0, 0, copy.width, copy.height);
  if (!useWebWorker) player.on(KEvents.PLAYBACK_TIME_UPDATE, take);
  return {
    look(x, y) {
      if (useWebWorker) take();
      // The engine draws the bottom row first.
      const place = [x * copy.width, (1 - y) * copy.height] as const;
      const [red = 0, green = 0, blue = 0] = context?.getImageData(...place, 1, 1).data ?? [];
      return secondOfColour(red, green, blue);
    },
  };
}

type Options = Partial<PreviewPlayerOptions> & { useWebWorker?: boolean };

async function start(options: Options = {}) {
  const canvas = document.createElement("canvas");
  canvas.style.cssText = "display: block; width: 320px; height: 180px";
  document.body.append(canvas);
  const player = await startPreview({ canvas, ...options });
  const events: KEventName[] = [];
  for (const event of Object.values(KEvents)) {
    if (event !== KEvents.PLAYBACK_TIME_UPDATE) player.on(event, () => events.push(event));
  }
  onTestFinished(() => {
    player.detachCanvas();
    player.destroy();
    canvas.remove();
  });
  return { player, canvas, events, ...watch(player, canvas, options.useWebWorker === true) };
}

const next = (player: PreviewPlayerImpl, event: KEventName) =>
  new Promise<void>((resolve) => player.once(event, () => resolve()));

async function show(player: PreviewPlayerImpl, draft: BMVideoProjectModel) {
  const drawn = next(player, KEvents.DRAFT_FIRST_FRAME_RENDERED);
  expect(await player.setEditorDraft(draft, true)).toBe(true);
  await drawn;
}

/** Waits for these seconds of the test film at the left edge and in the overlay at the top right. */
async function expectSeconds({ look }: Look, main: number, overlay = main) {
  const seconds = () => [look(0.03, 0.5), look(0.69, 0.14)];
  await expect.poll(seconds).toEqual([main, overlay]);
}

/** Settles with the first frame for which this holds, before the next one is drawn. */
const untilTime = (player: PreviewPlayerImpl, isReached: (seconds: number) => boolean) =>
  new Promise<void>((resolve) => {
    const onFrame = (seconds: number) => {
      if (!isReached(seconds)) return;
      player.off(KEvents.PLAYBACK_TIME_UPDATE, onFrame);
      resolve();
    };
    player.on(KEvents.PLAYBACK_TIME_UPDATE, onFrame);
  });

const playUntil = (player: PreviewPlayerImpl, seconds: number) =>
  untilTime(player, (time) => time > seconds);

describe.each([
  ["on the page", {}],
  ["in the engine worker", { useWebWorker: true }],
  ["with the first-generation decoding", { useNewMtvd2: false }],
])("drawn %s", (_name, options) => {
  it("shows the right picture of every clip after each seek, and while it plays", async () => {
    const preview = await start(options);
    const { player } = preview;
    await show(player, samples.everything(mediaAddress));
    expect(player.duration).toBe(10);
    for (const [time, main, overlay] of [
      [1.5, 5, 7],
      [2.5, 0, 8],
      [0.5, 4, 4],
      [7.5, 7, 7],
    ] as const) {
      player.seek(time);
      await expectSeconds(preview, main, overlay);
    }

    player.seek(1.5);
    await player.play();
    await playUntil(player, 2.1);
    player.pause();
    // On a busy machine the next frame may come after the overlay's end.
    const seconds = Math.floor(player.getStats().currentTime);
    await expectSeconds(preview, seconds - 2, seconds < 3 ? seconds + 6 : seconds - 2);
  });
});

const filmDraft = (address = filmAddress) =>
  BMVideoProjectModel.create({ trackAssets: [film(address, 0, [0, 10])] });

it("reports a load, a play and the end of the draft in order", async () => {
  const { player, events } = await start();
  // The canvas takes its size, and shows an empty frame.
  await next(player, KEvents.PLAYBACK_TIME_UPDATE);
  expect([player.duration, player.getStats().playbackState]).toEqual([0, "idle"]);
  await show(player, BMVideoProjectModel.create({ trackAssets: [film(filmAddress, 0, [3, 4])] }));
  const load = ["draftPreload", "playbackPause", "draftParsedSucc", "draftFirstFrameRender"];
  expect(events.slice(-4)).toEqual(load);

  events.length = 0;
  expect([player.seek(-3), await player.play(), await player.play()]).toEqual([true, true, false]);
  await next(player, KEvents.PLAYBACK_PAUSE);
  // A busy machine may make it wait more than once.
  expect(events.join(" ")).toMatch(
    /^playbackPause playbackStart( playbackBuffering playbackContinuous)+ playbackPause$/,
  );
  expect(player.getStats()).toMatchObject({ playbackState: "Paused", currentTime: 1 });

  events.length = 0;
  player.updateConfig({ loop: true, autoPlay: true });
  player.seek(0.6);
  await player.play();
  await playUntil(player, 0.8);
  await untilTime(player, (time) => time < 0.6);
  player.seek(0.5);
  await next(player, KEvents.PLAYBACK_CONTINUOUS);
  expect(player.getStats().playbackState).toBe("Playing");
  expect(events.filter((event) => event === "playbackPause")).toHaveLength(1);
});

it("keeps and plays the last good draft when the next one is refused", async () => {
  const preview = await start();
  const { player, events } = preview;
  await show(player, filmDraft());
  player.seek(5.5);
  await expectSeconds(preview, 5);

  events.length = 0;
  expect(await player.setEditorDraft({ trackAssets: [{ trackIndex: 1.5 }] }, true)).toBe(false);
  expect(events, "a draft that the fields rule out").toEqual([]);
  const impossible = BMVideoProjectModel.create({ trackAssets: [film(filmAddress, 0, [5, 2])] });
  expect(await player.setEditorDraft(impossible)).toBe(false);
  expect(events).toEqual([
    "draftPreload",
    "draftParsedFail",
    "draftPreload",
    "playbackPause",
    "draftParsedSucc",
  ]);
  await expectSeconds(preview, 5);
  await player.play();
  await playUntil(player, 6.1);
  player.pause();
  await expectSeconds(preview, Math.floor(player.getStats().currentTime));
});

it("shows the newest good one of drafts that are sent without waiting", async () => {
  const preview = await start();
  const { player } = preview;
  await show(player, filmDraft());
  const draft = (from: number, to: number) =>
    player.setEditorDraft(
      BMVideoProjectModel.create({ trackAssets: [film(filmAddress, 0, [from, to])] }),
    );
  expect(await Promise.all([draft(5, 2), draft(3, 9)])).toEqual([false, true]);
  await expectSeconds(preview, 3);
  expect(player.duration).toBe(6);
  expect(await Promise.all([draft(6, 9), draft(5, 2), draft(5, 1)])).toEqual([true, false, false]);
  await expectSeconds(preview, 6);
});

it("shows the new draft while it plays on, and the frame anew at another size", async () => {
  const preview = await start();
  const { player, canvas, events } = preview;
  await show(player, filmDraft());
  await player.play();
  await playUntil(player, 0.2);
  const shifted = [film(filmAddress, 0, [5, 10])];
  await show(player, BMVideoProjectModel.create({ trackAssets: shifted }));
  expect(events).not.toContain("draftParsedFail");
  expect(player.getStats()).toMatchObject({ playbackState: "Playing", duration: 5 });
  player.pause();
  await expectSeconds(preview, 5 + Math.floor(player.getStats().currentTime));

  player.seek(2.5);
  await expectSeconds(preview, 7);
  canvas.style.width = "160px";
  canvas.style.height = "90px";
  await expect.poll(() => canvas.width).toBe(160 * devicePixelRatio);
  expect(canvas.height).toBe(90 * devicePixelRatio);
  await expectSeconds(preview, 7);
});

it("shows its frame again when the graphics processor was lost and is back", async () => {
  const preview = await start();
  const { player, canvas } = preview;
  await show(player, filmDraft());
  await expectSeconds(preview, 0);
  const loss = canvas.getContext("webgl2")?.getExtension("WEBGL_lose_context");
  const isLost = new Promise((resolve) => canvas.addEventListener("webglcontextlost", resolve));
  loss?.loseContext();
  await isLost;
  // It can only be restored once everybody has heard of the loss.
  await wait(0);
  player.seek(3.5);
  await wait(100);
  const isDrawn = next(player, KEvents.PLAYBACK_TIME_UPDATE);
  loss?.restoreContext();
  await isDrawn;
  await expectSeconds(preview, 3);
});

it("stops the clock while a slow film loads, and goes on by itself", async () => {
  const suspend = vi.spyOn(AudioContext.prototype, "suspend");
  const { player } = await start();
  const [clock] = suspend.mock.contexts;
  suspend.mockRestore();
  if (!(clock instanceof AudioContext)) throw new Error("The player has no clock");
  const line = new NetworkLine(mediaAddress(""));
  await line.change({ rate: 30_000 });
  await show(player, filmDraft(line.address("film.mp4")));
  await player.play();
  await next(player, KEvents.PLAYBACK_CONTINUOUS);
  await line.change({ rate: 2000 });
  await next(player, KEvents.PLAYBACK_BUFFERING);
  const [begin, from] = [performance.now(), clock.currentTime];
  setTimeout(() => line.change({}), 1000);
  await next(player, KEvents.PLAYBACK_CONTINUOUS);
  const waited = (performance.now() - begin) / 1000;
  expect(waited).toBeGreaterThan(0.9);
  expect(clock.currentTime - from).toBeLessThan(waited / 2);
});

it("goes on with a still frame until the film has its picture", async () => {
  const preview = await start();
  await show(preview.player, filmDraft(mediaAddress("film.mp4", { rate: 60_000 })));
  preview.player.seek(8.5);
  await expectSeconds(preview, 8);
});

it("shows the picture of a seek though the film went elsewhere while it was copied", async () => {
  const preview = await start({ useWebWorker: true });
  await show(preview.player, filmDraft());
  const isGone = new DOMException("The film has no picture", "InvalidStateError");
  vi.spyOn(globalThis, "createImageBitmap").mockRejectedValueOnce(isGone);
  preview.player.seek(5.5);
  await expectSeconds(preview, 5);
});

it("draws the frame without a film that is lost, and with it when it comes", async () => {
  const preview = await start();
  // Picture and sound ask for it, then for the reason, and four times more in another way.
  const lost = film(mediaAddress("film-silent.mp4", { status: 403, times: 12 }), 0, [5, 10]);
  await show(preview.player, Object.assign(filmDraft(), { subTrackAssets: [lost] }));
  expect(preview.look(0.03, 0.5)).toBe(0);
  await expectSeconds(preview, 5);
});

it("draws the frame without a picture that is missing", async () => {
  const preview = await start();
  const { player } = preview;
  const draft = filmDraft();
  draft.stickerAssets = [{ path: mediaAddress("none.png", { status: 404 }) }];
  Object.assign(draft.stickerAssets[0] ?? {}, {
    base: { base: { id: 5, displayRange: { startTime: 0, endTime: 10 } } },
  });
  await show(player, draft);
  await expectSeconds(preview, 0);
});

it("plays the sound of a film without pictures that can be shown, and draws what lies over it", async () => {
  const preview = await startHeard();
  const { player, loudness } = preview;
  const address = mediaAddress("film-hevc.mp4");
  await show(player, {
    trackAssets: [film(address, 0, [0, 1]), film(address, 1, [5, 10])],
    subTrackAssets: [film(mediaAddress("film-silent.mp4"), 0, [4, 10])],
  });
  await expect.poll(() => preview.look(0.03, 0.5)).toBe(4);
  await player.play();
  await playUntil(player, 1.5);
  await expect.poll(loudness).toBeGreaterThan(0.05);
  player.pause();
  const second = 4 + Math.floor(player.getStats().currentTime);
  await expect.poll(() => preview.look(0.03, 0.5)).toBe(second);
});

/** A player that can be heard. */
async function startHeard() {
  const connect = vi.spyOn(AudioNode.prototype, "connect");
  const preview = await start();
  const output = connect.mock.contexts.find(
    (_node, index) => connect.mock.calls[index]?.[0] instanceof AudioDestinationNode,
  );
  connect.mockRestore();
  if (!(output instanceof GainNode)) throw new Error("Nothing leads to the loudspeakers");
  const analyser = new AnalyserNode(output.context, { fftSize: 2048 });
  output.connect(analyser);
  const loudness = () => {
    const samples = new Float32Array(analyser.fftSize);
    analyser.getFloatTimeDomainData(samples);
    return Math.sqrt(samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length);
  };
  return { ...preview, output, loudness };
}

it("plays music with its fades and volumes, and falls silent when it is destroyed", async () => {
  const { player, output, loudness } = await startHeard();

  // The server makes it when it is first asked for, which the preview doesn't wait for.
  await fetch(mediaAddress("tone.mp3"));
  const music = sound(mediaAddress("tone.mp3"), [0, 10], 1, [2, 0]);
  const clip = film(mediaAddress("film-silent.mp4"), 0, [0, 10]);
  await show(player, BMVideoProjectModel.create({ trackAssets: [clip], audioAssets: [music] }));
  const begin = output.context.currentTime;
  await player.play();
  const heard: { time: number; level: number }[] = [];
  for (let time = 0; time < 3; time = output.context.currentTime - begin) {
    heard.push({ time, level: loudness() });
    await wait(20);
  }
  const full = median(heard.filter(({ time }) => time > 2.2).map(({ level }) => level));
  expect(full).toBeGreaterThan(0.05);
  const rising = heard.filter(({ time }) => time > 0.5 && time < 1.9);
  expect(median(rising.map(({ time, level }) => level / full - time / 2))).toBeCloseTo(0, 1);

  const id = String(music.base?.base?.id);
  player.updateAssetsVolume({ [id]: 0.25, 7: 0 });
  await expect.poll(() => loudness() / full).toBeCloseTo(0.25, 1);
  player.updateAssetsVolume({ [id]: 1.5 });
  player.setGainVolume(0.4);
  await expect.poll(() => loudness() / full).toBeCloseTo(0.1, 1);

  player.destroy();
  await expect.poll(() => output.context.state).toBe("closed");
});

const median = (values: number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
