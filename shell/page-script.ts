import { fileURLToPath } from "node:url";
import { build } from "esbuild";
import type { BridgeSettings } from "./bridge-settings.ts";

/** The bridge as the text of a function, ready for the page. */
export async function bundlePageScript(settings: BridgeSettings): Promise<string> {
  const { outputFiles } = await build({
    entryPoints: [fileURLToPath(new URL("bridge.ts", import.meta.url))],
    bundle: true,
    write: false,
    format: "iife",
    globalName: "bridge",
    logLevel: "silent",
  });
  return `(request, frame) => {
    ${outputFiles[0]?.text}
    bridge.installBridge(request, frame, ${JSON.stringify(settings)});
  }`;
}
