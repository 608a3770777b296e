import { newId } from "../../shared/identity.ts";
import type { SeedStore } from "../../shared/page-globals.ts";
import { pageWindow } from "../../shared/page-window.ts";

/** Values that all monitors of the page share, by name. */
export function readTiming(name: string): unknown {
  return pageWindow().__VANTREL_PERFORMANCE_TIMING_?.[name];
}

export function writeTiming(name: string, value: unknown): void {
  const page = pageWindow();
  page.__VANTREL_PERFORMANCE_TIMING_ ??= {};
  page.__VANTREL_PERFORMANCE_TIMING_[name] = value;
}

/** One for each page, whatever number of monitors it has. */
export function monitorSessionId(): string {
  const known = readTiming("vantrelSessionId");
  if (typeof known === "string") return known;
  const id = newId();
  writeTiming("vantrelSessionId", id);
  return id;
}

/** The seed store, when it was kept for this project. */
export function seedStoreOf(projectId: string): SeedStore | undefined {
  const store = pageWindow().__vantrelSeedStore__;
  return store?.projectId === projectId ? store : undefined;
}
