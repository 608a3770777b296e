// Fails on an import that goes against the architecture: from a folder that may not know the other,
// or past another folder's index.ts, and on circles: of files that know each other, be it by types alone,
// and of folders that need each other to run. The tables below are the one place that says who knows whom.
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
  editor: ["app", "app/contract", "ui", "i18n", "draft", "editor-kernel"],
  workflows: ["app", "app/contract", "ui", "i18n", "player/view", "player/pipeline"],
  "player/base": [],
  "player/pipeline": ["player/base", "logging"],
  "player/kernel": ["player/base", "player/pipeline", "player/decode", "logging"],
  "player/decode": ["player/base", "player/pipeline", "logging"],
  "player/view": ["player/kernel", "player/base", "logging", "telemetry"],
  "player/lab": ["player/kernel", "player/view", "ui"],
  "platform/web-view": ["shell/contract"],
  "platform/decoders": [],
  "platform/web-service": ["app/contract", "draft", "platform/render-engine"],
  "platform/render-engine": ["draft", "editor-kernel/contract"],
  tests: ["*"],
};
/** The rooms of the player's kernel: each uses only those before it. Types may come from any. */
const kernelRooms = [
  "source",
  "context",
  "fallback",
  "net",
  "abr",
  "bus",
  "stats",
  "time",
  "stream",
  "core",
  "owner",
];
/** What tests, benchmarks and labs may import besides. */
const mayTestWith = [
  "testing",
  "player/testing",
  "ui",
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
/** @param {string} path */
const roomOf = (path) => kernelRooms.findIndex((room) => path.startsWith(`player/kernel/${room}/`));
/** @param {string} file */
const isTest = (file) => /\.(test|bench)\.tsx?$|\/(lab|testing)\//.test(file);

/**
 * What a file means by a name. An alias opens a folder, or a file of one without an index.
 * @param {string} file @param {string} text
 */
function find(file, text) {
  const [name = ""] = text.split("?"); // Vite takes wishes, such as "?worker", after the name.
  const opened =
    aliases[name] ?? aliases[name.replace(/[^/]+$/, "*")]?.replace("*", basename(name));
  return { isAlias: opened !== undefined, path: normalize(opened ?? join(dirname(file), name)) };
}

/**
 * The files that a file imports from, and whether it needs them to run: types are gone by then.
 * @param {string} file
 */
function importsOf(file) {
  const imports = readFileSync(file, "utf8").matchAll(
    /^(?:import|export) (type )?(?:([^;"]*?) from )?"([#.][^"]+)"/gm,
  );
  return [...imports].map(([, type, names = "", text = ""]) => {
    const values = names.replace(/\btype \w+/g, "");
    const isNeeded = !type && (names === "" || /[\w*]/.test(values));
    return { path: find(file, text).path, isNeeded };
  });
}

/**
 * Those that lead to each other, if there are any.
 * @param {Map<string, string[]>} graph
 */
function findCircle(graph) {
  const seen = new Set();
  /** @param {string} node @param {string[]} way @returns {string[] | undefined} */
  const follow = (node, way) => {
    if (way.includes(node)) return [...way.slice(way.indexOf(node)), node];
    if (seen.has(node)) return undefined;
    seen.add(node);
    for (const next of graph.get(node) ?? []) {
      const circle = follow(next, [...way, node]);
      if (circle) return circle;
    }
  };
  for (const node of graph.keys()) {
    const circle = follow(node, []);
    if (circle) return circle;
  }
}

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
    const { isAlias, path } = find(file, text);
    const to = folderOf(path);
    const isFile = isAlias || (extname(path) !== "" && existsSync(path));
    if (!isFile || !to || to === from) continue;
    if (from === "app/start" && to === "app") continue; // One folder, but for who may import it.
    if (!allowed.includes(to) && !allowed.includes("*"))
      faults.push(`${file}: ${from} may not import ${to}`);
    else if (!isAlias) faults.push(`${file}: import ${to} by its alias, not "${text}"`);
  }
}

/** The files that each file knows, be it by their types alone. @type {Map<string, string[]>} */
const knownFiles = new Map();
/** The folders that each folder needs to run. @type {Map<string, string[]>} */
const neededFolders = new Map();
for (const file of files) {
  if (isTest(file)) continue;
  const imports = importsOf(file);
  const known = imports.map(({ path }) => path);
  knownFiles.set(file, known);
  const needed = imports.filter(({ isNeeded }) => isNeeded).map(({ path }) => path);
  for (const path of needed)
    if (roomOf(file) >= 0 && roomOf(path) > roomOf(file))
      faults.push(`${file}: ${path} lies in a later room of the kernel`);
  // An index.ts is its folder's door, and uses what lies behind it.
  if (basename(file) === "index.ts") continue;
  const folder = dirname(file);
  const others = needed.map(dirname).filter((other) => other !== folder);
  neededFolders.set(folder, [...(neededFolders.get(folder) ?? []), ...others]);
}
for (const circle of [findCircle(knownFiles), findCircle(neededFolders)])
  if (circle) faults.push(`These use each other in a circle: ${circle.join(" > ")}`);

if (faults.length > 0) {
  console.error(faults.join("\n"));
  process.exit(1);
}
