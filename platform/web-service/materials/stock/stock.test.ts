/*
 * Tests the stock with makers that write a few letters, so that what counts is when and how often
 * they run. Both tests use one temporary folder, which goes after the last, and their file names
 * must not overlap, or a file left by one would spare the other its making.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { type MakeFile, Stock } from "./stock.ts";

const folder = mkdtempSync(join(tmpdir(), "stock-"));
afterAll(() => rmSync(folder, { recursive: true }));

test("a file is made once, and anew when an earlier version has made it", async () => {
  // As the first version left it.
  writeFileSync(join(folder, "music-song-m4a"), "loud");
  // A new stock over the same folder, as after a restart: the second call can know of the file
  // only from the disk.
  const readSong = async (sound: string) => {
    const stock = new Stock(
      folder,
      new Map([["music/song.m4a", (path) => writeFile(path, sound)]]),
    );
    return readFileSync((await stock.fileOf("music/song.m4a")) ?? "", "utf8");
  };
  expect(await readSong("quiet")).toBe("quiet");
  expect(await readSong("other")).toBe("quiet");
  // The folder of the current version alone; the constructor has removed the old file beside it.
  expect(readdirSync(folder)).toHaveLength(1);
});

test("files are made ahead one by one, those of the newest call, and until the stock is closed", async () => {
  // Each maker waits until its function here is called, so the test decides when a file is done.
  const finish: (() => void)[] = [];
  const made: string[] = [];
  const makers = ["a", "b", "c", "d", "e"].map((name): [string, MakeFile] => [
    name,
    async (path) => {
      made.push(name);
      await new Promise<void>((resolve) => finish.push(resolve));
      await writeFile(path, name);
    },
  ]);
  const stock = new Stock(folder, new Map(makers));
  stock.makeAhead(["a", "b"]);
  await expect.poll(() => made).toEqual(["a"]);
  stock.makeAhead(["c", "d", "e"]);
  finish.shift()?.();
  await expect.poll(() => made).toEqual(["a", "c"]);
  // Who asks for one waits for no other.
  const asked = stock.fileOf("e");
  // Needs no polling, as fileOf reaches the maker before it first waits.
  expect(made).toEqual(["a", "c", "e"]);
  // Not awaited yet, as closing waits for "c" and "e", which are let go only below.
  const closed = stock.close();
  for (const end of finish) end();
  await Promise.all([asked, closed]);
  // Time enough for "d" to start, had it stayed in the queue.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(made).toEqual(["a", "c", "e"]);
});
