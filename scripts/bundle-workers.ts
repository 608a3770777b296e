import { resolve } from "node:path";
import { build } from "esbuild";
import type { Plugin } from "vite";

const wish = "?worker&inline";

/**
 * Bundles what is imported with "?worker&inline" for the development server and the tests, as the
 * build does anyway. Without it the server sends each new worker its modules one by one.
 */
export function bundleWorkers(): Plugin {
  return {
    name: "bundle-workers",
    apply: "serve",
    enforce: "pre",
    async load(id) {
      if (!id.endsWith(wish)) return undefined;
      const { outputFiles, metafile } = await build({
        entryPoints: [id.slice(0, -wish.length)],
        bundle: true,
        format: "esm",
        banner: { js: "URL.revokeObjectURL(import.meta.url);" },
        sourcemap: "inline",
        write: false,
        metafile: true,
      });
      for (const file of Object.keys(metafile.inputs)) this.addWatchFile(resolve(file));
      return `
        const script = new Blob([${JSON.stringify(outputFiles[0].text)}], { type: "text/javascript" });
        export default function () {
          return new Worker(URL.createObjectURL(script), { type: "module" });
        }`;
    },
  };
}
