import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { serveStaticContent } from "./static-content.ts";

test("serves the files of its folder and nothing beside it", async () => {
  const parent = mkdtempSync(join(tmpdir(), "static-content-"));
  onTestFinished(() => rmSync(parent, { recursive: true }));
  const folder = join(parent, "files");
  mkdirSync(join(folder, "texts"), { recursive: true });
  writeFileSync(join(folder, "texts/pt-BR.json"), "{}");
  writeFileSync(join(parent, "files-secret.txt"), "secret");

  const { address, close } = await serveStaticContent(0, folder);
  onTestFinished(close);
  const pack = await fetch(`${address}/texts/pt-BR.json?t=1`);
  expect(await pack.text()).toBe("{}");
  expect(pack.headers.get("content-type")).toBe("application/json");
  expect(pack.headers.get("cross-origin-resource-policy")).toBe("cross-origin");
  const etag = pack.headers.get("etag") ?? "";
  const again = await fetch(`${address}/texts/pt-BR.json`, { headers: { "If-None-Match": etag } });
  expect(again.status).toBe(304);

  const missing = await fetch(`${address}/texts/fr.json`);
  expect(await missing.json()).toEqual({ language: [], textList: [] });

  for (const path of ["", "texts", "none.json", "..%2Ffiles-secret.txt", "%00", "%E0%A4"]) {
    expect((await fetch(`${address}/${path}`)).status).toBe(404);
  }
  expect((await fetch(`${address}/texts/pt-BR.json`, { method: "POST" })).status).toBe(405);
});
