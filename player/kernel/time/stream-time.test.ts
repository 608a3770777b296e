/*
 * Drives StreamTime and SeiTime through a real emitter, with a plain object as their context and a
 * settable clock. Tests parse made-up segments, move `now`, emit an event and read the result at
 * once, with no waiting in between.
 */
import { beforeEach, expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { EngineEmitter, KEvents } from "#player/base";
import type { SampleSei } from "#player/pipeline";
import { audioSegment, videoSegment } from "#player/testing/segments";
import type { KernelEvents } from "../bus/kernel-events.ts";
import { SeiTime } from "./sei-time.ts";
import { StreamTime } from "./stream-time.ts";

let evt: EngineEmitter<KernelEvents>;
let streamTime: StreamTime;
/** The element's clock. */
let now: number;

beforeEach(() => {
  // Both tests move the clock, so each has to begin at 0 again.
  now = 0;
  evt = new EngineEmitter();
  const context = {
    evt,
    logger: DefaultLogger,
    live: false,
    bufferedSt: 0,
    stat: {},
    lctx: { current: undefined },
    // A getter, so that a later change of `now` is seen through the same context.
    get currentTime() {
      return now;
    },
  };
  streamTime = new StreamTime(context);
  // Assigning onto `context` itself keeps that getter; a spread into a new object would freeze the
  // time at 0.
  new SeiTime(Object.assign(context, { streamTime, video: { seeking: false } }));
});

/** Parses video with key frames at these stream times, and side data. */
function parse(keyTimes: [pts: number, originPTS: number][], sei: SampleSei[] = []): void {
  const keyTime = keyTimes.map(([pts, originPTS]) => ({ key: true, cts: 0, pts, originPTS }));
  evt.emit(KEvents.PARSING_DATA, { segments: [videoSegment({ keyTime, sei })] });
}

/**
 * Side data are stamped in milliseconds, key frames in seconds.
 */
const seiAt = (sec: number): SampleSei => ({ sei: [], streamTimestamp: sec * 1000 });

test("stream and element time meet at the last key frame, else where the sound starts", () => {
  expect(streamTime.getStreamTime(1)).toBeUndefined();
  parse([
    [0, 100],
    [2, 102],
  ]);
  evt.emit(KEvents.PARSING_DATA, {
    segments: [audioSegment({ startDTS: 1, originFirstDTS: 91 })],
  });
  // The last key frame at or before 2.5 is the one at 2: 2.5 - 2 + 102.
  expect(streamTime.getStreamTime(2.5)).toBe(102.5);
  expect(streamTime.getLocalTime(101)).toBe(1);
  // 99 lies before both key frames, so the sound's offset counts: 99 - (91 - 1) = 9.
  expect(streamTime.getLocalTime(99)).toBe(9);
  expect(streamTime.getLocalTime(-1)).toBeUndefined();
  expect(streamTime.getKeyFrameTime(0.5, 1)?.originPTS).toBe(102);
});

test("side data come when their time does, once, and again after a seek back", () => {
  const heard: number[] = [];
  evt.on(KEvents.SEI, ({ time }) => heard.push(time));
  parse([[0, 100]], [seiAt(103), seiAt(101)]);
  now = 2;
  evt.emit(KEvents.TIMEUPDATE, undefined);
  // 101 s is 1 s for the element, heard as 1000 ms; 103 s is 3 s and still has to wait.
  expect(heard).toEqual([1000]);
  // One that comes late goes out all the same.
  parse([], [seiAt(100.5)]);
  now = 4;
  evt.emit(KEvents.TIMEUPDATE, undefined);
  expect(heard).toEqual([1000, 500, 3000]);

  now = 1;
  evt.emit(KEvents.SEEKING, undefined);
  now = 2;
  evt.emit(KEvents.TIMEUPDATE, undefined);
  expect(heard).toEqual([1000, 500, 3000, 1000]);
  evt.emit(KEvents.SEEK_WITH_LOAD, undefined);
  now = 9;
  evt.emit(KEvents.TIMEUPDATE, undefined);
  expect(heard).toHaveLength(4);
});
