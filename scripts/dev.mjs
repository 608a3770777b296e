// `npm run dev`: the local services and the page with reload on change.
import "./setup.mjs";
import { spawnSync } from "node:child_process";

const { status } = spawnSync("npx", ["vite"], { stdio: "inherit", shell: true });
process.exit(status ?? 1);
