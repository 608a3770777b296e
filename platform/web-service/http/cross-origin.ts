import type { IncomingMessage, ServerResponse } from "node:http";
import { DESKTOP_ORIGIN } from "#app/contract";
import { Refusal } from "./refusal.ts";

/** @param origins "http://localhost:*" stands for every port */
export function isListed(origins: ReadonlySet<string>, origin: string): boolean {
  return origins.has(origin) || origins.has(origin.replace(/:\d+$/, ":*"));
}

/** The pages that may use the service. Any other that the user has open in a browser could ask too. */
export class OwnPages {
  private readonly origins: ReadonlySet<string>;

  /** @param origins besides the desktop window's, as for `isListed` */
  constructor(origins: readonly string[] = []) {
    this.origins = new Set([DESKTOP_ORIGIN, ...origins]);
  }

  include(origin: string): boolean {
    return isListed(this.origins, origin);
  }

  /**
   * Refuses another page's request, and lets an own page read the answer: it lives on another origin
   * and is cross-origin isolated, so without these headers it may not even show a picture.
   */
  admit({ headers }: IncomingMessage, response: ServerResponse): void {
    response.setHeader("Vary", "Origin");
    response.setHeader("Cross-Origin-Resource-Policy", "cross-origin");
    const { origin } = headers;
    // Programs name no origin, nor do elements that show a picture or a film without reading it.
    if (origin === undefined || isService(origin, headers.host)) return;
    if (!this.include(origin)) {
      throw new Refusal("OPERATION_NOT_AVAILABLE", `Pages of ${origin} may not use this`, 403);
    }
    response.setHeader("Access-Control-Allow-Origin", origin);
    // Else the page can't measure how long an answer took.
    response.setHeader("Timing-Allow-Origin", origin);
    response.setHeader("Access-Control-Expose-Headers", "ETag, Content-Range, Content-Length");
  }
}

/** A form of the service's own pages. Another host name may lead here too, but not from a page of ours. */
function isService(origin: string, host = ""): boolean {
  return /^(localhost|127\.0\.0\.1)(:\d+)?$/.test(host) && origin === `http://${host}`;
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
