export { type ShellOptions, startShell } from "./main.ts";
