// `npm test`: every check, then every test. Arguments go to the test runner, for example
// `npm test -- --project unit i18n`.
import "./setup.mjs";
import { spawn } from "node:child_process";

/** @param {string} command */
function run(command) {
  return new Promise((resolve) => {
    const child = spawn(command, { shell: true, stdio: "inherit" });
    child.on("close", (code) => resolve(code === 0));
  });
}

const checks = await Promise.all([
  run("npm run --silent typecheck"),
  run("npm run --silent lint"),
  run("npx vite build --logLevel warn"),
]);
if (checks.includes(false)) process.exit(1);

const filters = process.argv.slice(2).map((argument) => JSON.stringify(argument));
process.exit((await run(`npx vitest run ${filters.join(" ")}`)) ? 0 : 1);
