import type { IncomingMessage } from "node:http";
import { setImmediate as breathe } from "node:timers/promises";
import { Refusal } from "./refusal.ts";

/** In bytes, of what pages send; files go to object storage and never through here. */
export const USUAL_SIZE = 2 * 1024 * 1024;

/** Counts what arrives: a request may leave out how long it is, or lie. */
export async function readText(request: IncomingMessage, limit = USUAL_SIZE): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > limit) throw new Refusal("ARGUMENT_INVALID", "The request is too large", 413);
    chunks.push(chunk);
  }
  const bytes = Buffer.concat(chunks);
  // Each step with a long text takes a while, and others want to be answered in between.
  await breathe();
  return bytes.toString("utf8");
}

export async function readJson(request: IncomingMessage, limit?: number): Promise<unknown> {
  const text = await readText(request, limit);
  if (text === "") return {};
  await breathe();
  try {
    return JSON.parse(text);
  } catch {
    throw new Refusal("ARGUMENT_INVALID", "The request is no JSON text");
  }
}
