/*
 * Checks that servePageFiles answers from memory: a tiny build is written, loaded, deleted and
 * only then requested.
 */
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { servePageFiles } from "./page-files.ts";

test("an open window keeps its page when the next build takes the files away", async () => {
  const folder = await mkdtemp(join(tmpdir(), "page-files-"));
  await mkdir(join(folder, "assets"));
  await writeFile(join(folder, "index.html"), "start");
  await writeFile(join(folder, "assets/editor-1.js"), "editor");
  const respond = await servePageFiles(folder, "https://app.example/dashboard/");
  // Must follow the await above, which has read each file; a later read from disk would now fail.
  await rm(folder, { recursive: true });

  const ask = async (path: string, isPage = false) => {
    const answer = await respond({ address: `https://app.example/dashboard/${path}`, isPage });
    return [answer.status, answer.headers["Content-Type"], Buffer.from(answer.body).toString()];
  };
  expect(await ask("assets/editor-1.js")).toEqual([
    200,
    "text/javascript; charset=utf-8",
    "editor",
  ]);
  // No file has this name, so a page load gets the start page, while the same address asked for as
  // anything else gets 404.
  expect(await ask("editor/42", true)).toEqual([200, "text/html; charset=utf-8", "start"]);
  expect(await ask("editor/42")).toEqual([404, undefined, ""]);
});
