// Fails on an import that goes against the architecture: from a folder that may not know the other,
// or past another folder's index.ts. The table below is the one place that says who knows whom.
import { execFileSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import { basename, dirname, extname, join, normalize } from "node:path";

/** Contracts are types and plain rules that both sides of a seam share. @type {Record<string, string[]>} */
const mayImport = {
  "shell/contract": [],
  shell: ["shell/contract", "app/contract"],
  "app/contract": [],
  app: ["app/contract", "ui", "i18n", "telemetry"],
  "app/start": ["*"],
  ui: ["i18n"],
  i18n: [],
  logging: [],
  telemetry: [],
  draft: [],
  "editor-kernel/contract": ["draft"],
  "editor-kernel": ["draft", "editor-kernel/contract", "logging", "player/kernel"],
  editor: [
    "app",
    "app/contract",
    "ui",
    "i18n",
    "draft",
    "editor-kernel",
    "editor-kernel/contract",
    "player/view",
  ],
  workflows: ["app", "app/contract", "ui", "i18n", "editor-kernel", "player/view"],
  "player/base": ["logging"],
  "player/pipeline": ["player/base", "logging"],
  "player/kernel": ["player/base", "player/pipeline", "player/decode", "logging"],
  "player/decode": ["player/base", "player/pipeline", "logging"],
  "player/view": ["player/kernel", "player/base", "logging", "telemetry"],
  "player/lab": ["player/kernel", "player/base", "player/view", "ui"],
  "platform/web-view": ["shell/contract"],
  "platform/decoders": [],
  "platform/web-service": ["app/contract", "draft", "platform/render-engine"],
  "platform/render-engine": ["draft", "editor-kernel/contract"],
  tests: ["*"],
};
/** What tests, benchmarks and labs may import besides. */
const mayTestWith = [
  "testing",
  "player/testing",
  "ui",
  "platform/web-view",
  "platform/web-service",
  "platform/render-engine",
];
/** They prepare and start the others, partly before any package is there, and may reach inside. */
const tools = ["scripts", "testing", "player/testing"];

const folders = [...Object.keys(mayImport), ...tools].sort((a, b) => b.length - a.length);
/** @type {Record<string, string>} */
const aliases = JSON.parse(readFileSync("package.json", "utf8")).imports;

/** @param {string} path */
const folderOf = (path) => folders.find((folder) => path.startsWith(`${folder}/`));
/** @param {string} file */
const isTest = (file) => /\.(test|bench)\.tsx?$|\/(lab|testing)\//.test(file);

const faults = [];
const types = ["ts", "tsx", "js", "mjs", "css"].map((type) => `*.${type}`);
const files = execFileSync("git", ["ls-files", "-co", "--exclude-standard", ...types])
  .toString()
  .split("\n")
  // A deleted file is still in git's index. Those at the root configure the tools.
  .filter((file) => file.includes("/") && existsSync(file));

for (const file of files) {
  const from = folderOf(file);
  if (!from)
    faults.push(`${file}: scripts/check-imports.mjs doesn't say what its folder may import`);
  if (!from || tools.includes(from)) continue;
  const allowed = [...(mayImport[from] ?? []), ...(isTest(file) ? mayTestWith : [])];

  // Any text that names a file counts, so that no kind of import slips through, nor a mock or a worker.
  for (const [, text = ""] of readFileSync(file, "utf8").matchAll(/["'`]([#.][^"'`\s]*)["'`]/g)) {
    const [name = ""] = text.split("?"); // Vite takes wishes, such as "?worker", after the name.
    // "#player/testing/feeder" is one file of a folder without an index.
    const opened =
      aliases[name] ?? aliases[name.replace(/[^/]+$/, "*")]?.replace("*", basename(name));
    const path = opened ?? join(dirname(file), name);
    const to = folderOf(normalize(path));
    const isFile = opened !== undefined || (extname(path) !== "" && existsSync(path));
    if (!isFile || !to || to === from) continue;
    if (from === "app/start" && to === "app") continue; // One folder, but for who may import it.
    if (!allowed.includes(to) && !allowed.includes("*"))
      faults.push(`${file}: ${from} may not import ${to}`);
    else if (opened === undefined) faults.push(`${file}: import ${to} by its alias, not "${name}"`);
  }
}

if (faults.length > 0) {
  console.error(faults.join("\n"));
  process.exit(1);
}
