import { once } from "node:events";
import type { ServerResponse } from "node:http";

/** Sends each message as one event. Leaving the page ends the messages' source too. */
export async function sendEvents(
  response: ServerResponse,
  messages: AsyncIterable<unknown>,
): Promise<void> {
  response.writeHead(200, { "Content-Type": "text/event-stream", "Cache-Control": "no-cache" });
  response.flushHeaders();
  for await (const message of messages) {
    if (response.destroyed) return;
    const roomLeft = response.write(`data: ${JSON.stringify(message)}\n\n`);
    if (!roomLeft) await Promise.race([once(response, "drain"), once(response, "close")]);
  }
  response.end();
}
