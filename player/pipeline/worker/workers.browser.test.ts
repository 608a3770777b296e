import { expect, test, vi } from "vitest";
import { KEvents } from "#player/base";
import { feedWorker } from "#player/testing/worker-player";
import { TickWorkerCommand } from "../records/worker-messages.ts";
import { createEngineWorker, TickWorker } from "./create-engine-worker.ts";

test("the mux worker takes over what is pushed, and answers with its events", async () => {
  const post = vi.spyOn(Worker.prototype, "postMessage");
  const feeder = await feedWorker(new Uint8Array(4096), { pieceSize: 1000 });
  expect(feeder.payloads(KEvents.ERROR)[0]).toMatchObject({
    details: 305,
    fatal: true,
    reason: "no demux matching with content found",
  });
  const pushed = post.mock.calls.flatMap(([message]) => ("data" in message ? [message.data] : []));
  expect(pushed.map((data) => data.byteLength)).toEqual([0, 0, 0, 0, 0]);
});

test("the tick worker posts every 40 ms between start and stop", async () => {
  const worker = createEngineWorker(TickWorker);
  let ticks = 0;
  worker?.addEventListener("message", () => ticks++);
  const ticksASecond = async () => {
    const [begin, before] = [performance.now(), ticks];
    await new Promise((resolve) => setTimeout(resolve, 500));
    return (1000 * (ticks - before)) / (performance.now() - begin);
  };
  worker?.postMessage({ cmd: TickWorkerCommand.START });
  // A busy machine may hold some up, but not each time.
  await expect.poll(ticksASecond).toBeCloseTo(25, -1);
  worker?.postMessage({ cmd: TickWorkerCommand.STOP });
  await expect.poll(ticksASecond).toBe(0);
  worker?.terminate();
});

test("where no worker can be had there is none", () => {
  class Refused extends Worker {
    constructor() {
      super("https://elsewhere.example/worker.js");
    }
  }
  expect(createEngineWorker(Refused)).toBeUndefined();
});
