import { fileURLToPath } from "node:url";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type MediaServer, startMediaServer, withFaults } from "./index.ts";

const bytes = Uint8Array.from({ length: 200_000 }, (_, i) => i % 251);
let server: MediaServer;
beforeAll(async () => {
  const folder = fileURLToPath(new URL(".", import.meta.url));
  server = await startMediaServer({ "some/file.bin": bytes, folder });
});
afterAll(() => server.close());

const ask = (range?: string, faults = {}) =>
  fetch(withFaults(`${server.address}some/file.bin`, faults), { headers: range ? { range } : {} });

test.each([
  [undefined, 200, 0, 200_000],
  ["bytes=100-199", 206, 100, 200],
  ["bytes=199990-", 206, 199_990, 200_000],
  ["bytes=-5", 206, 199_995, 200_000],
])("range %s", async (range, status, start, end) => {
  const answer = await ask(range);
  expect(answer.status).toBe(status);
  expect(new Uint8Array(await answer.arrayBuffer())).toEqual(bytes.slice(start, end));
});

test("what lies outside or isn't there is refused", async () => {
  const outside = await ask("bytes=200000-");
  expect(outside.status).toBe(416);
  expect(outside.headers.get("content-range")).toBe("bytes */200000");
  expect((await fetch(`${server.address}../package.json`)).status).toBe(404);
});

test("a part may be asked for in the query, and a file in a folder", async () => {
  const part = await fetch(`${server.address}some/file.bin?start=5&end=9`);
  expect([part.status, (await part.arrayBuffer()).byteLength]).toEqual([206, 5]);
  expect((await fetch(`${server.address}folder/faults.ts`)).status).toBe(200);
});

test("faults", async () => {
  const once = withFaults(`${server.address}some/file.bin`, { status: 503, times: 1 });
  expect([(await fetch(once)).status, (await fetch(once)).status]).toEqual([503, 200]);
  expect((await ask("bytes=0-9", { ignoreRanges: 1 })).status).toBe(200);
  await expect((await ask(undefined, { cut: 70_000 })).arrayBuffer()).rejects.toThrow();

  const stalled = await ask(undefined, { stall: 70_000 });
  const reader = stalled.body?.getReader();
  let received = 0;
  while (received < 70_000) received += (await reader?.read())?.value?.byteLength ?? 0;
  const more = await Promise.race([
    reader?.read(),
    new Promise((resolve) => setTimeout(resolve, 100, "nothing")),
  ]);
  expect([received, more]).toEqual([70_000, "nothing"]);
  await reader?.cancel();
});
