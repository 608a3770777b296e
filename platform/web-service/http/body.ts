import type { IncomingMessage } from "node:http";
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
  return Buffer.concat(chunks).toString("utf8");
}

export async function readJson(request: IncomingMessage): Promise<unknown> {
  const text = await readText(request);
  if (text === "") return {};
  try {
    return JSON.parse(text);
  } catch {
    throw new Refusal("ARGUMENT_INVALID", "The request is no JSON text");
  }
}
