import { execFile } from "node:child_process";
import { readFile } from "node:fs/promises";
import { promisify } from "node:util";
import { readUint32 } from "#player/base";
import { makeMedia } from "#testing";

/** What ffprobe says about the video of a file. */
interface ProbedVideo {
  profile: string;
  level: number;
  width: number;
  height: number;
  pix_fmt: string;
  sample_aspect_ratio: string;
  color_range?: string;
  color_space?: string;
  color_primaries?: string;
  color_transfer?: string;
  r_frame_rate: string;
}

/** Encodes a few pictures to MP4: their configuration record, and what ffprobe finds in it. */
export async function encode(source: string, boxType: string, codecArguments: string[]) {
  const input = ["-f", "lavfi", "-i", source, "-frames:v", "3", ...codecArguments];
  const file = await makeMedia("coded.mp4", input);
  const { stdout } = await promisify(execFile)("ffprobe", [
    "-v",
    "error",
    "-show_streams",
    "-of",
    "json",
    file,
  ]);
  const [probed]: ProbedVideo[] = JSON.parse(stdout).streams;
  const bytes = await readFile(file);
  const start = bytes.indexOf(boxType) + 4;
  const record = new Uint8Array(bytes.subarray(start, start - 8 + readUint32(bytes, start - 8)));
  return { probed, record };
}
