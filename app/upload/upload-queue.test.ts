import { beforeEach, expect, test, vi } from "vitest";
import type { UploadKeysRequest } from "#app/contract";
import type { UploadOptions } from "../service/uploads.ts";
import type { UploadItem } from "./upload-item.ts";
import { UploadQueue } from "./upload-queue.ts";

const service = vi.hoisted(() => ({
  getUploadKeys: vi.fn(),
  upload: vi.fn<(file: File, bucket: string, key: string, options: UploadOptions) => unknown>(),
}));
vi.mock("../service/uploads.ts", () => service);

/** Ends the upload under way, which an abort does too. */
let finish = (_?: Error) => {};
/** The files that are stored, or on their way. */
const sent = () => service.upload.mock.calls.map(([{ name }, , key]) => `${name} as ${key}`);

beforeEach(() => {
  vi.resetAllMocks();
  service.getUploadKeys.mockImplementation(async ({ files }: UploadKeysRequest) => ({
    business_id: "42",
    keys: files.map(({ filename }) => ({ bucket: "media", key: `key of ${filename}`, filename })),
  }));
  service.upload.mockImplementation((_file, _bucket, _key, { abortController }) => {
    return new Promise<void>((resolve, reject) => {
      finish = (error) => (error ? reject(error) : resolve());
      abortController?.signal.addEventListener("abort", () =>
        reject(new DOMException("Upload canceled", "AbortError")),
      );
    });
  });
});

function openQueue(onStored?: (id: string) => unknown) {
  const items: Record<string, Partial<UploadItem>> = {};
  const queue = new UploadQueue({
    scene: "ai_tools",
    sessionId: "form",
    onChange: (id, change) => {
      items[id] = { ...items[id], ...change };
    },
    onStored,
  });
  const add = (...names: string[]) => {
    for (const id of names) queue.announce(id);
    return queue.add(names.map((id) => ({ id, file: new File([], id) })));
  };
  return { items, queue, add };
}

test("files get their keys together and are stored one after another", async () => {
  const { items, add } = openQueue();
  const first = add("a", "b");
  await expect.poll(sent).toEqual(["a as key of a"]);
  void add("c");
  finish();
  await expect.poll(sent).toHaveLength(2);
  expect(items).toMatchObject({
    a: { status: "completed", bucket: "media", key: "key of a", businessId: "42" },
    b: { status: "uploading" },
  });
  finish();
  await expect.poll(sent).toHaveLength(3);
  finish();
  await first;
  expect(items).toMatchObject({ c: { status: "completed" } });
  const requests = service.getUploadKeys.mock.calls.map(([{ files }]) => files.length);
  expect(requests).toEqual([2, 1]);
});

test("a removed file is stopped, passed over or left out, and never reports back", async () => {
  const { items, queue, add } = openQueue();
  queue.announce("early");
  queue.remove("early");
  await queue.add([{ id: "early", file: new File([], "early") }]);
  expect(service.getUploadKeys).not.toHaveBeenCalled();

  const all = add("under way", "waiting", "kept");
  await expect.poll(sent).toHaveLength(1);
  queue.remove("waiting");
  queue.remove("under way");
  await expect.poll(sent).toHaveLength(2);
  expect(sent()[1]).toContain("kept");
  queue.clear();
  await all;
  for (const { status, errMsg } of Object.values(items)) {
    expect(status).not.toBe("completed");
    expect(errMsg).toBeUndefined();
  }
});

test("a failure marks its own files, and the others go on", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { items, add } = openQueue((id) => {
    if (id === "refused") throw new Error("The service refused it");
  });
  service.getUploadKeys.mockRejectedValueOnce(new Error("No network"));
  await add("no answer");
  service.getUploadKeys.mockResolvedValueOnce({
    business_id: "42",
    keys: ["broken", "refused", "good"].map((key) => ({ bucket: "media", key, filename: key })),
  });
  const all = add("broken", "refused", "good", "no key");
  await expect.poll(sent).toHaveLength(1);
  finish(new Error("The storage is full"));
  await expect.poll(sent).toHaveLength(2);
  finish();
  await expect.poll(sent).toHaveLength(3);
  finish();
  await all;
  const states = Object.entries(items).map(([id, { status }]) => `${id}: ${status}`);
  expect(states.sort()).toEqual([
    "broken: error",
    "good: completed",
    "no answer: error",
    "no key: error",
    "refused: error",
  ]);
});
