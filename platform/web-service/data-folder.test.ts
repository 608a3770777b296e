import { spawn } from "node:child_process";
import { once } from "node:events";
import { chmodSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { FolderInUse, FolderUnusable, takeFolder } from "./data-folder.ts";

test("a folder is one service's, by whatever path, until that is killed or gives it back", async () => {
  const parent = mkdtempSync(join(tmpdir(), "data-folder-"));
  onTestFinished(() => rmSync(parent, { recursive: true }));
  const [folder, link] = [join(parent, "data"), join(parent, "link")];
  symlinkSync(folder, link);

  // A program that it has started outlives it for a while.
  const script = `import { spawn } from "node:child_process";
    import { takeFolder } from "${new URL("data-folder.ts", import.meta.url).href}";
    takeFolder("${folder}");
    console.log(spawn("sleep", ["60"], { stdio: "ignore" }).pid);`;
  const node = ["--import", "tsx", "--input-type=module", "--eval", script];
  const service = spawn(process.execPath, node, { stdio: ["ignore", "pipe", "inherit"] });
  const [program] = await once(service.stdout, "data");
  onTestFinished(() => void process.kill(Number(program)));
  expect(() => takeFolder(link)).toThrow(FolderInUse);
  service.kill("SIGKILL");
  await once(service, "exit");

  const giveBack = takeFolder(link);
  expect(() => takeFolder(folder)).toThrow(FolderInUse);
  giveBack();
  takeFolder(folder)();
});

test.runIf(process.platform === "linux")(
  "a folder that can't be locked is taken with a warning, unless the lock itself is refused",
  () => {
    const parent = mkdtempSync(join(tmpdir(), "data-folder-"));
    const warn = vi.spyOn(console, "warn").mockReturnValue();
    vi.stubEnv("PATH", parent);
    onTestFinished(() => {
      vi.unstubAllEnvs();
      vi.restoreAllMocks();
      rmSync(parent, { recursive: true });
    });
    const folder = join(parent, "data");
    const takenWith = (words: string, status: number) => {
      const program = join(parent, "flock");
      writeFileSync(program, `#!/bin/sh\n${words && `echo "${words}" >&2`}\nexit ${status}`);
      chmodSync(program, 0o755);
      return () => takeFolder(folder)();
    };

    takeFolder(folder)();
    expect(warn).toHaveBeenCalledTimes(1);
    for (const words of [
      "flock: 3: No locks available",
      "flock: 3: Operation not supported",
      "flock: 3: Function not implemented",
      "flock: 3: Invalid argument",
    ]) {
      takenWith(words, 65)();
      expect(warn).toHaveBeenLastCalledWith(expect.stringMatching(`^Nothing keeps.*${words}$`));
    }
    expect(takenWith("", 1)).toThrow(FolderInUse);
    expect(takenWith("flock: 3: Permission denied", 65)).toThrow(FolderUnusable);
    expect(warn).toHaveBeenCalledTimes(5);
  },
);

test("who can't write into the folder is told so", () => {
  const parent = mkdtempSync(join(tmpdir(), "data-folder-"));
  onTestFinished(() => rmSync(parent, { recursive: true }));
  // Root may write into a folder without rights, but not open another folder as a file.
  mkdirSync(join(parent, "lock"));
  expect(() => takeFolder(parent)).toThrow(/^Lumora can't use the folder .*EISDIR/);
});
