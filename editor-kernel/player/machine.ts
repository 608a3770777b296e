import { type ActorRefFrom, assign, raise, setup } from "xstate";
import {
  FSM_STATE_IDLE,
  FSM_STATE_PAUSED,
  FSM_STATE_PLAY_ERROR,
  FSM_STATE_PLAYING,
} from "../vocabulary/states.ts";

export type PlayerEvent =
  | { type: "play" }
  | { type: "pause" }
  | { type: "seek"; playbackTime: number }
  | { type: "playComplete" }
  | { type: "endOfStream" }
  | { type: "streamLoading" }
  | { type: "streamContinuous" }
  | { type: "setLastErrorInfo"; error: unknown };

/** What the machine has its player do. None of it may throw or wait. */
export interface PlayerSteps {
  /** A seek while playing goes on playing. */
  readonly autoPlay: boolean;
  /** The canvas doesn't show exactly the place at which a pause would stop. */
  readonly needsStillFrame: boolean;
  setAccurateSeek(isAccurate: boolean): void;
  /** Clamped to the draft. */
  setPlaybackOffset(seconds: number): void;
  enterPaused(): void;
  stopLoop(): void;
  startPlaying(): void;
  stopPlaying(): void;
  /** The clock goes on from the playback offset. */
  restartClock(): void;
  enterBuffering(): void;
  enterRendering(): void;
  finish(): void;
}

export type PlayerMachine = ReturnType<typeof createPlayerMachine>;
export type PlayerActor = ActorRefFrom<PlayerMachine>;

/** When the player draws a still frame, plays, waits for pictures, and stops. */
export function createPlayerMachine(player: PlayerSteps) {
  return setup({
    types: {
      context: {} as { lastError: unknown },
      events: {} as PlayerEvent,
    },
    guards: { autoPlay: () => player.autoPlay, needsStillFrame: () => player.needsStillFrame },
    actions: {
      seekAccurately: () => player.setAccurateSeek(true),
      stayOnFrame: () => player.setAccurateSeek(false),
      takeSeekTime: ({ event }) => {
        if (event.type === "seek") player.setPlaybackOffset(event.playbackTime);
      },
      keepError: assign({
        lastError: ({ event }) => (event.type === "setLastErrorInfo" ? event.error : undefined),
      }),
    },
  }).createMachine({
    id: "PreviewPlayer",
    context: { lastError: undefined },
    initial: FSM_STATE_IDLE,
    states: {
      [FSM_STATE_IDLE]: {
        always: { target: FSM_STATE_PAUSED, actions: "stayOnFrame" },
      },
      [FSM_STATE_PAUSED]: {
        entry: () => player.enterPaused(),
        exit: () => player.stopLoop(),
        on: {
          play: FSM_STATE_PLAYING,
          seek: {
            target: FSM_STATE_PAUSED,
            reenter: true,
            actions: ["seekAccurately", "takeSeekTime"],
          },
          setLastErrorInfo: { target: FSM_STATE_PLAY_ERROR, actions: "keepError" },
        },
      },
      [FSM_STATE_PLAYING]: {
        entry: () => player.startPlaying(),
        exit: () => player.stopPlaying(),
        initial: "renderBufferingState",
        on: {
          playComplete: { target: FSM_STATE_PAUSED, actions: "seekAccurately" },
          seek: [
            {
              guard: "autoPlay",
              target: ".renderBufferingState",
              actions: ["takeSeekTime", () => player.restartClock()],
            },
            { target: FSM_STATE_PAUSED, actions: ["seekAccurately", "takeSeekTime"] },
          ],
          pause: [
            { guard: "needsStillFrame", target: FSM_STATE_PAUSED, actions: "seekAccurately" },
            { target: FSM_STATE_PAUSED, actions: "stayOnFrame" },
          ],
          setLastErrorInfo: { target: FSM_STATE_PLAY_ERROR, actions: "keepError" },
        },
        states: {
          renderBufferingState: {
            entry: () => player.enterBuffering(),
            on: { streamContinuous: "renderFrameState" },
          },
          renderFrameState: {
            entry: () => player.enterRendering(),
            on: { endOfStream: "renderFinishState", streamLoading: "renderBufferingState" },
          },
          renderFinishState: {
            entry: [() => player.finish(), raise({ type: "playComplete" })],
          },
        },
      },
      [FSM_STATE_PLAY_ERROR]: {
        always: { target: FSM_STATE_PAUSED, actions: "stayOnFrame" },
      },
    },
  });
}
