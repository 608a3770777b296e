import type { IncomingMessage } from "node:http";
import { setImmediate as breathe } from "node:timers/promises";
import { Refusal } from "./refusal.ts";

/** In bytes, of what pages send; files go to object storage and never through here. */
export const USUAL_SIZE = 2 * 1024 * 1024;

/** In milliseconds. Pages send all at once, and others may wait for whoever doesn't. */
const LONGEST_SILENCE = 10_000;

/** Counts what arrives: a request may leave out how long it is, or lie. One that falls silent is ended. */
export async function readText(
  request: IncomingMessage,
  limit = USUAL_SIZE,
  longestSilence = LONGEST_SILENCE,
): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  request.setTimeout(longestSilence, () => {
    request.destroy(new Refusal("ARGUMENT_INVALID", "The rest of the request didn't come", 408));
  });
  try {
    // A request that is too large stays open: browsers hear why when they have sent all of it.
    for await (const chunk of request.iterator({ destroyOnReturn: false })) {
      size += chunk.length;
      if (size > limit) throw new Refusal("ARGUMENT_INVALID", "The request is too large", 413);
      chunks.push(chunk);
    }
  } finally {
    request.setTimeout(0);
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
