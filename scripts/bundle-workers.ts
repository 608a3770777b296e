import { basename, resolve } from "node:path";
import { build } from "esbuild";
import type { Plugin } from "vite";

const WISH = "?worker&inline";

const MAP_FOLDER = "/worker-maps/";

/**
 * Bundles what is imported with "?worker&inline" for the development server and the tests, as the
 * build does anyway. Without it the server sends each new worker its modules one by one. The source
 * maps are three times as long as the scripts, so that they would delay each worker: developer tools
 * fetch them from the server.
 */
export function bundleWorkers(): Plugin {
  const maps = new Map<string, string>();
  return {
    name: "bundle-workers",
    apply: "serve",
    enforce: "pre",
    configureServer({ middlewares }) {
      middlewares.use(MAP_FOLDER, ({ url = "" }, response, next) => {
        const map = maps.get(url.slice(1));
        if (map) response.setHeader("Content-Type", "application/json").end(map);
        else next();
      });
    },
    async load(id) {
      if (!id.endsWith(WISH)) return undefined;
      const entry = id.slice(0, -WISH.length);
      const { outputFiles, metafile } = await build({
        entryPoints: [entry],
        outfile: entry,
        bundle: true,
        minify: true,
        format: "esm",
        banner: { js: "URL.revokeObjectURL(import.meta.url);" },
        sourcemap: "external",
        write: false,
        metafile: true,
      });
      for (const file of Object.keys(metafile.inputs)) this.addWatchFile(resolve(file));
      const [map, script] = outputFiles;
      const name = `${basename(entry)}.map`;
      maps.set(name, map.text);
      return `
        const map = "//# sourceMappingURL=" + location.origin + ${JSON.stringify(MAP_FOLDER + name)};
        const script = new Blob([${JSON.stringify(script.text)}, map], { type: "text/javascript" });
        export default function () {
          return new Worker(URL.createObjectURL(script), { type: "module" });
        }`;
    },
  };
}
