import { mkdirSync, readdirSync, renameSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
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

test("a text that can't be written whole leaves no part of it", () => {
  const folder = join(client.dataFolder, "texts");
  const taken = join(folder, "taken");
  mkdirSync(taken, { recursive: true });
  expect(() => writeWhole(taken, "text")).toThrow();
  expect(readdirSync(folder)).toEqual(["taken"]);
});
