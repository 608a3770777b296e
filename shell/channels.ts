/*
 * Looks up a page's request by channel name and runs the handler with the one argument sent along.
 */
import { readFileSync } from "node:fs";
import { openInSystemBrowser } from "./system-browser.ts";

const { version }: { version: string } = JSON.parse(
  readFileSync(new URL("../package.json", import.meta.url), "utf8"),
);

/**
 * A Map finds only these names, where a plain object would also find inherited ones such as
 * "constructor".
 */
const channels = new Map<string, (argument: unknown) => unknown>([
  ["get-app-version", () => version],
  ["get-platform", () => process.platform],
  ["open-external", (address) => openInSystemBrowser(String(address))],
]);

/** Answers what the page asks through its bridge. */
export async function answerPage(channel: string, argument: unknown): Promise<unknown> {
  const answer = channels.get(channel);
  // Reaches the caller as a rejected promise.
  if (!answer) throw new Error(`There is no channel "${channel}".`);
  return answer(argument);
}
