/** Reading of JSON that others have written: nothing is certain about it. */

import { isRecord } from "#player/base";

export type JsonObject = Record<string, unknown>;

/** A non-empty list of objects that all pass the test. */
export function isListOf(
  value: unknown,
  test: (entry: JsonObject) => unknown,
): value is JsonObject[] {
  const isEntry = (entry: unknown) => isRecord(entry) && Boolean(test(entry));
  return Array.isArray(value) && value.length > 0 && value.every(isEntry);
}

export function textOf(value: unknown): string {
  return typeof value === "string" ? value : "";
}

/** Numbers may be written as text; 0 for everything else. */
export function numberOf(value: unknown): number {
  const number = typeof value === "string" ? Number.parseFloat(value) : value;
  return typeof number === "number" && !Number.isNaN(number) ? number : 0;
}

export function textsOf(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((entry) => typeof entry === "string") : [];
}
