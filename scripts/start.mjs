// `npm start`: sets up what is missing, then runs the application.
import "./setup.mjs";
import { spawnSync } from "node:child_process";

const { status } = spawnSync(process.execPath, ["--import", "tsx", "scripts/run-application.ts"], {
  stdio: "inherit",
});
process.exit(status ?? 1);
