import type { Plugin } from "vite";
import { type MediaServer, startMediaServer } from "./media-server.ts";

/** Leads "/test-media/" of the development server to the test media, for the pages that need some. */
export function serveTestMedia(): Plugin {
  let media: Promise<MediaServer> | undefined;
  return {
    name: "test-media",
    apply: "serve",
    configureServer({ middlewares, httpServer }) {
      middlewares.use("/test-media/", async (request, response) => {
        media ??= startMediaServer();
        const { address } = await media;
        response.writeHead(307, { Location: address + (request.url ?? "").slice(1) }).end();
      });
      httpServer?.on("close", async () => (await media)?.close());
    },
  };
}
