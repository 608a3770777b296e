import type { IncomingMessage } from "node:http";
import { setImmediate as breathe } from "node:timers/promises";
import { Refusal } from "./refusal.ts";

/** Above the largest draft; files go to object storage and never through here. */
const longestText = 64 * 1024 * 1024;

export async function readText(request: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > longestText) throw new Refusal("ARGUMENT_INVALID", "The request is too large", 413);
    chunks.push(chunk);
  }
  const bytes = Buffer.concat(chunks);
  // Each step with a long text takes a while, and others want to be answered in between.
  await breathe();
  return bytes.toString("utf8");
}

export async function readJson(request: IncomingMessage): Promise<unknown> {
  const text = await readText(request);
  if (text === "") return {};
  await breathe();
  try {
    return JSON.parse(text);
  } catch {
    throw new Refusal("ARGUMENT_INVALID", "The request is no JSON text");
  }
}
