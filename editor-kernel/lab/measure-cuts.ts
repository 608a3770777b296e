// How fast the preview of a long film with many cuts is, for the benchmark.
import { BMVideoProjectModel } from "#draft";
import type { PreviewPlayerImpl } from "../player/preview-player.ts";
import { KEvents } from "../vocabulary/events.ts";
import { counts, end, load, media, output, start, wait } from "./bench-player.ts";
import { film } from "./samples.ts";
import { SoundRecorder } from "./sound-recorder.ts";
import { clicksOf, silencesOf } from "./tone.ts";

/** Source seconds of the film that is kept. */
type Kept = [from: number, to: number];

/**
 * A line of 100 Mbit/s. What comes as fast as this machine can send it keeps the page's thread busy for a
 * tenth of a second at a time, and no frame is drawn meanwhile.
 */
const BYTES_A_SECOND = 12_500_000;

/** @param films from which the clips come by turns */
function draftOf(kept: Kept[], films = 1): BMVideoProjectModel {
  let time = 0;
  const trackAssets = kept.map(([from, to], index) => {
    const address = media(`film-3h.mp4?film=${index % films}&rate=${BYTES_A_SECOND}`);
    const clip = film(address, time, [from, to]);
    time += to - from;
    return clip;
  });
  return BMVideoProjectModel.create({ trackAssets });
}

/** Three hours with 500 clips of 20 seconds and a second left out after each. */
const clips = Array.from({ length: 500 }, (_, index): Kept => [index * 21, index * 21 + 20]);

export interface SeenFrame {
  /** The source second that is due. */
  second: number;
  /** Its red, green and blue near the upper left corner. */
  colour: number[];
}

/** A frame can be read only right after it was drawn. */
function readColour(): number[] {
  const pixel = new OffscreenCanvas(1, 1).getContext("2d");
  const canvas = document.querySelector("canvas");
  if (canvas) pixel?.drawImage(canvas, -40, -40);
  return [...(pixel?.getImageData(0, 0, 1, 1).data ?? [])].slice(0, 3);
}

/** The colour of the frame that is drawn next. */
function nextColour(player: PreviewPlayerImpl): Promise<number[]> {
  return new Promise((resolve) =>
    player.once(KEvents.PLAYBACK_TIME_UPDATE, () => resolve(readColour())),
  );
}

/** Seeks into other clips, far from each other: how long each took, and what it showed. */
export async function measureClicks() {
  const player = await start(draftOf(clips));
  const before = counts.mediaElements;
  const clicks: (SeenFrame & { cost: number })[] = [];
  for (let click = 1; click <= 60; click++) {
    const clip = (click * 197) % clips.length;
    const offset = 0.5 + ((click * 7) % 19);
    await wait(100);
    const drawn = nextColour(player);
    const begin = performance.now();
    player.seek(clip * 20 + offset);
    const colour = await drawn;
    const cost = performance.now() - begin;
    clicks.push({ cost, second: Math.floor(clip * 21 + offset), colour });
  }
  end(player);
  return { clicks, elements: counts.mediaElements - before };
}

/** Milliseconds to the frame of a draft without a word that lies at a distance from the playhead. */
export async function measureDeletedWords(distance: number) {
  const player = await start(draftOf(clips));
  const costs: number[] = [];
  let kept = clips;
  for (let round = 1; round <= 10; round++) {
    const index = round * 40;
    const lengths = kept.slice(0, index).map(([from, to]) => to - from);
    player.seek(lengths.reduce((sum, length) => sum + length, 10));
    await wait(600);
    const [from, to] = kept[index] ?? [0, 0];
    const word = from + 10 + distance;
    kept = kept.toSpliced(index, 1, [from, word - 0.2], [word + 0.2, to]);
    costs.push(await load(player, draftOf(kept)));
  }
  end(player);
  return costs;
}

/** What goes wrong in 8 seconds of clips, with some seconds of their films left out after each. */
export async function measureCuts(length: number, leftOut: number, films = 1) {
  const kept = Array.from({ length: Math.ceil(10 / length) }, (_, index): Kept => {
    const from = 3600 + index * (length + leftOut);
    return [from, from + length];
  });
  const before = counts.mediaElements;
  const player = await start(draftOf(kept, films));
  await wait(1000);
  if (!output) throw new Error("Nothing leads to the loudspeakers");
  const recorder = await SoundRecorder.start(output);
  const running = new Promise<void>((resolve) =>
    player.once(KEvents.PLAYBACK_CONTINUOUS, () => resolve()),
  );
  await player.play();
  await running;
  const begin = performance.now();
  const frames: (SeenFrame & { shownAt: number })[] = [];
  player.on(KEvents.PLAYBACK_TIME_UPDATE, (time) => {
    const clip = Math.floor(time / length);
    const second = Math.floor((kept[clip]?.[0] ?? 0) + time - clip * length);
    frames.push({ second, colour: readColour(), shownAt: performance.now() });
  });
  await wait(8000);
  const span = [begin, performance.now()] as const;
  const recording = recorder.take();
  end(player);
  const silence = silencesOf(recording).reduce((sum, { milliseconds }) => sum + milliseconds, 0);
  // The first one is the beginning.
  const clicks = clicksOf(recording).slice(1).length;
  return { silence, clicks, span, frames, elements: counts.mediaElements - before };
}
