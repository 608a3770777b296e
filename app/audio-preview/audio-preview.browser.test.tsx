/*
 * Drives the audio preview through its controls and watches both the shared state and the audio
 * element. `start` mounts the player beside a component that hands out the controls, on a store of
 * its own, so that one test's state can't reach another's. Most checks poll, because effects and
 * media events come later than the calls that cause them.
 */
import { createStore, Provider } from "jotai";
import { expect, test, vi } from "vitest";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { globalAudioAtom, globalAudioDomAtom, useAudioControls } from "./audio-state.ts";
import { GlobalAudioPreview } from "./global-audio-preview.tsx";

type Controls = ReturnType<typeof useAudioControls>;

function MusicList({ tell }: { tell: (controls: Controls) => void }) {
  // Hands the controls out while rendering, so that a test can call them from outside React.
  tell(useAudioControls());
  return null;
}

function start() {
  const store = createStore();
  const tell = vi.fn<(controls: Controls) => void>();
  const remove = show(
    <Provider store={store}>
      <GlobalAudioPreview />
      <MusicList tell={tell} />
    </Provider>,
  );
  const [controls] = tell.mock.lastCall ?? expect.unreachable("Nothing was drawn");
  const element = store.get(globalAudioDomAtom) ?? expect.unreachable("There is no element");
  const play = (src: string) => {
    controls.setSource(src);
    controls.setPlaying(true);
  };
  return { controls, element, play, remove, state: () => store.get(globalAudioAtom) };
}

test("one sound plays at a time, and rests at its beginning after its end", async () => {
  const { controls, element, play, remove, state } = start();
  play(mediaAddress("tone.mp3"));
  await expect.poll(() => state().currentTime).toBeGreaterThan(0);
  play(mediaAddress("tone.m4a"));
  await expect.poll(() => element.src).toContain("tone.m4a");
  await expect.poll(() => state().duration).toBeCloseTo(10, 0);
  controls.togglePlay();
  await expect.poll(() => element.paused).toBe(true);
  // From 9.8 of about 10 seconds the sound soon reaches its end by itself.
  controls.seek(9.8);
  expect(element.currentTime).toBeCloseTo(9.8);
  controls.togglePlay();
  await expect.poll(state).toMatchObject({ isPlaying: false, currentTime: 0 });

  // Started anew in the moment of its end.
  controls.seek(9.8);
  // `togglePlay` flips what it finds, so this is a new start only if the player has set
  // `isPlaying` to false before the listener runs.
  element.addEventListener("ended", controls.togglePlay, { once: true });
  controls.togglePlay();
  // Still near 9.8 if it had not gone back to its beginning.
  await expect.poll(() => element.currentTime).toBeLessThan(5);
  await expect.poll(() => element.paused).toBe(false);
  remove();
  expect(element.paused).toBe(true);
  expect(state()).toEqual({ src: "", isPlaying: false, currentTime: 0, duration: 0 });
});

test("a sound that can't be played doesn't count as playing, and may be tried again", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const { controls, play, state } = start();
  play(mediaAddress("tone.mp3", { status: 503, times: 1 }));
  // The wish is stored at once, before the loading can fail.
  expect(state().isPlaying).toBe(true);
  await expect.poll(() => state().isPlaying).toBe(false);
  controls.togglePlay();
  await expect.poll(() => state().currentTime).toBeGreaterThan(0);
});
