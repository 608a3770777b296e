import { spawnSync } from "node:child_process";
import { chmodSync, closeSync, constants, mkdirSync, openSync } from "node:fs";
import { join, resolve } from "node:path";

/** Its message is meant for the user. */
export class FolderInUse extends Error {
  constructor(folder: string) {
    super(
      `Lumora is running already with the data in ${resolve(folder)}, and a second one would overwrite what is saved there.`,
    );
    this.name = "FolderInUse";
  }
}

/**
 * Takes the folder for one service, which keeps its records in memory, and answers what gives it back. Whoever
 * comes second is refused before anything in there changes.
 *
 * The operating system holds the lock, and drops it when the process ends, however that comes. A note of who is
 * there would outlive a kill, and its process id may soon be anybody's. What is locked is the file itself, so
 * that it is the same lock by whatever path one comes.
 */
export function takeFolder(folder: string): () => void {
  mkdirSync(folder, { recursive: true });
  // It stays when the service ends: whoever has just opened it would lock a file that is gone.
  const file = openLocked(join(folder, "lock"));
  if (file === undefined) throw new FolderInUse(folder);
  // The user's films and prompts are nobody else's on this machine.
  chmodSync(folder, 0o700);
  return () => closeSync(file);
}

/**
 * Has `open` lock the file, too: O_EXLOCK and O_NONBLOCK on macOS, UV_FS_O_EXLOCK on Windows, which Node takes,
 * but has no names for. Linux knows nothing of the kind.
 */
const LOCKING_FLAGS: Partial<Record<NodeJS.Platform, number>> = {
  darwin: 0x20 | 0x4,
  win32: 0x10000000,
};

/** Answers nothing when somebody else has locked the file. */
function openLocked(path: string): number | undefined {
  const flags = constants.O_RDWR | constants.O_CREAT;
  const locking = LOCKING_FLAGS[process.platform];
  if (locking === undefined) return lockOpened(openSync(path, flags, 0o600));
  try {
    return openSync(path, flags | locking, 0o600);
  } catch (error) {
    if (error instanceof Error && "code" in error && /^(EAGAIN|EBUSY)$/.test(String(error.code)))
      return undefined;
    throw error;
  }
}

/** The program locks what it was handed, which stays locked until this process has closed it, too. */
function lockOpened(file: number): number | undefined {
  const { status, error, stderr } = spawnSync("flock", ["-n", "3"], {
    stdio: ["ignore", "ignore", "pipe", file],
  });
  if (status === 0) return file;
  closeSync(file);
  if (status === 1) return undefined;
  throw error ?? new Error(`The data folder can't be locked: ${stderr}`);
}
