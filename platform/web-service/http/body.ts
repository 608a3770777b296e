import type { IncomingMessage } from "node:http";
import { setImmediate as breathe } from "node:timers/promises";
import { Refusal } from "./refusal.ts";

/** In bytes, of what pages send; files go to object storage and never through here. */
export const USUAL_SIZE = 2 * 1024 * 1024;

/** In milliseconds. Pages send all at once. */
const LONGEST_SILENCE = 10_000;

/** Counts what arrives: a request may leave out how long it is, or lie. One that falls silent is ended. */
export async function* receive(
  request: IncomingMessage,
  limit: number,
  longestSilence = LONGEST_SILENCE,
): AsyncGenerator<Buffer> {
  let size = 0;
  request.setTimeout(longestSilence, () => {
    request.destroy(new Refusal("ARGUMENT_INVALID", "The rest of the request didn't come", 408));
  });
  try {
    // A request that is too large stays open: browsers hear why when they have sent all of it.
    for await (const chunk of request.iterator({ destroyOnReturn: false })) {
      size += chunk.length;
      if (size > limit) throw new Refusal("ARGUMENT_INVALID", "The request is too large", 413);
      yield chunk;
    }
  } finally {
    request.setTimeout(0);
  }
}

export async function readText(
  request: IncomingMessage,
  limit = USUAL_SIZE,
  longestSilence?: number,
): Promise<string> {
  const chunks: Buffer[] = [];
  for await (const chunk of receive(request, limit, longestSilence)) chunks.push(chunk);
  return Buffer.concat(chunks).toString("utf8");
}

/** Of a long text each step takes a while, and others want to be answered in between. */
export async function parseJson(text: string): Promise<unknown> {
  if (text === "") return {};
  await breathe();
  try {
    return JSON.parse(text);
  } catch {
    throw new Refusal("ARGUMENT_INVALID", "The request is no JSON text");
  }
}
