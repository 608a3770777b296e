export { startShell } from "./main.ts";
