// `npm test`: every check, then every test. Arguments go to the test runner, which then runs those tests
// alone, for example `npm test -- i18n` or `npm test -- --project unit`.
import "./setup.mjs";
import { spawn } from "node:child_process";
import { readdirSync } from "node:fs";

/** Building the page changes this process's own. */
const env = { ...process.env };

/** @param {string} command */
function run(command) {
  return new Promise((resolve) => {
    const child = spawn(command, { shell: true, stdio: "inherit", env });
    child.on("close", (code) => resolve(code === 0));
  });
}

/** Only what lies in `tests/` drives the built page. */
async function buildPage() {
  // Only now is it certain that packages are there.
  const { register } = await import("tsx/esm/api");
  register();
  const { buildPage: build } = await import("./build-page.ts");
  await build("dist/page");
}

const wishes = process.argv.slice(2);
const isWhole = wishes.length === 0;
const drivesPage = wishes.some((wish) =>
  ["application", ...readdirSync("tests")].some((name) => `tests/${name}`.includes(wish)),
);

const checks = await Promise.all([
  ...(isWhole ? [run("npm run --silent typecheck"), run("npm run --silent lint")] : []),
  ...(isWhole || drivesPage ? [buildPage()] : []),
]);
if (checks.includes(false)) process.exit(1);

const filters = wishes.map((wish) => JSON.stringify(wish));
process.exit((await run(`npx vitest run ${filters.join(" ")}`)) ? 0 : 1);
