import { expect, test } from "vitest";
import { Logger } from "#logging";
import type { LevelSwitchData } from "../../bus/kernel-events.ts";
import { LevelContext } from "../../source/level-context.ts";
import { KernelTimer } from "../../time/kernel-timer.ts";
import { LevelSwitches } from "./level-switches.ts";

function createSwitches() {
  const logger = new Logger();
  const told: [event: string, level: unknown][] = [];
  const sought: number[] = [];
  const context = {
    currentTime: 0,
    isTimeinBuffered: () => true,
    lctx: new LevelContext(logger, false),
    timer: new KernelTimer(logger),
  };
  const switches = new LevelSwitches({
    canvas: undefined,
    context,
    internalSeek: (sec) => sought.push(sec),
    emit: (event, payload) => told.push([event, Object(payload).level]),
  });
  const ask = (level: number, time: number, smooth: boolean) => {
    const data: LevelSwitchData = { id: 0, level, time, smooth, auto: false, prevLevel: 0 };
    switches.complete(data);
    switches.add(data);
  };
  const playTo = (sec: number) => {
    context.currentTime = sec;
    switches.report();
  };
  return { switches, told, sought, ask, playTo };
}

test("of two levels for nearly the same time the last one counts, once its media and then playback are there", () => {
  const { switches, told, ask, playTo } = createSwitches();
  ask(1, 10, true);
  ask(2, 10.3, true);
  switches.onInitSegment();
  expect(told).toEqual([["levelSwitched", 2]]);
  playTo(10.2);
  expect(told).toHaveLength(1);
  playTo(10.3);
  expect(told.slice(1)).toEqual([["levelSwitchPlaying", 2]]);
  expect(switches.hasPending).toBe(false);
});

test("a level that was asked for at once doesn't play while the buffer holds the one before", () => {
  const { switches, told, ask, playTo } = createSwitches();
  ask(1, 5, false);
  playTo(5.1);
  expect(told).toEqual([]);
  switches.onSeek(7);
  switches.onInitSegment();
  playTo(6);
  playTo(7);
  expect(told).toEqual([
    ["levelSwitched", 1],
    ["levelSwitchPlaying", 1],
  ]);
});

test.for<[keys: number[], isSought: boolean, seeks: number[]]>([
  [[0], false, [10]],
  [[0], true, []],
  [[0, 5], false, []],
  [[10], false, []],
])(
  "playback at 2 s gets into a level for 10 s with key pictures at %j, sought meanwhile: %s",
  ([keys, isSought, seeks]) => {
    const { switches, sought, ask, playTo } = createSwitches();
    playTo(2);
    ask(1, 10, true);
    switches.onInitSegment();
    for (const pts of keys)
      switches.onPictures({ keyTime: [{ key: true, pts, cts: 0, originPTS: pts }] });
    if (isSought) switches.onSeeking();
    playTo(10);
    expect(sought).toEqual(seeks);
  },
);
