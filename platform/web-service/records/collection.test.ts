import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { Collection } from "./collection.ts";

function openFolder() {
  const folder = mkdtempSync(join(tmpdir(), "collection-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return { folder, open: () => new Collection<{ text: string; name?: string }>(folder) };
}

test("what changes a record while a long one is being written isn't lost", async () => {
  const { folder, open } = openFolder();
  const records = open();
  records.put("a", { text: "short" });
  const written = records.putLater("a", (current) => ({ ...current, text: "long" }));
  expect(records.get("a")).toEqual({ text: "short" });
  records.put("a", { text: "short", name: "River" });
  await written;
  expect([records.get("a"), open().get("a")]).toEqual(
    Array(2).fill({ text: "long", name: "River" }),
  );
  expect(readdirSync(folder)).toEqual(["a.json"]);
});

test("a long record that can't be written leaves the last one, and no part of itself", async () => {
  const { folder, open } = openFolder();
  const records = open();
  records.put("a", { text: "first" });
  renameSync(folder, `${folder}-away`);
  await expect(records.putLater("a", () => ({ text: "second" }))).rejects.toThrow("ENOENT");
  renameSync(`${folder}-away`, folder);
  expect([records.get("a"), open().get("a")]).toEqual(Array(2).fill({ text: "first" }));
  const gone = records.putLater("a", (current) => {
    if (!current) throw new Error("It was deleted");
    return { text: "third" };
  });
  records.delete("a");
  await expect(gone).rejects.toThrow("deleted");
  expect(readdirSync(folder)).toEqual([]);
  // Something else has its name.
  mkdirSync(join(folder, "a.json"));
  await expect(records.putLater("a", () => ({ text: "fourth" }))).rejects.toThrow("EISDIR");
  expect(readdirSync(folder)).toEqual(["a.json"]);
});

test("a long record keeps each of its characters", async () => {
  const { open } = openFolder();
  const texts = ["😀", "a😀"].map((start) => start + "😀".repeat(1_200_000));
  for (const text of texts) {
    await open().putLater("a", () => ({ text }));
    expect(open().get("a")?.text === text).toBe(true);
  }
});

test.each(["", '{"text":"ha', "null", "\0\0\0"])(
  "a record that holds %j is put aside and named, and the others are read",
  (content) => {
    const log = vi.spyOn(console, "error").mockReturnValue();
    onTestFinished(() => log.mockRestore());
    const { folder, open } = openFolder();
    open().put("a", { text: "whole" });
    open().put("b", { text: "broken" });
    const path = join(folder, "b.json");
    writeFileSync(path, content);
    const records = open();
    expect([...records.values()]).toEqual([{ text: "whole" }]);
    expect(log.mock.calls.flat().join()).toContain(path);

    records.put("b", { text: "new" });
    expect(readFileSync(`${path}.damaged`, "utf8")).toBe(content);
    expect([open().isComplete, open().get("b")]).toEqual([false, { text: "new" }]);
  },
);
