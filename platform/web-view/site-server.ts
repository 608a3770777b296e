import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import type { Site } from "#shell/contract";

/** Leads back to this machine, and stays the same at each start, as the web view's cache goes by it. */
const HOST = "site.localhost";

/** By its host, the web view takes a picture of the site for another site's, which an isolated page must not show. */
const fromOtherHost = { "Cross-Origin-Resource-Policy": "cross-origin" };

export interface SiteServer {
  /** Where the web view finds an address of the site. */
  addressOf(address: string): string;
  /** A rule for the web view's host names, which leads to the port that was free. */
  rule: string;
  close(): void;
}

/**
 * Hands out the site's files on this machine. What comes from a server is kept by the web view together
 * with its compiled scripts, so that the next start is faster.
 */
export async function startSiteServer({ origin, respond }: Site): Promise<SiteServer> {
  const server = createServer((request, response) => {
    const isPage = /^(document|i?frame)$/.test(String(request.headers["sec-fetch-dest"]));
    const address = origin + request.url;
    respond({ address, isPage }).then(
      ({ status, headers, body }) =>
        response.writeHead(status, { ...headers, ...fromOtherHost }).end(body),
      (error) => {
        console.error(`No answer to ${address}:`, error);
        response.destroy();
      },
    );
  });
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(0, "127.0.0.1", resolve);
  });
  // Should the web view not start, nothing else closes it.
  server.unref();
  const { port } = server.address() as AddressInfo;
  return {
    addressOf(address) {
      const { pathname, search } = new URL(address);
      return `http://${HOST}${pathname}${search}`;
    },
    rule: `MAP ${HOST}:80 127.0.0.1:${port}`,
    close() {
      server.close();
      server.closeAllConnections();
    },
  };
}
