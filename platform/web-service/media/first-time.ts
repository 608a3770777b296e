import { askProgram } from "../jobs/start-program.ts";
import { safeFormats } from "./safe-formats.ts";

/**
 * The second of a file in which one of its tracks begins. Of a track that begins late, what ffprobe tells of the
 * whole file may be wrong.
 * @param track in ffmpeg's words: "V:0", "a:0"
 */
export async function findFirstTime(
  path: string,
  track: string,
  signal?: AbortSignal,
): Promise<number> {
  const firstPacket = ["-select_streams", track, "-read_intervals", "%+#1"];
  const itsTime = ["-show_entries", "packet=pts_time", "-of", "csv=p=0"];
  const asked = ["-v", "error", ...safeFormats, ...firstPacket, ...itsTime, path];
  const time = await askProgram("ffprobe", asked, signal);
  return Number.parseFloat(time.toString()) || 0;
}
