// Installs what the application and its tests need and is missing. Built-in modules only.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { findChromium, findOnPath } from "../platform/web-view/chromium.mjs";

const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** @param {RegExp} name */
function hasFont(name) {
  const folder = "/usr/share/fonts";
  if (!existsSync(folder)) return false;
  const files = readdirSync(folder, { recursive: true });
  return files.some((file) => name.test(basename(String(file))));
}

/** What every system needs and npm doesn't bring, by its Debian package. */
const systemPackages = [
  { name: "chromium", present: () => findChromium() !== undefined },
  { name: "ffmpeg", present: () => findOnPath("ffmpeg") !== undefined },
  { name: "espeak-ng", present: () => findOnPath("espeak-ng") !== undefined },
];

/** Elsewhere the system brings a display, an opener and fonts. */
const linuxPackages = [
  { name: "xvfb", present: () => findOnPath("Xvfb") !== undefined },
  { name: "util-linux", present: () => findOnPath("flock") !== undefined },
  { name: "xdg-utils", present: () => findOnPath("xdg-open") !== undefined },
  { name: "fonts-noto-core", present: () => hasFont(/^NotoSans[-[]/) },
  { name: "fonts-noto-cjk", present: () => hasFont(/^NotoSansCJK/) },
  { name: "fonts-noto-color-emoji", present: () => hasFont(/^NotoColorEmoji/) },
  { name: "pocketsphinx", present: () => findOnPath("pocketsphinx_batch") !== undefined },
  {
    name: "pocketsphinx-en-us",
    present: () => existsSync("/usr/share/pocketsphinx/model/en-us/en-us"),
  },
];

/**
 * @param {string} command
 * @param {string[]} args
 */
function run(command, args) {
  const shell = process.platform === "win32";
  return spawnSync(command, args, { cwd: root, stdio: "inherit", shell }).status === 0;
}

/** @param {string} message @returns {never} */
function stop(message) {
  console.error(message);
  process.exit(1);
}

function checkNode() {
  const { engines } = JSON.parse(readFileSync(join(root, "package.json"), "utf8"));
  const [major = 0, minor = 0] = engines.node.match(/\d+/g).map(Number);
  const [ownMajor = 0, ownMinor = 0] = process.versions.node.split(".").map(Number);
  if (ownMajor < major || (ownMajor === major && ownMinor < minor))
    stop(`Lumora needs Node ${major}.${minor} or later, and this is ${process.versions.node}.`);
}

function installSystemPackages() {
  const needed = [...systemPackages, ...(process.platform === "linux" ? linuxPackages : [])];
  const missing = needed.filter(({ present }) => !present()).map(({ name }) => name);
  if (missing.length === 0) return;

  const isRoot = process.getuid?.() === 0;
  if (findOnPath("apt-get") && (isRoot || findOnPath("sudo"))) {
    console.log(`Installing ${missing.join(", ")}`);
    // An update also fails when a single source is out of reach, which may not be needed.
    const install = `apt-get update -qq
      DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends ${missing.join(" ")}`;
    // Where there is no terminal, nobody can type a password.
    const sudo = process.stdin.isTTY ? ["sudo"] : ["sudo", "-n"];
    const [command = "", ...args] = [...(isRoot ? [] : sudo), "sh", "-c", install];
    if (run(command, args)) return;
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

checkNode();
installSystemPackages();
installNpmPackages();
