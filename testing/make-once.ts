import { existsSync } from "node:fs";
import { mkdir, readFile, rm, stat, writeFile } from "node:fs/promises";
import { dirname } from "node:path";
import { setTimeout as wait } from "node:timers/promises";

/** What this thread is making, by its path. */
const underWay = new Map<string, Promise<void>>();

/** After this many ms, whoever waits makes the file too. */
const LONGEST_WAIT = 60_000;

/**
 * Makes a file or folder unless it is there, and answers its path. Test files that want the same one at the
 * same time wait for the first of them.
 * @param make puts it there in one step
 */
export async function makeOnce(path: string, make: () => Promise<void>): Promise<string> {
  if (existsSync(path)) return path;
  const making = underWay.get(path) ?? makeAlone(path, make);
  underWay.set(path, making);
  try {
    await making;
  } finally {
    underWay.delete(path);
  }
  return path;
}

async function makeAlone(path: string, make: () => Promise<void>): Promise<void> {
  const lock = `${path}.lock`;
  await mkdir(dirname(path), { recursive: true });
  while (!(await take(lock))) {
    await wait(50);
    if (existsSync(path)) return;
    if (await isForsaken(lock)) await rm(lock, { force: true });
  }
  try {
    if (!existsSync(path)) await make();
  } finally {
    await rm(lock, { force: true });
  }
}

function take(lock: string): Promise<boolean> {
  return writeFile(lock, String(process.pid), { flag: "wx" }).then(
    () => true,
    (error) => {
      if (error.code === "EEXIST") return false;
      throw error;
    },
  );
}

/** Whether its owner was ended, or is stuck. */
async function isForsaken(lock: string): Promise<boolean> {
  try {
    if (Date.now() - (await stat(lock)).mtimeMs > LONGEST_WAIT) return true;
    process.kill(Number(await readFile(lock, "utf8")), 0);
    return false;
  } catch {
    // Either the process is gone, or the lock is.
    return true;
  }
}
