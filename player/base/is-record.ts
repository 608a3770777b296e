/** For what pages, stored files and servers hand over: nothing is certain about it. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null;
}
