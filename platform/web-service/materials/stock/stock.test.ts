import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { Stock } from "./stock.ts";

const folder = mkdtempSync(join(tmpdir(), "stock-"));
afterAll(() => rmSync(folder, { recursive: true }));

test("a file is made once, and anew when an earlier version has made it", async () => {
  // As the first version left it.
  writeFileSync(join(folder, "music-song-m4a"), "loud");
  const readSong = async (sound: string) => {
    const stock = new Stock(
      folder,
      new Map([["music/song.m4a", (path) => writeFile(path, sound)]]),
    );
    return readFileSync((await stock.fileOf("music/song.m4a")) ?? "", "utf8");
  };
  expect(await readSong("quiet")).toBe("quiet");
  expect(await readSong("other")).toBe("quiet");
  expect(readdirSync(folder)).toHaveLength(1);
});
