import { expect, it } from "vitest";
import { createActor } from "xstate";
import { createPlayerMachine, type PlayerEvent, type PlayerSteps } from "./machine.ts";

function startMachine(autoPlay = false) {
  const steps: string[] = [];
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      void steps.push([name, ...values].join(" "));
  const player: PlayerSteps = {
    autoPlay,
    needsStillFrame: false,
    setAccurateSeek: note("accurate"),
    setPlaybackOffset: note("offset"),
    enterPaused: note("paused"),
    stopLoop: note("stop loop"),
    startPlaying: note("start"),
    stopPlaying: note("stop"),
    restartClock: note("restart"),
    enterBuffering: note("buffer"),
    enterRendering: note("render"),
    finish: note("finish"),
  };
  const actor = createActor(createPlayerMachine(player)).start();
  return {
    accepts: (event: PlayerEvent) => actor.getSnapshot().can(event),
    send(event: PlayerEvent) {
      steps.length = 0;
      actor.send(event);
      return [...steps];
    },
    steps,
  };
}

const play = { type: "play" } as const;
const seek = { type: "seek", playbackTime: 3 } as const;

it("leaves states before it acts and enters others after", () => {
  const { send, accepts, steps } = startMachine();
  expect(steps).toEqual(["accurate false", "paused"]);
  expect(accepts({ type: "pause" })).toBe(false);
  expect(send(seek)).toEqual(["stop loop", "accurate true", "offset 3", "paused"]);

  expect(send(play)).toEqual(["stop loop", "start", "buffer"]);
  expect(accepts(play)).toBe(false);
  expect(send({ type: "endOfStream" }), "while buffering").toEqual([]);
  expect(send({ type: "streamContinuous" })).toEqual(["render"]);
  expect(send({ type: "streamLoading" })).toEqual(["buffer"]);
  expect(send({ type: "pause" })).toEqual(["stop", "accurate false", "paused"]);

  send(play);
  expect(send(seek)).toEqual(["stop", "accurate true", "offset 3", "paused"]);
  send(play);
  send({ type: "streamContinuous" });
  expect(send({ type: "endOfStream" })).toEqual(["finish", "stop", "accurate true", "paused"]);
});

it("goes on playing after a seek when that is wanted", () => {
  const { send } = startMachine(true);
  send(play);
  expect(send(seek)).toEqual(["offset 3", "restart", "buffer"]);
  send({ type: "streamContinuous" });
  expect(send(seek)).toEqual(["offset 3", "restart", "buffer"]);
});

it("pauses on the last frame after an error", () => {
  const { send } = startMachine();
  const fault = { type: "setLastErrorInfo", error: new Error("lost context") } as const;
  expect(send(fault)).toEqual(["stop loop", "accurate false", "paused"]);
  send(play);
  expect(send(fault)).toEqual(["stop", "accurate false", "paused"]);
});
