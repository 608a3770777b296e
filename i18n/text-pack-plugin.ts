import { fileURLToPath } from "node:url";
import type { Plugin } from "vite";
import { buildShippedPack, textFolder } from "./build-pack.ts";

const NAME = "virtual:text-pack";

/** Makes the text pack while the page is built: hashing it in the page would delay every start. */
export function textPack(): Plugin {
  return {
    name: "text-pack",
    resolveId: (id) => (id === NAME ? `\0${NAME}` : undefined),
    load(id) {
      if (id !== `\0${NAME}`) return undefined;
      // The browser parses a text faster than the same data written as a script.
      const json = JSON.stringify(JSON.stringify(buildShippedPack()));
      return { code: `export default JSON.parse(${json})`, map: null };
    },
    configureServer(server) {
      // The module has no file of its own that the server could watch.
      server.watcher.on("all", (_event, file) => {
        if (!file.startsWith(fileURLToPath(textFolder))) return;
        const module = server.moduleGraph.getModuleById(`\0${NAME}`);
        if (module) server.moduleGraph.invalidateModule(module);
        server.ws.send({ type: "full-reload" });
      });
    },
  };
}
