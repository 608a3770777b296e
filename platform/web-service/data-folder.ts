import { spawnSync } from "node:child_process";
import { chmodSync, closeSync, constants, mkdirSync, openSync } from "node:fs";
import { constants as osConstants } from "node:os";
import { join, resolve } from "node:path";

/** Its message is meant for the user. */
export class FolderUnusable extends Error {
  constructor(message: string) {
    super(message);
    this.name = new.target.name;
  }
}

export class FolderInUse extends FolderUnusable {
  constructor(folder: string) {
    super(
      `Lumora is running already with the data in ${resolve(folder)}, and a second one would overwrite what is saved there.`,
    );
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
  // It stays when the service ends: whoever has just opened it would lock a file that is gone.
  const lock = lockFolder(folder);
  if (!lock) throw new FolderInUse(folder);
  const { file, refusal } = lock;
  if (refusal) {
    console.warn(
      `Nothing keeps a second Lumora from overwriting what is saved in ${resolve(folder)}: ${refusal}`,
    );
  }
  try {
    // The user's films and prompts are nobody else's on this machine.
    chmodSync(folder, 0o700);
  } catch (error) {
    console.warn(`Others may read what Lumora saves: ${messageOf(error)}`);
  }
  return () => closeSync(file);
}

function lockFolder(folder: string): LockFile | undefined {
  try {
    mkdirSync(folder, { recursive: true });
    return openLocked(join(folder, "lock"));
  } catch (error) {
    throw new FolderUnusable(`Lumora can't use the folder ${resolve(folder)}: ${messageOf(error)}`);
  }
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/**
 * Has `open` lock the file, too: O_EXLOCK and O_NONBLOCK on macOS, UV_FS_O_EXLOCK on Windows, which Node takes,
 * but has no names for. Linux knows nothing of the kind.
 */
const LOCKING_FLAGS: Partial<Record<NodeJS.Platform, number>> = {
  darwin: 0x20 | 0x4,
  win32: 0x10000000,
};

/** What systems answer where the file system has no locks, as some in a network, in numbers and in words. */
const { ENOLCK, ENOSYS, ENOTSUP, EOPNOTSUPP, EINVAL } = osConstants.errno;
const NO_LOCKS = /no locks available|not implemented|not supported|invalid argument/i;

interface LockFile {
  /** Its descriptor. */
  file: number;
  /** Why it isn't locked. */
  refusal?: string;
}

/** Answers nothing when somebody else has locked the file. */
function openLocked(path: string): LockFile | undefined {
  const flags = constants.O_RDWR | constants.O_CREAT;
  const locking = LOCKING_FLAGS[process.platform];
  if (locking === undefined) return lockOpened(openSync(path, flags, 0o600));
  try {
    return { file: openSync(path, flags | locking, 0o600) };
  } catch (error) {
    if (!(error instanceof Error && "code" in error && "errno" in error)) throw error;
    if (error.code === "EAGAIN" || error.code === "EBUSY") return undefined;
    if (![ENOLCK, ENOSYS, ENOTSUP, EOPNOTSUPP, EINVAL].includes(-Number(error.errno))) throw error;
    return { file: openSync(path, flags, 0o600), refusal: error.message };
  }
}

/** The program locks what it was handed, which stays locked until this process has closed it, too. */
function lockOpened(file: number): LockFile | undefined {
  const { status, error, stderr } = spawnSync("flock", ["-n", "3"], {
    stdio: ["ignore", "ignore", "pipe", file],
    env: { ...process.env, LC_ALL: "C" },
    encoding: "utf8",
  });
  if (status === 0) return { file };
  // Without the program there are no locks either.
  if (error) return { file, refusal: error.message };
  if (NO_LOCKS.test(stderr)) return { file, refusal: stderr.trim() };
  closeSync(file);
  // It has words for failures only, and none for a lock that somebody else holds.
  if (status === 1 && !stderr) return undefined;
  throw new Error(stderr.trim() || `flock ended with ${status}`);
}
