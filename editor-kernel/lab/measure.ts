// What the benchmark runs inside of the page.
import { BMVideoProjectModel } from "#draft";
import type { PreviewPlayerImpl } from "../player/preview-player.ts";
import { KEvents } from "../vocabulary/events.ts";
import { counts, end, load, media, start, wait } from "./bench-player.ts";
import { caption, film, sound } from "./samples.ts";

function filmWithOverlay(): BMVideoProjectModel {
  const small = { positionX: 80, positionY: 25, scaleX: 30, scaleY: 30 };
  return BMVideoProjectModel.create({
    trackAssets: [film(media("film.mp4"), 0, [0, 10])],
    subTrackAssets: [film(media("film-silent.mp4"), 0, [0, 10], small)],
    compTextAssets: [caption("A caption over the film", [0, 10])],
    audioAssets: [sound(media("tone.mp3"), [0, 10], 0.5, [1, 1])],
  });
}

/** Frames a second over a whole play, and how often it had to wait after its start. */
export async function measurePlaying() {
  const player = await start(filmWithOverlay());
  await wait(1000);
  let frames = 0;
  let stops = 0;
  player.on(KEvents.PLAYBACK_TIME_UPDATE, () => frames++);
  player.on(KEvents.PLAYBACK_BUFFERING, () => stops++);
  const running = new Promise<void>((resolve) => player.once(KEvents.PLAYBACK_CONTINUOUS, resolve));
  await player.play();
  await running;
  frames = 0;
  stops = 0;
  const begin = performance.now();
  const from = player.getStats().currentTime;
  await wait(8000);
  const seconds = (performance.now() - begin) / 1000;
  const { currentTime, renderCostAvg } = player.getStats();
  end(player);
  return { fps: frames / seconds, stops, drift: currentTime - from - seconds, renderCostAvg };
}

/** Milliseconds from each seek to its frame. */
export async function measureSeeks() {
  const player = await start(filmWithOverlay());
  await wait(1000);
  const costs: number[] = [];
  for (const time of [3.5, 7.2, 1.1, 9.4, 0.2, 5.5, 5.6, 2.9, 8, 4.4, 6.6, 0]) {
    const drawn = new Promise((resolve) => player.once(KEvents.PLAYBACK_TIME_UPDATE, resolve));
    const begin = performance.now();
    player.seek(time);
    await drawn;
    costs.push(performance.now() - begin);
    await wait(100);
  }
  end(player);
  return costs;
}

function longDraft(clips: number, captions: number): BMVideoProjectModel {
  const trackAssets = Array.from({ length: clips }, (_, index) =>
    film(media("film.mp4"), index * 2, [index % 8, (index % 8) + 2]),
  );
  const length = (clips * 2) / captions;
  const compTextAssets = Array.from({ length: captions }, (_, index) =>
    caption(`Caption number ${index}`, [index * length, (index + 1) * length]),
  );
  return BMVideoProjectModel.create({ trackAssets, compTextAssets });
}

/** Milliseconds from a changed draft to its frame, its media being there already. */
export async function measureLoads(clips: number, captions: number) {
  const player = await start(longDraft(clips, captions));
  await wait(500);
  const costs: number[] = [];
  for (let round = 0; round < 7; round++) {
    const draft = longDraft(clips, captions);
    await wait(100);
    costs.push(await load(player, draft));
  }
  end(player);
  return costs;
}

let reloaded: PreviewPlayerImpl | undefined;

/** Loads one draft again and again; what is left afterwards is counted. */
export async function reload(times: number) {
  if (!reloaded) {
    reloaded = await start(filmWithOverlay());
    // While it rests, it makes the elements for the sounds.
    await wait(3000);
  }
  for (let round = 0; round < times; round++) await load(reloaded, filmWithOverlay());
  return { ...counts };
}
