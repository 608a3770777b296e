import { execFile } from "node:child_process";
import { promisify } from "node:util";
import type { MediaFacts } from "./media-facts.ts";
import { safeFormats } from "./safe-formats.ts";

const run = promisify(execFile);

/** In seconds. Nobody misses the pictures of a shorter wait. */
const SHORT_WAIT = 0.1;

/** Whether browsers leave out what a film shows before its sound begins, as they do with H.264 in Matroska. */
export async function beginsWithSound(
  path: string,
  { container, codecs, hasSound }: Pick<MediaFacts, "container" | "codecs" | "hasSound">,
  signal?: AbortSignal,
): Promise<boolean> {
  if (!hasSound || !container.includes("matroska") || !codecs.includes("h264")) return false;
  const firstPacket = ["-select_streams", "a:0", "-read_intervals", "%+#1"];
  const time = ["-show_entries", "packet=pts_time", "-of", "csv=p=0"];
  const asked = ["-v", "error", ...safeFormats, ...firstPacket, ...time, path];
  const { stdout } = await run("ffprobe", asked, { signal });
  return Number.parseFloat(stdout) > SHORT_WAIT;
}
