import { expect, test } from "vitest";
import { ChunkQueue } from "./chunk-queue.ts";

/** A queue that holds 0, 1, 2 … in arrays of the given lengths. */
function queueOf(...lengths: number[]): ChunkQueue {
  const queue = new ChunkQueue();
  let next = 0;
  for (const length of lengths) queue.put(Uint8Array.from({ length }, () => next++));
  return queue;
}

test("reads arrays of any length as one stream", () => {
  const queue = queueOf(3, 1, 4, 2);
  expect(queue.read(5)).toEqual(Uint8Array.of(0, 1, 2, 3, 4));
  expect(queue.get(2)).toEqual(Uint8Array.of(0, 1));
  expect(queue.get(4)).toEqual(Uint8Array.of(2, 3, 4, 5));
  queue.skip(1);
  expect(queue.unreadLen).toBe(3);
  expect(queue.get(3)).toEqual(Uint8Array.of(7, 8, 9));
  expect([queue.unreadLen, queue.get(0)]).toEqual([0, new Uint8Array(0)]);
});

test.each([11, -1, Number.NaN])(
  "gives nothing and keeps everything when asked for %d bytes",
  (count) => {
    const queue = queueOf(6, 4);
    queue.get(1);
    expect(queue.get(count) ?? queue.read(count) ?? queue.getView(count)).toBeUndefined();
    queue.skip(count);
    expect(queue.get(9)).toHaveLength(9);
  },
);

test("gives buffers away only when nobody else reads them", () => {
  const whole = Uint8Array.of(1, 2, 3);
  const part = new Uint8Array(8).subarray(2, 6);
  const queue = new ChunkQueue();
  queue.put(whole);
  queue.put(part);
  queue.put(Uint8Array.of(9, 9, 9));
  expect(queue.get(3)).toBe(whole);
  expect(queue.get(4)?.buffer.byteLength).toBe(4);
  expect(queue.get(2)?.buffer.byteLength).toBe(2);
  queue.put(part);
  queue.skip(1);
  expect(queue.getView(2)?.buffer).toBe(part.buffer);
});

test("refuses to grow past its limit", () => {
  const queue = new ChunkQueue();
  const piece = new Uint8Array(ChunkQueue.MAX_CACHE_SIZE / 4);
  for (let i = 0; i < 3; i++) queue.put(piece);
  expect(() => queue.put(piece)).toThrow("max cache size");
  queue.skip(1);
  queue.put(piece);
});
