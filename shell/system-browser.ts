import { spawn } from "node:child_process";
import { isWebAddress } from "./policy.ts";

/** Each takes the address as its last argument: no command line is put together. */
const openers: Partial<Record<NodeJS.Platform, string[]>> = {
  darwin: ["open"],
  win32: ["rundll32", "url.dll,FileProtocolHandler"],
};

/** Settles once the system has taken the address over. Any but a web address is ignored. */
export async function openInSystemBrowser(address: string): Promise<void> {
  if (!isWebAddress(address)) return;
  const [command = "", ...args] = openers[process.platform] ?? ["xdg-open"];
  await new Promise<void>((resolve, reject) => {
    const opener = spawn(command, [...args, new URL(address).href], {
      detached: true,
      stdio: "ignore",
    });
    opener.once("error", reject);
    opener.once("spawn", () => {
      opener.unref();
      resolve();
    });
  });
}
