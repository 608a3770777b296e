import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Size } from "#draft";
import { bundleProgram } from "../jobs/bundle-program.ts";
import { runApart } from "../jobs/run-apart.ts";
import type { SubtitleFormat } from "./subtitle-file.ts";
import type { SubtitleOrder } from "./subtitles-program.ts";

const program = new URL("subtitles-program.ts", import.meta.url);

/**
 * The captions of an encoded draft as a file; nothing without any. Those of a long film take a while.
 * @param place a folder for what is needed meanwhile
 */
export async function makeSubtitles(
  bytes: Uint8Array,
  ratio: Size,
  format: SubtitleFormat,
  place: string,
) {
  const folder = await mkdtemp(join(place, "subtitles-"));
  const names: string[] = [];
  try {
    const order: SubtitleOrder = { draft: join(folder, "draft"), ratio, format, folder };
    await writeFile(order.draft, bytes);
    const { signal } = new AbortController();
    const script = await bundleProgram(program);
    await runApart<string>(script, { ...order }, signal, (name) => void names.push(name));
    const [fileName] = names;
    return fileName ? { fileName, bytes: await readFile(join(folder, fileName)) } : undefined;
  } finally {
    await rm(folder, { recursive: true });
  }
}
