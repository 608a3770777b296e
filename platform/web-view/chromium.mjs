// Finds the installed Chromium and says how to start it. Built-in modules only: the set-up step
// asks it before any package is installed.
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

const NAMES = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];

/** @param {string} program */
export function findOnPath(program) {
  const name = process.platform === "win32" ? `${program}.exe` : program;
  for (const folder of (process.env.PATH ?? "").split(delimiter)) {
    const file = join(folder, name);
    try {
      accessSync(file, constants.X_OK);
      return file;
    } catch {
      // Not in this folder: try the next one.
    }
  }
  return undefined;
}

/** The program named by LUMORA_CHROMIUM, else the first known one on PATH. */
export function findChromium() {
  if (process.env.LUMORA_CHROMIUM) return process.env.LUMORA_CHROMIUM;
  for (const name of NAMES) {
    const file = findOnPath(name);
    if (file) return file;
  }
  return undefined;
}

export const chromiumArguments = [
  "--autoplay-policy=no-user-gesture-required",
  "--enable-unsafe-swiftshader",
  "--disable-background-networking",
  "--disable-component-update",
];

/** Chromium refuses to start with its sandbox as root, and only then goes without. */
export const chromiumSandbox = process.getuid?.() !== 0;
