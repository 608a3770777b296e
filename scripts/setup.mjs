// Installs what the application and its tests need and is missing. Built-in modules only.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { findChromium, findOnPath } from "../platform/web-view/chromium.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Every program and font that is not an npm package, by its Debian package. */
const systemPackages = [
  { name: "chromium", present: () => findChromium() !== undefined },
  { name: "ffmpeg", present: () => findOnPath("ffmpeg") !== undefined },
  { name: "xvfb", present: () => findOnPath("Xvfb") !== undefined },
  { name: "xdg-utils", present: () => findOnPath("xdg-open") !== undefined },
  { name: "fonts-noto-core", present: () => existsSync("/usr/share/fonts/truetype/noto") },
  { name: "fonts-noto-cjk", present: () => existsSync("/usr/share/fonts/opentype/noto") },
  { name: "espeak-ng", present: () => findOnPath("espeak-ng") !== undefined },
];

/** Needed on Linux only: elsewhere the system brings a display, an opener and fonts. */
const linuxOnly = new Set(["xvfb", "xdg-utils", "fonts-noto-core", "fonts-noto-cjk"]);

/**
 * @param {string} command
 * @param {string[]} args
 */
function run(command, args, env = process.env) {
  const windows = process.platform === "win32";
  return (
    spawnSync(command, args, { cwd: root, env, stdio: "inherit", shell: windows }).status === 0
  );
}

/** @param {string} message @returns {never} */
function stop(message) {
  console.error(message);
  process.exit(1);
}

function installSystemPackages() {
  const missing = systemPackages
    .filter(({ name }) => process.platform === "linux" || !linuxOnly.has(name))
    .filter(({ present }) => !present())
    .map(({ name }) => name);
  if (missing.length === 0) return;

  const asRoot = process.getuid?.() === 0 ? [] : ["sudo", "-n"];
  const canInstall = findOnPath("apt-get") && (asRoot.length === 0 || findOnPath("sudo"));
  if (canInstall) {
    console.log(`Installing ${missing.join(", ")}`);
    const env = { ...process.env, DEBIAN_FRONTEND: "noninteractive" };
    /** @param {string[]} args */
    const apt = (args) => {
      const [command = "", ...rest] = [...asRoot, "apt-get", ...args];
      return run(command, rest, env);
    };
    if (
      apt(["update", "-qq"]) &&
      apt(["install", "-y", "-qq", "--no-install-recommends", ...missing])
    )
      return;
  }
  stop(`Please install these programs and start again: ${missing.join(", ")}`);
}

function installNpmPackages() {
  const lock = createHash("sha256")
    .update(readFileSync(join(root, "package-lock.json")))
    .digest("hex");
  const stamp = join(root, "node_modules", ".installed-lock");
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === lock) return;
  if (!run("npm", ["ci", "--no-audit", "--no-fund"])) stop("npm could not install the packages.");
  writeFileSync(stamp, lock);
}

installSystemPackages();
installNpmPackages();
