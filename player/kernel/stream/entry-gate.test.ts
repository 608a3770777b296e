import { expect, test } from "vitest";
import { KEvents } from "#player/base";
import type { KeyTimeEntry, MuxWorkerReply, VideoSegment } from "#player/pipeline";
import { audioSegment, videoSegment } from "#player/testing/segments";
import { EntryGate } from "./entry-gate.ts";

const sound: MuxWorkerReply = {
  event: KEvents.PARSING_DATA,
  data: { segments: [audioSegment()] },
};
const pictures = (fields: Partial<VideoSegment>): MuxWorkerReply => ({
  event: KEvents.PARSING_DATA,
  data: { segments: [audioSegment(), videoSegment(fields)] },
});
const keyAt = (pts: number, late?: number): KeyTimeEntry[] => [
  { key: true, pts, cts: 0, originPTS: pts, ...(late !== undefined && { late }) },
];
const end = (lacksKey?: true): MuxWorkerReply => ({
  event: KEvents.PARSED_DATA,
  data: { ...(lacksKey && { lacksKey }) },
});

// Each begins at 4 s, and is entered at 4.5 s.
test.each<[name: string, result: "shows" | "goes back" | "waits", replies: MuxWorkerReply[]]>([
  ["a key picture in front", "shows", [sound, pictures({ keyTime: keyAt(4) })]],
  ["a key picture in front, that begins late", "shows", [pictures({ keyTime: keyAt(4.6) })]],
  ["a key picture that comes in time", "shows", [pictures({ keyTime: keyAt(4.4, 0.4) })]],
  ["one that comes too late", "goes back", [sound, pictures({ keyTime: keyAt(4.6, 0.6) })]],
  ["one that was drawn forward to that time", "goes back", [pictures({ keyTime: keyAt(4, 1) })]],
  ["pictures up to that time without one", "goes back", [pictures({ endPTS: 5 })]],
  ["earlier pictures without one", "waits", [pictures({ endPTS: 4.2 })]],
  ["none that can be decoded", "goes back", [pictures({ endPTS: 6, fillDuration: 2 }), end(true)]],
  ["sound alone", "shows", [sound, pictures({ endPTS: 6, fillDuration: 2 }), end()]],
])("%s: the stream %s", (_, result, replies) => {
  for (const hasEarlier of [true, false]) {
    const asked: number[] = [];
    const gate = new EntryGate((sec) => asked.push(sec) > 0 && hasEarlier);
    gate.await(4.5, 4);
    const passed = replies.flatMap((reply) => gate.pass(reply));
    const isOpen = result === "shows" || (result === "goes back" && !hasEarlier);
    expect(passed).toEqual(isOpen ? replies : []);
    expect(asked).toEqual(result === "goes back" ? [4.5] : []);
  }
});

test("once it is known that there is sound alone, nothing waits", () => {
  const gate = new EntryGate(() => true);
  gate.await(4.5, 4);
  expect([sound, end()].flatMap((reply) => gate.pass(reply))).toEqual([sound, end()]);
  gate.await(8.5, 8);
  expect(gate.pass(sound)).toEqual([sound]);
});
