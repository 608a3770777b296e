import { askProgram } from "../jobs/start-program.ts";
import { safeFormats } from "./safe-formats.ts";

/** Packets to look at, one after another: nearly all tracks begin with one that can be decoded by itself. */
const PACKETS = [1, 1000];

/**
 * The second of a file from which on one of its tracks can be played. Of a track that begins late, what ffprobe
 * tells of the whole file may be wrong.
 * @param track in ffmpeg's words: "V:0", "a:0"
 */
export async function findFirstTime(
  path: string,
  track: string,
  signal?: AbortSignal,
): Promise<number> {
  for (const count of PACKETS) {
    const packets = ["-select_streams", track, "-read_intervals", `%+#${count}`];
    const facts = ["-show_entries", "packet=pts_time,flags", "-of", "csv=p=0"];
    const asked = ["-v", "error", ...safeFormats, ...packets, ...facts, path];
    const lines = (await askProgram("ffprobe", asked, signal)).toString().split("\n");
    const first = lines.find((line) => line.includes("K"));
    if (first) return Number.parseFloat(first) || 0;
  }
  return 0;
}
