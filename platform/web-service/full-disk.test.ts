import fs, { mkdirSync, readdirSync, renameSync } from "node:fs";
import { syncBuiltinESMExports } from "node:module";
import { join } from "node:path";
import { Readable } from "node:stream";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { FileStore } from "./object-storage/file-store.ts";
import { writeWhole } from "./records/write-whole.ts";
import { TestClient } from "./test-client.ts";

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.end());

/** Without its folder, no record of this kind can be written. Answers what brings it back. */
function refuseWrites(kind: string) {
  const folder = join(client.dataFolder, kind);
  renameSync(folder, `${folder}-away`);
  return () => renameSync(`${folder}-away`, folder);
}

test("a service that can't write goes on, and does later what it couldn't end", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
  const token = await client.signUp("ada@example.com");
  const { control } = client.service;
  const release = control.holdNextJob("campaignFilm");
  control.failNextJob("campaignFilm", 0);
  const film = { source: "CNY", prompt: "Hello", product_ratio: "16:9", title: "Film" };
  const { data } = await client.ask("POST campaigns/tasks", film, token);
  const status = async () =>
    (await client.ask(`GET campaigns/tasks/${data.task_id}`, undefined, token)).data.task_status;

  const allowWrites = [refuseWrites("jobs"), refuseWrites("tokens")];
  release();
  await expect.poll(status).toBe("failed");
  // By now the sign-in would be renewed.
  vi.setSystemTime(Date.now() + 2 * 24 * 60 * 60 * 1000);
  expect(await client.ask("GET account", undefined, token)).toMatchObject({ status: 200 });

  for (const allow of allowWrites) allow();
  await client.restart();
  expect(await status()).toBe("processing");
});

test("an upload that can't be noted leaves no file", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  onTestFinished(() => void vi.restoreAllMocks());
  const token = await client.signUp("bob@example.com");
  const { key } = await client.store("film.mp4", Buffer.from("first"), token);
  const allowWrites = refuseWrites("objects");
  const address = `${client.service.address}/storage/lumora/${key}`;
  const headers = { Authorization: `Bearer ${token}` };
  const { status } = await fetch(address, { method: "PUT", headers, body: "second" });
  expect(status).toBe(500);
  allowWrites();
  expect(await (await fetch(address, { headers })).text()).toBe("first");
  expect(readdirSync(join(client.dataFolder, "files"))).toHaveLength(1);
});

test("a full disk is told as such, by saves and uploads", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const token = await client.signUp("eve@example.com");
  const { key } = await client.store("film.mp4", Buffer.from("first"), token);
  const failure = new Error("ENOSPC: no space left on device, write");
  const fail = () => {
    throw failure;
  };
  vi.spyOn(fs, "writeFileSync").mockImplementation(fail);
  const open = fs.createWriteStream;
  vi.spyOn(fs, "createWriteStream").mockImplementation((...target) =>
    Object.assign(open(...target), {
      _write: (_chunk: Buffer, _encoding: string, end: (error: Error) => void) => end(failure),
    }),
  );
  syncBuiltinESMExports();
  onTestFinished(() => {
    vi.restoreAllMocks();
    syncBuiltinESMExports();
  });

  const preferences = { hot_words: ["Lumora"] };
  expect(await client.ask("PATCH account/preferences", preferences, token)).toMatchObject({
    status: 507,
    data: { detail: { code: "STORAGE_FULL" } },
  });
  const headers = { Authorization: `Bearer ${token}` };
  const body = new Blob([new Uint8Array(4_000_000)]);
  const address = `${client.service.address}/storage/lumora/${key}`;
  const upload = await fetch(address, { method: "PUT", headers, body });
  expect([upload.status, await upload.text()]).toEqual([
    507,
    expect.stringContaining("STORAGE_FULL"),
  ]);
});

test("a text that can't be written whole leaves no part of it", () => {
  const folder = join(client.dataFolder, "texts");
  const taken = join(folder, "taken");
  mkdirSync(taken, { recursive: true });
  expect(() => writeWhole(taken, "text")).toThrow();
  expect(readdirSync(folder)).toEqual(["taken"]);
});

test("an upload that breaks off before its file is open leaves none", async () => {
  const open = fs.open;
  vi.spyOn(fs, "open").mockImplementation((...target) => {
    setTimeout(() => open(...target), 100);
  });
  onTestFinished(() => {
    vi.restoreAllMocks();
  });
  const folder = join(client.dataFolder, "broken");
  const broken = new Readable({ read: () => broken.destroy(new Error("broken off")) });
  await expect(new FileStore(folder).receive(broken)).rejects.toThrow("broken off");
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(readdirSync(folder)).toEqual([]);
});
