import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { type ErrorRecord, KEvents, TrackType } from "#player/base";
import type { MediaSegment, ParsingInitSegmentPayload } from "#player/pipeline";
import type { Feeder } from "#player/testing/feeder";
import { feedWorker } from "#player/testing/worker-player";
import { mediaAddress } from "#testing/browser";
import { PlayerContext } from "../../owner/player-context.ts";
import { MseManager } from "./mse-manager.ts";

let film: Feeder;
let tracks: ParsingInitSegmentPayload["tracks"];
beforeAll(async () => {
  const bytes = await (await fetch(mediaAddress("film.mp4"))).arrayBuffer();
  film = await feedWorker(new Uint8Array(bytes), { pieceSize: 65_536 });
  [{ tracks }] = film.payloads(KEvents.PARSING_INIT_SEGMENT);
});

let context: PlayerContext;
let video: HTMLVideoElement;
let manager: MseManager;
let errors: ErrorRecord[];
beforeEach(() => {
  video = document.createElement("video");
  video.muted = true;
  context = new PlayerContext({}, video);
  const { config, stat, logger, evt, timer } = context;
  errors = [];
  evt.on(KEvents.ERROR, (error) => errors.push(error));
  manager = new MseManager(config, stat, logger, evt, timer);
  manager.attach(video);
});
afterEach(() => {
  vi.restoreAllMocks();
  manager.destroy();
  context.destroy();
});

const segments = (from = 0, to = Number.POSITIVE_INFINITY): MediaSegment[] =>
  [...film.segments("audio"), ...film.segments("video")].filter(
    ({ startPTS }) => startPTS >= from && startPTS < to,
  );
const isIdle = () => manager.pendingNum() === 0 && !manager.hasCleanUpTask();
const idle = () => expect.poll(isIdle).toBe(true);

test("a film plays to its end, which comes when everything has been appended", async () => {
  manager.updateDuration(10);
  manager.trackInfo({ tracks });
  manager.mediaSegment(segments());
  await expect.poll(() => manager.bufferedEndByType(TrackType.VIDEO)).toBeCloseTo(10, 0);
  await idle();
  expect(video.duration).toBeCloseTo(10, 1);
  manager.endOfData();
  expect(manager.readyState).toBe("ended");
  video.currentTime = 9.8;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(errors).toEqual([]);
});

test("buffers are made together, once both tracks are described", async () => {
  const { audio, video: picture } = tracks;
  await expect.poll(() => manager.readyState).toBe("open");
  manager.trackInfo({ tracks: { video: picture && { ...picture, codec: "" } } });
  expect(manager.hasSourceBuffer()).toBe(false);
  manager.trackInfo({ tracks: { audio } });
  expect(manager.hasSourceBuffer()).toBe(false);
  manager.trackInfo({ tracks: { video: picture } });
  expect(Object.keys(manager.trackBufInfo)).toEqual(["audio", "video"]);
});

test("what comes too late for a buffer keeps nobody waiting", async () => {
  manager.trackInfo({ tracks: { video: tracks.video } });
  await expect.poll(() => manager.hasSourceBuffer()).toBe(true);
  manager.mediaSegment(film.segments("video"));
  manager.trackInfo({ tracks });
  manager.mediaSegment(film.segments("audio"));
  manager.endOfData();
  await expect.poll(() => manager.readyState).toBe("ended");
});

test("a part is cleaned, or everything; then other media can follow", async () => {
  manager.trackInfo({ tracks });
  manager.mediaSegment(segments());
  await expect.poll(() => manager.bufferedEndByType(TrackType.VIDEO)).toBeGreaterThan(9);
  manager.clean(4);
  await idle();
  expect(manager.bufferedEndByType(TrackType.VIDEO)).toBeCloseTo(4, 0);
  manager.clean();
  await idle();
  expect(video.buffered).toHaveLength(0);
  manager.mediaSegment(segments(7));
  await idle();
  await expect.poll(() => manager.bufferedByType(TrackType.VIDEO).start).toBeGreaterThan(6.5);
  expect(errors).toEqual([]);
});

test("what describes a track outlives the media that it came with", async () => {
  manager.trackInfo({ tracks });
  const [first, ...others] = film.segments("video");
  // No buffer takes them yet.
  manager.mediaSegment([first]);
  manager.clean();
  manager.mediaSegment([...film.segments("audio"), ...others]);
  await expect.poll(() => manager.bufferedEndByType(TrackType.VIDEO)).toBeCloseTo(10, 0);
  expect(errors).toEqual([]);
});

test("a full buffer gives up what was seen, and takes the same media again", async () => {
  manager.trackInfo({ tracks });
  manager.mediaSegment(segments(0, 8));
  await expect.poll(() => manager.bufferedEndByType(TrackType.VIDEO)).toBeGreaterThan(7);
  await idle();
  vi.spyOn(video, "currentTime", "get").mockReturnValue(10);
  const full = vi.spyOn(SourceBuffer.prototype, "appendBuffer").mockImplementationOnce(() => {
    throw new DOMException("no room", "QuotaExceededError");
  });
  manager.mediaSegment(segments(8));
  await idle();
  await expect.poll(() => manager.bufferedEndByType(TrackType.AUDIO)).toBeCloseTo(10, 0);
  const [refused, ...others] = full.mock.calls.map(([data]) => data);
  expect(others.filter((data) => data === refused)).toHaveLength(1);
  expect(manager.bufferedByType(TrackType.AUDIO).start).toBeCloseTo(5, 0);
  expect(manager.stat).toMatchObject({ mseBufferFull: 1, mseRemove: 1 });
  expect(errors).toEqual([]);
});

test("appends that keep failing are one error", async () => {
  manager.trackInfo({ tracks });
  await expect.poll(() => manager.hasSourceBuffer()).toBe(true);
  vi.spyOn(SourceBuffer.prototype, "appendBuffer").mockImplementation(() => {
    throw new Error("broken");
  });
  manager.mediaSegment(segments());
  for (let i = 0; i < 5; i++) manager.refresh();
  expect(errors).toMatchObject([{ type: "mseError", details: 204, reason: /msg:broken$/ }]);
});

test("a start can wait for its media", async () => {
  manager.setStartBufSec(2);
  manager.trackInfo({ tracks });
  await expect.poll(() => manager.hasSourceBuffer()).toBe(true);
  manager.mediaSegment(film.segments("video"));
  const waiting = manager.pendingNum();
  expect(waiting).toBeGreaterThan(0);
  manager.refresh();
  expect(manager.pendingNum()).toBe(waiting);
  await expect.poll(() => manager.pendingNum()).toBe(0);
});

test("a live stream has no end, whatever its metadata say", async () => {
  context.stat.isLive = true;
  manager.trackInfo({ tracks });
  manager.mediaSegment(segments());
  await expect.poll(() => video.readyState).toBeGreaterThan(0);
  manager.updateDuration(10);
  await idle();
  expect(video.duration).toBe(Number.POSITIVE_INFINITY);
});
