import { createHash } from "node:crypto";

/** Stands for a value that must not be kept in the clear, and serves as a file name whatever it holds. */
export function digest(...parts: string[]): string {
  return createHash("sha256").update(JSON.stringify(parts)).digest("hex");
}
