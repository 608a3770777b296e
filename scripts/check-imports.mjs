// Fails on an import that goes against the architecture: from a folder that may not know the other,
// or past another folder's index.ts. The table below is the one place that says who knows whom.
import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { dirname, join, normalize } from "node:path";

const anything = ["*"];
/** Contracts are types and plain rules that both sides of a seam share. @type {Record<string, string[]>} */
const mayImport = {
  shell: ["platform/web-view", "app/contract"],
  "app/contract": [],
  app: ["app/contract", "ui", "i18n", "telemetry"],
  "app/start": anything,
  ui: ["i18n"],
  i18n: [],
  logging: [],
  telemetry: [],
  "editor-kernel/contract": [],
  "editor-kernel": ["editor-kernel/contract", "logging", "player/kernel"],
  editor: [
    "app",
    "app/contract",
    "ui",
    "i18n",
    "editor-kernel",
    "editor-kernel/contract",
    "player/view",
  ],
  workflows: ["app", "app/contract", "ui", "i18n", "editor-kernel", "player/view"],
  "player/pipeline": ["logging"],
  "player/kernel": ["player/pipeline", "logging"],
  "player/decode": ["player/pipeline", "logging"],
  "player/view": ["player/kernel", "player/pipeline", "logging"],
  "platform/web-view": [],
  "platform/web-service": ["app/contract", "editor-kernel/contract"],
  "platform/render-engine": ["editor-kernel/contract"],
  testing: anything,
  tests: anything,
  scripts: anything,
};
const folders = Object.keys(mayImport).sort((a, b) => b.length - a.length);
/** @type {Record<string, string>} */
const aliases = JSON.parse(readFileSync("package.json", "utf8")).imports;

/** @param {string} path */
const folderOf = (path) => folders.find((folder) => path.startsWith(`${folder}/`));
/** @param {string} file */
const isTest = (file) => /\.(test|bench)\.tsx?$/.test(file) || file.includes("/lab/");

const files = execFileSync("git", [
  "ls-files",
  "-co",
  "--exclude-standard",
  "*.ts",
  "*.tsx",
  "*.mjs",
])
  .toString()
  .split("\n")
  .filter(Boolean);

const faults = [];
for (const file of files) {
  const from = folderOf(file);
  if (!from || mayImport[from] === anything) continue;
  let text;
  try {
    text = readFileSync(file, "utf8");
  } catch {
    continue; // Deleted, but still in git's index.
  }
  for (const [, request = ""] of text.matchAll(/(?:from|import)\s*\(?\s*["']([#.][^"']*)["']/g)) {
    const [name = ""] = request.split("?"); // Vite takes wishes, such as "?worker", after the name.
    const target = name.startsWith("#")
      ? aliases[name]?.slice(2)
      : normalize(join(dirname(file), name));
    if (!target) {
      faults.push(`${file}: "${name}" is no alias of package.json`);
      continue;
    }
    const to = folderOf(target);
    if (!to || to === from) continue;
    const allowed = mayImport[from]?.includes(to) || (isTest(file) && to === "testing");
    if (!allowed && !isTest(file)) faults.push(`${file}: ${from} may not import ${to}`);
    else if (!name.startsWith("#"))
      faults.push(`${file}: import ${to} by its alias, not "${name}"`);
  }
}

if (faults.length > 0) {
  console.error(faults.join("\n"));
  process.exit(1);
}
