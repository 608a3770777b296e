import { expect, it } from "vitest";
import { WorkerMediaStorage } from "./media-storage.ts";
import { WorkerWithResponse } from "./worker-channel.ts";

interface Sent {
  event: string;
  userData: number;
}

/** A worker that answers when the test says so. */
function fakeWorker() {
  const sent: Sent[] = [];
  const worker = Object.assign(new EventTarget(), {
    onmessage: null as Worker["onmessage"],
    onmessageerror: null,
    onerror: null,
    terminate() {},
    postMessage: (message: Sent) => void sent.push(message),
  });
  const answer = (index: number, fields: object) => {
    const { event, userData } = sent[index] ?? {};
    const data = { event: `${event}-resp`, userData, ...fields };
    worker.onmessage?.call(worker, new MessageEvent("message", { data }));
  };
  return { channel: new WorkerWithResponse(worker), answer };
}

it("gives each request its own answer, in whatever order they come", async () => {
  const { channel, answer } = fakeWorker();
  const first = channel.post("readFile", "a.txt");
  const second = channel.post("readFile", "b.txt");
  const third = channel.post("cwd", undefined);
  answer(1, { payload: "B" });
  answer(2, { error: "no folder" });
  answer(0, { payload: "A" });
  answer(0, { payload: "late" });
  expect(await Promise.all([first, second])).toEqual(["A", "B"]);
  await expect(third).rejects.toBe("no folder");
});

it("takes a file without bytes for a missing one", async () => {
  const { channel, answer } = fakeWorker();
  const file = new WorkerMediaStorage(channel).getFileBlob("a.mp4");
  answer(0, { payload: new Uint8Array() });
  await expect(file).rejects.toMatchObject({
    category: "fs",
    code: 1000,
    message: "a.mp4 not found",
  });
});
