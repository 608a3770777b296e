import { expect, test } from "vitest";
import { EngineEmitter } from "./emitter.ts";
import { createErrorRecord, ErrorDetails, type ErrorRecord, ErrorTypes } from "./errors.ts";
import { KEvents } from "./events.ts";

interface Events {
  [KEvents.MP4_NOT_FASTSTART]: { pos: number };
  [KEvents.ERROR]: ErrorRecord;
  [KEvents.LOAD_END]: object;
}

test("a handle removes its own listener, once", () => {
  const emitter = new EngineEmitter<Events>();
  const heard: string[] = [];
  const listener = () => heard.push("twice");
  emitter.on(KEvents.MP4_NOT_FASTSTART, listener);
  const handle = emitter.on(KEvents.MP4_NOT_FASTSTART, listener);
  emitter.prependListener(KEvents.MP4_NOT_FASTSTART, ({ pos }) => heard.push(`first ${pos}`));
  emitter.emit(KEvents.MP4_NOT_FASTSTART, { pos: 7 });
  expect(heard).toEqual(["first 7", "twice", "twice"]);
  handle.destroy();
  handle.destroy();
  expect(emitter.listenerCount(KEvents.MP4_NOT_FASTSTART)).toBe(2);
});

test("an error that nobody listens for fails the call that raised it", () => {
  const emitter = new EngineEmitter<Events>();
  const record = createErrorRecord(ErrorTypes.MUX_ERROR, ErrorDetails.REMUX_ERROR, "broken");
  expect(() => emitter.emit(KEvents.ERROR, record)).toThrow(expect.objectContaining(record));
  const handle = emitter.on(KEvents.ERROR, () => {});
  expect(emitter.emit(KEvents.ERROR, record)).toBe(true);
  handle.destroy();
  expect(emitter.emit(KEvents.LOAD_END, {})).toBe(false);
});
