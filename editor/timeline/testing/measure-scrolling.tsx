/** Times the frames of the page while a long film's timeline is scrolled at every zoom. */

import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { Provider } from "jotai";
import { createRef } from "react";
import { createRoot } from "react-dom/client";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { startTexts } from "#i18n";
import { toggleWordsStateAtom } from "../../edits/toggle-words.ts";
import type { PreviewPlayerHandle } from "../../preview/preview-player-handle.ts";
import { draftAtom } from "../../state/model.ts";
import { zoomLevelAtom, zoomLevelCountAtom } from "../../state/timeline.ts";
import { openSample } from "../../testing/sample-project.ts";
import { TimelinePanel } from "../timeline-panel.tsx";

const SHEETS = 60;
const COLUMNS = 20;
const FRAMES = 60;
const RUNS = 5;

/** Milliseconds of the longest frame in each of some runs, by the zoom level. */
export async function measureScrolling(
  lineCount: number,
  cutCount: number,
): Promise<Record<string, number[]>> {
  openSample(...Array.from({ length: lineCount }, (_, index) => `word${index} and then some more`));
  const words = Array.from({ length: cutCount }, (_, index) => ({
    segmentIndex: index * 6 + 1,
    wordIndex: 4,
  }));
  store.set(toggleWordsStateAtom, { words, newState: WordState.DELETED });
  const duration = store.get(draftAtom).main[0][0].base.base.duration;
  const overview = {
    spriteInfo: await Promise.all(Array.from({ length: SHEETS }, () => makeSheet(duration))),
    audioInfo: { audioWaveformUrl: makeWaveform(duration) },
  };
  store.set(draftAtom, ({ main }) => {
    for (const clip of main[0]) Object.assign(clip, overview);
  });

  startTexts();
  const place = document.body.appendChild(document.createElement("div"));
  place.style.cssText = "position:fixed;inset:0;height:400px";
  createRoot(place).render(
    <Provider store={store}>
      <QueryClientProvider client={new QueryClient()}>
        <TimelinePanel playerRef={createRef<PreviewPlayerHandle>()} onSeek={() => {}} />
      </QueryClientProvider>
    </Provider>,
  );
  await waitFrames(60);

  const times: Record<string, number[]> = {};
  for (let level = 0; level < store.get(zoomLevelCountAtom); level++) {
    store.set(zoomLevelAtom, level);
    await waitFrames(30);
    const runs: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      const frames = await waitFrames(FRAMES, (frame) => {
        const clip = place.querySelector("[data-clip]");
        const deltaX = frame < FRAMES / 2 ? 60 : -60;
        clip?.dispatchEvent(new WheelEvent("wheel", { deltaX, bubbles: true, cancelable: true }));
      });
      runs.push(Math.max(...frames));
    }
    times[`zoom level ${level}`] = runs;
  }
  return times;
}

async function waitFrames(count: number, act = (_frame: number) => {}): Promise<number[]> {
  const times: number[] = [];
  let last = await nextFrame();
  for (let frame = 0; frame < count; frame++) {
    act(frame);
    const now = await nextFrame();
    times.push(now - last);
    last = now;
  }
  return times;
}

const nextFrame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve));

async function makeSheet(duration: number) {
  const unitWidth = 170;
  const unitHeight = 96;
  const canvas = new OffscreenCanvas(unitWidth * COLUMNS, unitHeight);
  const context = canvas.getContext("2d");
  for (let column = 0; context && column < COLUMNS; column++) {
    context.fillStyle = `hsl(${Math.random() * 360} 60% 50%)`;
    context.fillRect(column * unitWidth, 0, unitWidth, unitHeight);
  }
  const url = URL.createObjectURL(await canvas.convertToBlob({ type: "image/jpeg" }));
  const intervalTime = (duration / SHEETS / COLUMNS) * 1000;
  return { url, column: COLUMNS, unitWidth, unitHeight, intervalTime };
}

function makeWaveform(duration: number): string {
  const channel = Array.from(
    { length: duration * 50 },
    () => Math.round(Math.random() * 999) / 1e3,
  );
  const text = JSON.stringify({ left: channel, right: channel, duration });
  return URL.createObjectURL(new Blob([text]));
}
