// `npm run bench [-- name]`: runs the benchmarks, which are files named *.bench.ts: the one of that
// name, or else those whose path holds it.
import "./setup.mjs";
import { execFileSync, spawnSync } from "node:child_process";

const [name = "", ...rest] = process.argv.slice(2);
const files = execFileSync("git", ["ls-files", "-co", "--exclude-standard", "*.bench.ts"])
  .toString()
  .split("\n")
  .filter((file) => file.includes(name) && file !== "");
const named = files.filter((file) => file.endsWith(`/${name}.bench.ts`));
const benches = named.length > 0 ? named : files;
if (benches.length === 0)
  console.log(name ? `No benchmark is named ${name}.` : "No benchmarks yet.");

let failed = false;
for (const file of benches) {
  console.log(`\n${file}`);
  const run = spawnSync(process.execPath, ["--import", "tsx", file, ...rest], { stdio: "inherit" });
  failed ||= run.status !== 0;
}
process.exit(failed ? 1 : 0);
