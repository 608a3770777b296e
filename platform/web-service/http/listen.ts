import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { answerPreflight, OwnPages } from "./cross-origin.ts";
import { Refusal, refusalFor } from "./refusal.ts";
import { sendRefusal } from "./send.ts";

export interface Listener {
  /** Origin without a slash at its end. */
  address: string;
  close(): Promise<void>;
}

export type RequestHandler = (
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
) => Promise<void>;

/** Serves one port of this machine, which no other machine can reach. Port 0 takes a free one. */
export async function listen(
  port: number,
  handle: RequestHandler,
  ownPages = new OwnPages(),
): Promise<Listener> {
  const server = createServer(async (request, response) => {
    // A browser would take a file for a page or a script by its content.
    response.setHeader("X-Content-Type-Options", "nosniff");
    try {
      ownPages.admit(request, response);
      if (request.method === "OPTIONS") answerPreflight(request, response);
      else await handle(request, response, readUrl(request));
    } catch (error) {
      answerFailure(response, error);
    }
    // What the handler left unread would hold the connection.
    if (!request.complete) request.resume();
  });
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(port, "127.0.0.1", resolve);
  });
  const bound = server.address();
  if (bound === null || typeof bound === "string") throw new Error("The server has no port");
  return {
    address: `http://127.0.0.1:${bound.port}`,
    close: () =>
      new Promise((resolve, reject) => {
        server.close((error) => (error ? reject(error) : resolve()));
        server.closeAllConnections();
      }),
  };
}

function readUrl(request: IncomingMessage): URL {
  const address = `http://127.0.0.1:${request.socket.localPort}${request.url}`;
  if (!URL.canParse(address)) throw new Refusal("ARGUMENT_INVALID", "The address is unreadable");
  return new URL(address);
}

function answerFailure(response: ServerResponse, error: unknown): void {
  // The page went away in the middle, as a media element does with every seek.
  if (response.destroyed) return;
  if (!(error instanceof Refusal)) console.error(error);
  if (response.headersSent) response.destroy();
  else sendRefusal(response, error instanceof Refusal ? error : refusalFor(error));
}
