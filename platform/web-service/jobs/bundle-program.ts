import { mkdir } from "node:fs/promises";
import { basename } from "node:path";
import { fileURLToPath } from "node:url";
import { writeWhole } from "../records/write-whole.ts";

/** Within the project, where the bundles find its packages. */
const folder = fileURLToPath(new URL("../../../.cache/programs/", import.meta.url));

const bundles = new Map<string, Promise<string>>();

/**
 * Puts a TypeScript program into one plain script, once, and answers its path: to load dozens of modules
 * through a loader takes longer than the start of the program itself.
 */
export function bundleProgram(program: URL): Promise<string> {
  const path = fileURLToPath(program);
  const known = bundles.get(path) ?? bundle(path);
  bundles.set(path, known);
  known.catch(() => bundles.delete(path));
  return known;
}

async function bundle(path: string): Promise<string> {
  const { build } = await import("esbuild");
  const { outputFiles } = await build({
    entryPoints: [path],
    bundle: true,
    packages: "external",
    platform: "node",
    format: "esm",
    outdir: folder,
    outExtension: { ".js": ".mjs" },
    write: false,
    logLevel: "silent",
  });
  const [script] = outputFiles;
  if (!script) throw new Error(`${basename(path)} has no script`);
  await mkdir(folder, { recursive: true });
  // Another service may be starting the same program.
  writeWhole(script.path, script.text);
  return script.path;
}
