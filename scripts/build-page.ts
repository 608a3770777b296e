import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { build } from "vite";

/** The page isn't made of them. */
const elsewhere = new Set(["node_modules", "dist", "docs", "platform", "tests"]);

/** Builds the page, unless its folder holds what these sources and settings make. */
export async function buildPage(folder: string) {
  const stamp = join(folder, "made-of.txt");
  const sources = describeSources();
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === sources) return;
  console.log("Building the application, as something has changed. This takes a while.");
  await build({ logLevel: "warn" });
  writeFileSync(stamp, sources);
}

/** A digest of the settings, and of the files' names, sizes and times. */
function describeSources() {
  const digest = createHash("sha256");
  for (const [name, value] of Object.entries(process.env).sort())
    if (name.startsWith("VITE_")) digest.update(`${name}=${value}\n`);
  const add = (folder: string) => {
    for (const entry of readdirSync(folder, { withFileTypes: true })) {
      const path = join(folder, entry.name);
      const isHidden = entry.name.startsWith(".") && entry.isDirectory();
      if (isHidden || elsewhere.has(path)) continue;
      if (entry.isDirectory()) add(path);
      else {
        const { size, mtimeMs } = statSync(path);
        digest.update(`${path} ${size} ${mtimeMs}\n`);
      }
    }
  };
  add(".");
  return digest.digest("hex");
}
