import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import type { DecodedImageUnit } from "../decode/video/decoded-image.ts";
import { WebglImage } from "../engine/native-image.ts";
import { videoDecodeError } from "../media/video-decode-error.ts";
import { InternalEventEmitter } from "../util/emitter.ts";
import { ErrorCode } from "../vocabulary/errors.ts";
import { KEvents } from "../vocabulary/events.ts";
import { Playback } from "./playback.ts";

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("HTMLMediaElement", { HAVE_CURRENT_DATA: 2, HAVE_FUTURE_DATA: 3 });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Runs only while it isn't suspended, like an audio context. */
class FakeClock {
  state: AudioContextState = "suspended";
  private since = 0;
  private before = 0;

  get currentTime() {
    return this.before + (this.state === "running" ? (performance.now() - this.since) / 1000 : 0);
  }

  async suspend() {
    this.before = this.currentTime;
    this.state = "suspended";
  }

  async resume() {
    this.since = performance.now();
    this.state = "running";
  }
}

/** Gives the pictures of a time; there are none, so every frame that comes is exact. */
type Decode = (time: number) => Promise<DecodedImageUnit[]>;

class Player extends Playback {
  readonly told: string[] = [];

  static create(duration = 10) {
    const drawn: number[] = [];
    const decoding: { fetch: Decode; glErrorCode: number } = {
      fetch: async () => [],
      glErrorCode: 0,
    };
    const pool = { setDataReadyState() {}, isReading: false };
    const player = new Player(
      {
        events: new InternalEventEmitter(),
        audio: new FakeClock(),
        model: { projectChangedTimestamp: 0 },
        pool,
        audioDecoder: { forceSyncPts() {} },
        videoDecoder: { seek() {}, fetchDecodedImageUnits: (time) => decoding.fetch(time) },
        renderer: {
          async render({ pts }) {
            drawn.push(pts);
            return { isRendered: true, glErrorCode: decoding.glErrorCode };
          },
        },
      },
      { displayRefreshInterval: 1, displayRefreshRateFactor: 25 },
    );
    player.clock.duration = duration;
    for (const event of Object.values(KEvents)) {
      if (event !== KEvents.PLAYBACK_TIME_UPDATE)
        player.listeners.on(event, () => player.told.push(event));
    }
    onTestFinished(() => player.stopMachine());
    return { player, drawn, decoding, pool };
  }

  play = () => this.send({ type: "play" });
  pause = () => this.send({ type: "pause" });
  seek = (playbackTime: number) => this.send({ type: "seek", playbackTime });
  onRest(listener: (time: number) => void) {
    this.parts.events.on("playRest", ({ playbackTime }) => listener(playbackTime));
  }
  goOnAfterSeeks = () => {
    this.autoPlay = true;
  };

  watchFrames = () => vi.spyOn(this.frames, "render");
  /** As a page may that watches the time. */
  pauseOnNextFrame() {
    this.listeners.once(KEvents.PLAYBACK_TIME_UPDATE, () => this.pause());
  }

  get time() {
    return this.clock.playingTime;
  }
}

const timeOut = async () => {
  throw videoDecodeError(ErrorCode.TIMEOUT_ERROR_CODE, "late");
};

it("waits for pictures after five frames without, and goes on when they are back", async () => {
  const { player, decoding } = Player.create();
  player.play();
  await vi.advanceTimersByTimeAsync(400);
  expect(player.told.splice(0)).toEqual([
    "playbackStart",
    "playbackBuffering",
    "playbackContinuous",
  ]);

  decoding.fetch = timeOut;
  await vi.advanceTimersByTimeAsync(150);
  expect(player.told).toEqual([]);
  await vi.advanceTimersByTimeAsync(60);
  expect(player.told.splice(0)).toEqual(["playbackBuffering"]);
  const stopped = player.time;
  await vi.advanceTimersByTimeAsync(1000);
  expect(player.time).toBe(stopped);

  decoding.fetch = async () => [];
  await vi.advanceTimersByTimeAsync(100);
  expect(player.told).toEqual(["playbackContinuous"]);
  expect(player.time).toBeGreaterThan(stopped);
});

it("never draws a time that was left before its pictures came", async () => {
  const { player, drawn, decoding } = Player.create();
  const settle: (() => void)[] = [];
  decoding.fetch = (time) =>
    time === 3 ? new Promise((resolve) => settle.push(() => resolve([]))) : Promise.resolve([]);
  player.seek(3);
  player.seek(5);
  await vi.advanceTimersByTimeAsync(10);
  settle.pop()?.();
  await vi.advanceTimersByTimeAsync(100);
  expect(drawn).toEqual([5]);

  // While playing, the picture that comes late must not start the clock either.
  player.goOnAfterSeeks();
  player.seek(3);
  player.play();
  await vi.advanceTimersByTimeAsync(10);
  decoding.fetch = timeOut;
  player.seek(7);
  player.told.length = 0;
  for (const resolve of settle) resolve();
  await vi.advanceTimersByTimeAsync(500);
  expect([player.told, player.time, drawn]).toEqual([[], 7, [5]]);
});

it("stays where it was sent when it is paused before the frame has come", async () => {
  const { player, drawn, decoding } = Player.create();
  player.play();
  await vi.advanceTimersByTimeAsync(100);
  player.goOnAfterSeeks();
  decoding.fetch = timeOut;
  player.seek(7);
  await vi.advanceTimersByTimeAsync(100);
  player.pause();
  decoding.fetch = async () => [];
  await vi.advanceTimersByTimeAsync(100);
  expect(drawn.at(-1)).toBe(7);

  player.seek(3);
  player.play();
  player.pause();
  player.play();
  await vi.advanceTimersByTimeAsync(10);
  expect(drawn.at(-1)).toBe(3);
});

it("draws the frame at which it is paused again only when its picture was late", async () => {
  const { player, decoding } = Player.create();
  const image: WebglImage = Object.create(WebglImage.prototype);
  const render = player.watchFrames();
  for (const [delay, isDrawnAgain] of [
    [0.03, false],
    [0.1, true],
  ] as const) {
    player.play();
    await vi.advanceTimersByTimeAsync(100);
    decoding.fetch = async (time) => [
      {
        referenceId: "1",
        onMainTrack: true,
        assetExpectedPts: time,
        assetPts: time - delay,
        image,
      },
    ];
    render.mockClear();
    player.pauseOnNextFrame();
    await vi.advanceTimersByTimeAsync(100);
    expect(render.mock.calls.length > 1).toBe(isDrawnAgain);
  }
});

it("stops on the last frame after a fault of the graphics", async () => {
  const { player, drawn, decoding } = Player.create();
  player.play();
  await vi.advanceTimersByTimeAsync(100);
  decoding.glErrorCode = 1285;
  player.told.length = 0;
  await vi.advanceTimersByTimeAsync(200);
  expect(player.told).toEqual(["playbackPause"]);
  drawn.length = 0;
  await vi.advanceTimersByTimeAsync(200);
  expect(drawn).toEqual([]);
});

it("tells that the playhead rests until films are read, not while it is dragged or plays", async () => {
  const { player, pool } = Player.create();
  pool.isReading = true;
  const rests: number[] = [];
  player.onRest((time) => rests.push(time));
  for (const time of [1, 2, 3]) {
    player.seek(time);
    await vi.advanceTimersByTimeAsync(100);
  }
  expect(rests).toEqual([]);
  await vi.advanceTimersByTimeAsync(250);
  expect(rests).toEqual([3, 3]);
  pool.isReading = false;
  await vi.advanceTimersByTimeAsync(1000);
  expect(rests).toEqual([3, 3, 3]);
  player.seek(4);
  await vi.advanceTimersByTimeAsync(1000);
  expect(rests).toEqual([3, 3, 3, 4]);
  player.seek(5);
  await vi.advanceTimersByTimeAsync(100);
  player.play();
  await vi.advanceTimersByTimeAsync(1000);
  expect(rests).toEqual([3, 3, 3, 4]);
});

it("goes on drawing when it is refreshed while it plays", async () => {
  const { player, drawn } = Player.create(1);
  player.play();
  await vi.advanceTimersByTimeAsync(300);
  player.forceRefresh();
  await vi.advanceTimersByTimeAsync(1500);
  expect(drawn.at(-1)).toBe(1);
  expect(player.told.at(-1)).toBe("playbackPause");
});
