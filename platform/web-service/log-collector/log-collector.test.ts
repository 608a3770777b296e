import { mkdtemp, readdir, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { TestClient } from "../test-client.ts";
import { PackageLog } from "./package-log.ts";

const client = new TestClient({ whiteUsers: { users: ["ann+1@example.org"], token: "a/b/c" } });
beforeAll(() => client.start());
afterAll(() => client.end());

const common = { app_package: { product_name: "lumora" } };
const logs = [{ client_timestamp: 1 }];
const path = "rest/wd/common/log/collect/misc2?v=3.10.45&qpn=lumora";

test.each([
  [`POST ${path}`, { common, logs }, { result: 1 }],
  [
    "POST rest/kd/log/collect?v=3.10.45&qpn=7&_json=1&biz=",
    { log: { event: logs } },
    { result: 1 },
  ],
  [`POST ${path}`, { common, logs: [] }, { result: 2 }],
  [`POST ${path}x`, { common, logs }, { result: 2 }],
  ["POST rest/wd/common/log/collect/vantrel?v=1&qpn=lumora", { common, logs }, { result: 2 }],
  [
    "GET dp/platform/da/vantrel/api/uid/a/b/c?uid=ann%2B1%40example.org",
    undefined,
    { code: 0, data: true },
  ],
  ["GET dp/platform/da/vantrel/api/uid/a/b/c?uid=ben", undefined, { code: 0, data: false }],
  ["GET dp/platform/da/vantrel/api/uid/a/b/d?uid=ben", undefined, { code: 1 }],
])("%s is answered", async (call, sent, answer) => {
  expect(await client.ask(call, sent)).toMatchObject({ status: 200, data: answer });
});

test("accepted packages are written down as they came, others are not", async () => {
  const file = join(client.dataFolder, "log-collector/packages.jsonl");
  await rm(file, { force: true });
  const sent = { common, logs: [{ client_timestamp: 7 }] };
  await client.ask(`POST ${path}`, sent);
  await client.ask(`POST ${path}`, { common, logs: [] });
  const lines = (await readFile(file, "utf8")).trim().split("\n");
  expect(lines.map((line) => JSON.parse(line))).toEqual([
    expect.objectContaining({ channel: "protocol 3", body: JSON.stringify(sent) }),
  ]);
});

test("a full file is set aside in place of the one before, and a deleted folder made anew", async () => {
  const folder = await mkdtemp(join(tmpdir(), "package-log-"));
  const log = new PackageLog(join(folder, "log.jsonl"), 20);
  for (let line = 1; line <= 7; line++) await log.add({ line, text: "x" });
  expect((await readdir(folder)).sort()).toEqual(["log.jsonl", "log.old.jsonl"]);
  expect(await readFile(join(folder, "log.jsonl"), "utf8")).toMatch(/^\{"line":7/);

  await rm(folder, { recursive: true });
  await log.add({ line: 8 });
  expect(await readFile(join(folder, "log.jsonl"), "utf8")).toBe('{"line":8}\n');
  await rm(folder, { recursive: true });
});
