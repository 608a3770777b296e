import { expect, test, vi } from "vitest";
import type { BMVideoProjectModel, VideoAudioAssetModel } from "#draft";
import { mediaAddress } from "#testing/browser";
import { SoundRecorder } from "../../lab/sound-recorder.ts";
import { clicksOf, silencesOf } from "../../lab/tone.ts";
import { Bench, clip, draftOf } from "../testing/bench.ts";

/** A silent picture with music. */
function music(changes: VideoAudioAssetModel = {}, address = mediaAddress("tone.m4a")) {
  const builder = draftOf(clip(0, 8, mediaAddress("picture.png")));
  const clipRange = { startTime: 0, endTime: 8 };
  builder.addAudioAsset({ mediaStreamUrl: address, duration: 10, clipRange });
  const draft = builder.fetchModel();
  Object.assign(draft.audioAssets?.[0]?.base ?? {}, changes);
  return draft;
}

function changed(draft: BMVideoProjectModel, changes: VideoAudioAssetModel): BMVideoProjectModel {
  const copy = structuredClone(draft);
  Object.assign(copy.audioAssets?.[0]?.base ?? {}, changes);
  return copy;
}

/** How loud the loudspeakers get it, 1 for the tone at full volume. */
function loudness(bench: Bench): number {
  const samples = new Float32Array(bench.output.fftSize);
  bench.output.getFloatTimeDomainData(samples);
  return Math.max(...samples) / 0.125;
}

const untilLoudness = (bench: Bench, expected: number) =>
  expect.poll(() => loudness(bench), { interval: 10 }).toBeCloseTo(expected, 1);

test("a volume is heard at once, and an edit that leaves the sound alone doesn't break it", async () => {
  const bench = await Bench.start();
  const draft = music();
  bench.load(draft);
  const playing = bench.play(0, 8);
  await untilLoudness(bench, 1);
  const [sound] = bench.videos;
  const pause = vi.fn();
  sound?.addEventListener("pause", pause);
  bench.events.emit("playbackDurationUpdate", {
    draft: changed(draft, { volume: 0.5 }),
    duration: 8,
  });
  await untilLoudness(bench, 0.5);
  bench.load(changed(draft, { volume: 0 }));
  await untilLoudness(bench, 0);
  bench.load(draft);
  await untilLoudness(bench, 1);
  expect(pause).not.toHaveBeenCalled();
  expect(bench.videos).toEqual([sound]);

  await bench.stop();
  await playing;
  expect(sound?.paused).toBe(true);
});

test("a tone over ten cuts sounds whole", async () => {
  const bench = await Bench.start();
  const recorder = await SoundRecorder.start(bench.output);
  const cuts = Array.from({ length: 10 }, (_, index) => clip(index * 0.9, index * 0.9 + 0.4));
  bench.load(draftOf(...cuts).fetchModel());
  /** The numbers of the cuts at which it breaks. */
  const listen = async () => {
    await bench.play(0, 4);
    await bench.stop();
    const recording = recorder.take();
    const [begin = 0, ...clicks] = clicksOf(recording);
    const silences = silencesOf(recording).map(({ end }) => end);
    return new Set([...clicks, ...silences].map((time) => Math.round((time - begin) / 0.4)));
  };
  // A busy machine may break the sound off, but not at the same cut each time.
  let broken = [...(await listen())];
  for (let times = 1; broken.length > 0 && times < 10; times++) {
    const again = await listen();
    broken = broken.filter((cut) => again.has(cut));
  }
  expect(broken).toEqual([]);
});

test("a fade is heard from where the play jumps to", async () => {
  const bench = await Bench.start();
  bench.load(music({ fadeOutDuration: 4 }));
  let jump = 0;
  const now = () => jump + bench.context.currentTime;
  const playing = bench.play(0, 8, undefined, now);
  await untilLoudness(bench, 1);
  jump = 6 - bench.context.currentTime;
  await expect.poll(() => loudness(bench) - (8 - now()) / 4, { interval: 10 }).toBeCloseTo(0, 1);
  expect(now()).toBeLessThan(7.5);
  await bench.stop();
  await playing;
});

test("a sound that an edit takes away doesn't follow the play to another place", async () => {
  const bench = await Bench.start();
  const draft = music();
  bench.load(draft);
  let start = 5;
  const playing = bench.play(start, 8, undefined, () => start + bench.context.currentTime);
  await untilLoudness(bench, 1);
  start = 0;
  bench.load({ ...draft, audioAssets: [] });
  await new Promise((resolve) => setTimeout(resolve, 500));
  await untilLoudness(bench, 0);
  await bench.stop();
  await playing;
});

test("a changed address with the same id and ranges is noticed", async () => {
  const bench = await Bench.start();
  const draft = music();
  bench.load(draft);
  await bench.play(0, 0.2);
  const copy = structuredClone(draft);
  for (const asset of copy.audioAssets ?? []) asset.path = mediaAddress("tone.mp3");
  bench.load(copy);
  await bench.play(0.2, 0.4);
  expect(bench.videos[0]?.paused).toBe(true);
  expect(bench.videos[1]?.src).toContain("tone.mp3");
  expect(bench.videos[1]?.paused).toBe(false);
});

test("a sound has its element before its time comes and gives it back afterwards", async () => {
  const bench = await Bench.start();
  bench.load(draftOf(clip(0, 6), clip(7, 8), clip(0, 1)).fetchModel());
  const sounds = () => bench.videos.filter(({ muted }) => !muted);
  bench.tick(0.9);
  expect(sounds()).toHaveLength(1);
  const soundsAt = (time: number) => {
    bench.tick(time);
    return sounds();
  };
  await expect.poll(() => soundsAt(1.1)).toHaveLength(2);
  const [first, second] = sounds();
  await expect.poll(() => second?.currentTime).toBeCloseTo(7, 0);
  expect([first?.paused, second?.paused]).toEqual([false, true]);
  bench.tick(6.04);
  expect([first?.paused, second?.paused]).toEqual([true, false]);
  bench.tick(6.1);
  // The third clip gets the element that the first gave back.
  expect(sounds()).toHaveLength(2);
});

test("clips of many films get their elements in the order in which they are due", async () => {
  const bench = await Bench.start();
  const films = Array.from({ length: 8 }, (_, index) => mediaAddress(`film.mp4?copy=${index}`));
  bench.load(draftOf(...films.map((address) => clip(0, 0.6, address))).fetchModel());
  bench.events.emit("playStart", { playbackOffset: 0 });
  const sources = (isMuted: boolean) =>
    bench.videos.filter(({ muted }) => muted === isMuted).map(({ src }) => src);
  bench.tick(0);
  // The next one isn't read before the first.
  expect([sources(true), sources(false)]).toEqual([films.slice(0, 1), films.slice(0, 1)]);
  const untilFour = async () => {
    bench.tick(0);
    return [sources(true), sources(false)];
  };
  // One plays and three wait, of the pictures and of the sounds.
  const four = films.slice(0, 4);
  await expect.poll(untilFour).toEqual([four, four]);
  bench.tick(0);
  expect(await untilFour()).toEqual([four, four]);
});

test("one of two equal sounds is trimmed while paused, and the other stays where it was", async () => {
  const bench = await Bench.start();
  const draft = (...starts: number[]) => {
    const builder = draftOf(clip(0, 8, mediaAddress("picture.png")));
    for (const startTime of starts) {
      const range = { startTime, endTime: 8 };
      const source = { mediaStreamUrl: mediaAddress("tone.m4a"), duration: 10 };
      builder.addAudioAsset({ ...source, clipRange: range, realRange: range });
    }
    return builder.fetchModel();
  };
  const placesAtRest = () => {
    bench.rest(0);
    return bench.videos.map(({ currentTime }) => Math.round(currentTime));
  };
  bench.load(draft(2, 2));
  await expect.poll(placesAtRest).toEqual([2]);
  bench.load(draft(2, 4));
  await expect.poll(placesAtRest).toEqual([2, 4]);
});

test("small drifts are left alone", async () => {
  const bench = await Bench.start();
  bench.load(music());
  await bench.play(0, 0.3);
  const [sound] = bench.videos;
  if (!sound) throw new Error("No sound");
  sound.pause();
  const tickAhead = (seconds: number) => {
    const playbackTime = sound.currentTime + seconds;
    bench.tick(playbackTime);
    // A sound that jumps is put ahead of its time, by what the jump may take.
    return sound.currentTime > playbackTime - 0.05;
  };
  expect([tickAhead(0.4), tickAhead(0.6)]).toEqual([false, true]);
  bench.audio.forceSyncPts();
  expect([tickAhead(0.2), tickAhead(0.2)]).toEqual([true, false]);
});

test("a sound that is shorter than its span falls silent at its end", async () => {
  const bench = await Bench.start();
  const builder = draftOf(clip(0, 8, mediaAddress("picture.png")));
  const clipRange = { startTime: 9, endTime: 14 };
  builder.addAudioAsset({ mediaStreamUrl: mediaAddress("tone.m4a"), duration: 14, clipRange });
  bench.load(builder.fetchModel());
  const playing = bench.play(0, 3);
  await expect.poll(() => bench.videos[0]?.ended).toBe(true);
  const start = vi.fn();
  bench.videos[0]?.addEventListener("play", start);
  await playing;
  expect(start).not.toHaveBeenCalled();
});
