import { findFirstTime } from "./first-time.ts";
import type { MediaFacts } from "./media-facts.ts";

/** In seconds. Nobody misses the pictures of a shorter wait. */
const SHORT_WAIT = 0.1;

/** Whether browsers leave out what a film shows before its sound begins, as they do with H.264 in Matroska. */
export async function beginsWithSound(
  path: string,
  { container, codecs, hasSound }: Pick<MediaFacts, "container" | "codecs" | "hasSound">,
  signal?: AbortSignal,
): Promise<boolean> {
  if (!hasSound || !container.includes("matroska") || !codecs.includes("h264")) return false;
  return (await findFirstTime(path, "a:0", signal)) > SHORT_WAIT;
}
