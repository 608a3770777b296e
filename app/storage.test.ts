/*
 * Checks how LStorage adds to its project list and keeps guide flags apart, against a map in place
 * of the browser's storage. The map is never emptied between tests, so each relies on keys that no
 * earlier one has written.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { LStorage } from "./storage.ts";

const values = new Map<string, string>();
beforeAll(() => {
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => values.set(key, value),
    removeItem: (key: string) => values.delete(key),
  });
});
afterAll(() => vi.unstubAllGlobals());

test("processing projects are added to the list that is there", () => {
  expect(LStorage.getProcessingProject()).toBeNull();
  LStorage.setProcessingProject([1, 2]);
  LStorage.setProcessingProject([3]);
  expect(LStorage.getProcessingProject()).toEqual([1, 2, 3]);
  // Text that can't be parsed counts as no list, so the next write starts afresh with [4].
  values.set(LStorage.processingProjectKey, "{broken");
  LStorage.setProcessingProject([4]);
  expect(LStorage.getProcessingProject()).toEqual([4]);
});

test("each guide has a flag of its own", () => {
  LStorage.setGuideStatus("editor");
  LStorage.setSwitchEnvGuideStatus();
  expect(LStorage.getGuideStatus("editor")).toBe(true);
  expect(LStorage.getGuideStatus()).toBe(false);
  LStorage.setSwitchEnvGuideStatus(false);
  expect(LStorage.getSwitchEnvGuideStatus()).toBe(false);
});
