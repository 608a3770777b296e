/*
 * Checks that unpacking undoes packing, and that damaged or foreign input gives undefined and no
 * error.
 */
import { expect, test } from "vitest";
import { fletcher16, packEnvelope, unpackEnvelope } from "./kept-log.ts";

test("an envelope in any language comes back as it was kept, or not at all", () => {
  // For "abc" the running sums modulo 255 end at 39 and 76, and 76 * 256 + 39 = 19495.
  expect([fletcher16("abc"), fletcher16("")]).toEqual([19495, 0]);
  const envelope = JSON.stringify({ title: "影片 é 🎬", path: "a\\b" });
  const packed = packEnvelope(envelope);
  expect(unpackEnvelope(packed)).toBe(envelope);

  const record = JSON.parse(atob(packed));
  // With a value of known sum, each case below can spoil a single field.
  const repack = (change: object) => btoa(JSON.stringify({ ...record, value: "abc", ...change }));
  expect(unpackEnvelope(repack({ checkSum: 19495 }))).toBe("abc");
  expect(unpackEnvelope(repack({ checkSum: 19496 }))).toBeUndefined();
  expect(unpackEnvelope(repack({ checkSum: 19495, version: 2 }))).toBeUndefined();
  for (const other of [undefined, 5, "", "%", btoa("null"), packed.slice(8)])
    expect(unpackEnvelope(other)).toBeUndefined();
});
