import { createServer } from "node:http";
import type { HostSettings, Site } from "#shell/contract";

/** Leads back to this machine, and stays the same at each start, as the web view's cache goes by it. */
const HOST = "site.localhost";

/** By its host, the web view takes a picture of the site for another site's, which an isolated page must not show. */
const fromOtherHost = { "Cross-Origin-Resource-Policy": "cross-origin" };

export interface SiteServer {
  /** A page in the application's colour, for the window until the site's page comes. */
  emptyPage: string;
  /** Where the web view finds an address of the site. */
  addressOf(address: string): string;
  /** Rules for the web view's host names, which lead to the port that was free. */
  rules: string[];
  close(): void;
}

/**
 * Hands out the site's files on this machine. What comes from a server is kept by the web view together
 * with its compiled scripts, so that the next start is faster.
 */
export async function startSiteServer(
  { origin, respond }: Site,
  { name, window }: HostSettings,
): Promise<SiteServer> {
  // The system's title bar shows the address of a page whose title hasn't come.
  const emptyHost = `${name.toLowerCase()}.localhost`;
  const empty = `<!doctype html><title>${name}</title><body style="background:${window.backgroundColor}">`;

  const server = createServer((request, response) => {
    if (request.headers.host === emptyHost) {
      response.writeHead(200, { "Content-Type": "text/html" }).end(empty);
      return;
    }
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
  const address = server.address();
  if (address === null || typeof address === "string") throw new Error("The site has no port");
  const { port } = address;
  return {
    emptyPage: `http://${emptyHost}/`,
    addressOf(address) {
      const { pathname, search } = new URL(address);
      return `http://${HOST}${pathname}${search}`;
    },
    rules: [HOST, emptyHost].map((host) => `MAP ${host}:80 127.0.0.1:${port}`),
    close() {
      server.close();
      server.closeAllConnections();
    },
  };
}
