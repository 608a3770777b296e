import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { FolderInUse, takeFolder } from "./data-folder.ts";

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
