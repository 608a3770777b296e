// How much a start of the page loads, and how soon the login page can be used.
import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { build } from "vite";
import { openApplication } from "./open-application.ts";

const FOLDER = "dist/page";
await build({ logLevel: "warn" });
const startPage = await readFile(join(FOLDER, "index.html"), "utf8");
const files = (await readdir(join(FOLDER, "assets"))).filter((name) => /\.(js|css)$/.test(name));
for (const name of files) {
  const size = gzipSync(await readFile(join(FOLDER, "assets", name))).length;
  // A file counts as loaded at the start if `index.html` names it.
  const when = startPage.includes(name) ? "at the start" : "on use";
  console.log(`${(size / 1000).toFixed(1).padStart(7)} kB compressed, ${when}: ${name}`);
}

const { page, close } = await openApplication();
const times: number[] = [];
for (let start = 0; start < 7; start++) {
  const begin = performance.now();
  // "commit" returns as soon as the new document begins to arrive, so the loading itself falls to
  // `fill`, which waits until the field can be edited.
  await page.reload({ waitUntil: "commit" });
  await page.getByPlaceholder("Enter your email address").fill("ann@example.org");
  times.push(performance.now() - begin);
}
times.sort((a, b) => a - b);
// Index 3 is the middle of the seven sorted times, so a single slow start doesn't shift the
// result.
console.log(`The login page takes what is typed after ${times[3]?.toFixed()} ms.`);
await close();
process.exit();
