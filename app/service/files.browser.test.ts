import { afterEach, beforeAll, expect, inject, test, vi } from "vitest";
import { mediaAddress } from "#testing/browser";
import { LStorage } from "../storage.ts";
import { downloadFile } from "./download.ts";
import { getUploadKeys, upload } from "./uploads.ts";

const { address, token } = inject("webService");
const MiB = 1024 ** 2;

beforeAll(() => LStorage.setBearer(token));
afterEach(() => vi.restoreAllMocks());

async function newKey(filename: string) {
  const { keys } = await getUploadKeys({ scene: "project_source", files: [{ filename }] });
  const [entry] = keys;
  if (!entry) throw new Error("The service gave no key");
  return entry;
}

/** What the storage has under a key. */
function stored({ bucket, key }: { bucket: string; key: string }): Promise<Response> {
  const headers = { Authorization: `Bearer ${token}` };
  return fetch(`${address}/storage/${bucket}/${key}`, { method: "HEAD", headers });
}

/** Every request of the page as "METHOD address". */
function watchRequests(): string[] {
  const seen: string[] = [];
  const { fetch } = globalThis;
  vi.spyOn(globalThis, "fetch").mockImplementation((input, init) => {
    const request = input instanceof Request ? input : new Request(input, init);
    seen.push(`${request.method} ${request.url}`);
    return fetch(request);
  });
  return seen;
}

test("a large file is stored in parts, with progress on the way", async () => {
  const entry = await newKey("long.bin");
  const steps: number[] = [];
  const file = new Blob([new Uint8Array(11 * MiB).fill(7)]);
  await upload(file, entry.bucket, entry.key, {
    onProgress: (percent) => steps.push(percent),
  });
  expect(steps.length).toBeGreaterThan(1);
  expect(steps).toEqual([...steps].sort((a, b) => a - b));
  expect(steps.at(-1)).toBe(100);
  expect((await stored(entry)).headers.get("Content-Length")).toBe(String(file.size));
});

test("an aborted upload leaves nothing behind", async () => {
  const entry = await newKey("stopped.bin");
  const { bucket, key } = entry;
  const requests = watchRequests();
  const abortController = new AbortController();
  const stopped = upload(new Blob([new Uint8Array(40 * MiB)]), bucket, key, {
    abortController,
    onProgress: () => abortController.abort(),
  });
  await expect(stopped).rejects.toMatchObject({ name: "AbortError" });
  await expect.poll(() => requests.at(-1)).toMatch(/^DELETE .*uploadId=/);
  expect(requests.filter((request) => request.startsWith("PUT")).length).toBeLessThan(8);
  expect((await stored(entry)).status).toBe(404);

  const again = upload(new Blob(["late"]), bucket, key, { abortController });
  await expect(again).rejects.toMatchObject({ name: "AbortError" });

  const atTheEnd = new AbortController();
  const almostDone = upload(new Blob([new Uint8Array(6 * MiB)]), bucket, key, {
    abortController: atTheEnd,
    onProgress: (percent) => percent === 100 && atTheEnd.abort(),
  });
  await expect(almostDone).rejects.toMatchObject({ name: "AbortError" });
  expect((await stored(entry)).status).toBe(404);
});

test("a key that was not handed out is refused", async () => {
  const { bucket } = await newKey("mine.bin");
  await expect(upload(new Blob(["x"]), bucket, "theirs/file.bin")).rejects.toThrow();
});

test("a download is saved under its name, and an error page is not", async () => {
  const saved: string[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    saved.push(this.download);
  });
  await downloadFile(mediaAddress("picture.png"), "My picture.png", false);
  expect(saved).toEqual(["My picture.png"]);
  const missing = downloadFile(mediaAddress("picture.png", { status: 404 }), "x.png");
  await expect(missing).rejects.toThrow("404");
  expect(saved).toHaveLength(1);
});
