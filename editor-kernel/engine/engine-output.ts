import { logger } from "../util/log.ts";

const TAG = "editor-wasm";
const levels = { D: "d", I: "i", W: "w", E: "e" } as const;

/**
 * Writes the engine's output to the log, line by line: tagged ones such as "[W] text" at the level of
 * their letter, all others whole at the given level.
 */
export function logEngineOutput(text: string, untagged: "i" | "e"): void {
  for (const line of text.split("\n").map((part) => part.trim())) {
    if (line === "") continue;
    const [, letter = "", rest = ""] = /^\[([DIWE])\](.+)$/.exec(line) ?? [];
    const level = Object.entries(levels).find(([name]) => name === letter)?.[1];
    if (level) logger[level](TAG, rest.trim());
    else logger[untagged](TAG, line);
  }
}
