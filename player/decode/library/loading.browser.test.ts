/*
 * Runs the loader against real decoder files and the browser's own local storage. The helper waits
 * for a result or an error and boils it down to the cache outcome, the file names and the size of
 * the wasm file, so that whole loads can be compared. The steps of the first test build on each
 * other, as each leaves its library in the caches for the next.
 */
import { expect, test } from "vitest";
import { KEvents } from "#player/base";
import { createDecodeStage, type DecodeStage } from "#player/testing/decode-stage";
import { getDecLibURL } from "./addresses.ts";
import { DecLibLoader } from "./dec-lib-loader.ts";

/** Loads a library and answers what came of it. */
async function load(
  stage: DecodeStage,
  { ignoreCache = false, simd = true, threads = true, kind = "h265" as const } = {},
) {
  const loaded = stage.collect(KEvents.DEC_LIB_LOADED);
  const loader = new DecLibLoader(stage.context);
  loader.load(ignoreCache, kind, simd, threads);
  // A load ends in one event or one error, so the sum reaches 1 either way; with an error, the
  // default below gives "failed".
  await expect.poll(() => loaded.length + stage.errors.length).toBe(1);
  loader.destroy();
  const [{ lib, hitCache } = { lib: undefined, hitCache: "failed" }] = loaded;
  const names = [lib?.wasm, lib?.js, lib?.jsw].map((part) => part?.url.split("/").at(-1));
  return { hitCache, names, bytes: lib?.wasm.data?.length ?? 0 };
}

test("each build has its files, and a library that was loaded once is not fetched again", async () => {
  const { key } = getDecLibURL("h265");
  localStorage.removeItem(key);
  // `ignoreCache` only skips the lookup: the result is still saved, which the "mem" hit below
  // depends on.
  const first = await load(createDecodeStage("film.mp4"), { ignoreCache: true });
  expect(first.hitCache).toBe("none");
  expect(first.names).toEqual([
    "vesk-dec265-simd-threads-10.wasm",
    "vesk-dec265-simd-threads-10.js",
    "vesk-dec265-threads-10.worker.js",
  ]);
  expect(await load(createDecodeStage("film.mp4"))).toEqual({ ...first, hitCache: "mem" });

  // Another build pushes it out of the page's memory, and out of local storage too.
  const plain = await load(createDecodeStage("film.mp4"), { simd: false, threads: false });
  expect(plain).toMatchObject({
    hitCache: "none",
    names: ["vesk-dec265-10.wasm", "vesk-dec265-10.js", undefined],
  });
  // Keeps the stored plain build while the next load replaces it in both places. Once put back, it
  // is in local storage but not in memory, so the last load has to answer "ls".
  const stored = localStorage.getItem(key) ?? "";
  await load(createDecodeStage("film.mp4"));
  localStorage.setItem(key, stored);
  const again = await load(createDecodeStage("film.mp4"), { simd: false, threads: false });
  expect(again).toEqual({ ...plain, hitCache: "ls" });
  localStorage.removeItem(key);
});

test("a library that can't be had is an error that says which", async () => {
  // SIMD and threads are on by default, so `libST` is the address that gets chosen and gives the
  // 404.
  const stage = createDecodeStage("film.mp4", {
    videoDecUrls: { h265: { ...getDecLibURL("h265"), libST: `${getDecLibURL("h265").lib}.none` } },
  });
  expect((await load(stage)).hitCache).toBe("failed");
  expect(stage.errors).toMatchObject([{ type: "networkError", details: 16, statusCode: 404 }]);
  expect(stage.errors[0].url).toContain(".wasm.none");
});
