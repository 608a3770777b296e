import type { IncomingMessage, ServerResponse } from "node:http";

/**
 * The application's page lives on another origin and is cross-origin isolated: without these headers it
 * may neither read an answer nor show a picture. No cookie is involved, so any page may ask.
 */
export function allowOtherOrigins(response: ServerResponse): void {
  response.setHeader("Access-Control-Allow-Origin", "*");
  response.setHeader("Access-Control-Expose-Headers", "ETag, Content-Range, Content-Length");
  response.setHeader("Cross-Origin-Resource-Policy", "cross-origin");
}

/** Answers the question that a browser asks before a request with a body or a token. */
export function answerPreflight(request: IncomingMessage, response: ServerResponse): void {
  response.writeHead(204, {
    "Access-Control-Allow-Methods": "GET, HEAD, POST, PUT, PATCH, DELETE",
    // The star doesn't cover "authorization", and the storage client adds headers of its own.
    "Access-Control-Allow-Headers": request.headers["access-control-request-headers"] ?? "*",
    "Access-Control-Max-Age": "600",
  });
  response.end();
}
