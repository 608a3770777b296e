import { expect, test } from "vitest";
import { EngineEmitter } from "./emitter.ts";
import { createErrorRecord, ErrorDetails, type ErrorRecord, ErrorTypes } from "./errors.ts";
import { KEvents } from "./events.ts";
import { TypedEmitter } from "./typed-emitter.ts";

interface Events {
  [KEvents.MP4_NOT_FASTSTART]: { pos: number };
  [KEvents.ERROR]: ErrorRecord;
  [KEvents.LOAD_END]: object;
}

const event = KEvents.MP4_NOT_FASTSTART;

test("the parts of a player hear an event in their order, whenever they came", () => {
  const emitter = new EngineEmitter<Events>();
  const heard: string[] = [];
  for (const part of ["reports", "kernel", "follow-up", "core"] as const)
    emitter.as(part).on(event, () => heard.push(part));
  emitter.on(event, () => heard.push("another"));
  for (const part of ["recovery", "stream", "pipeline"] as const)
    emitter.as(part).on(event, () => heard.push(part));
  emitter.prependListener(event, () => heard.push("first"));
  emitter.emit(event, { pos: 7 });
  expect(heard).toEqual([
    "first",
    "recovery",
    "pipeline",
    "stream",
    "core",
    "kernel",
    "another",
    "reports",
    "follow-up",
  ]);
});

test("a handle removes its own listener, once", () => {
  const emitter = new EngineEmitter<Events>();
  const heard: number[] = [];
  const listener = ({ pos }: { pos: number }) => heard.push(pos);
  emitter.on(event, listener);
  const handle = emitter.on(event, listener);
  emitter.emit(event, { pos: 7 });
  handle.destroy();
  handle.destroy();
  emitter.emit(event, { pos: 8 });
  expect(heard).toEqual([7, 7, 8]);
});

test("an event reaches those who listened when it was raised", () => {
  const emitter = new TypedEmitter<Events>();
  const heard: string[] = [];
  const leaver = () => heard.push("leaver");
  emitter
    .once(event, ({ pos }) => {
      heard.push(`once ${pos}`);
      emitter.off(event, leaver).on(event, () => heard.push("newcomer"));
      emitter.emit(event, { pos: 8 });
    })
    .on(event, leaver)
    .prependOnceListener(event, ({ pos }) => heard.push(`first ${pos}`));
  emitter.emit(event, { pos: 7 });
  expect(heard).toEqual(["first 7", "once 7", "newcomer", "leaver"]);
  expect(emitter.listenerCount(event)).toBe(1);
});

test("an error that nobody listens for fails the call that raised it, but not a caller's", () => {
  const emitter = new EngineEmitter<Events>();
  const record = createErrorRecord(ErrorTypes.MUX_ERROR, ErrorDetails.REMUX_ERROR, "broken");
  expect(() => emitter.emit(KEvents.ERROR, record)).toThrow(expect.objectContaining(record));
  const handle = emitter.on(KEvents.ERROR, () => {});
  expect(emitter.emit(KEvents.ERROR, record)).toBe(true);
  handle.destroy();
  expect(emitter.emit(KEvents.LOAD_END, {})).toBe(false);
  expect(new TypedEmitter<Events>().emit(KEvents.ERROR, record)).toBe(false);
});
