import { execFile } from "node:child_process";
import { promisify } from "node:util";

const run = promisify(execFile);

/** A decoded picture, or a coded audio frame, as ffmpeg finds it in a file. */
export interface Frame {
  /** Seconds. */
  time: number;
  hash: string;
}

/** The pictures (v) or the audio frames (a) of a file. `options` are those of ffmpeg's input. */
export async function frames(
  file: string,
  kind: "v" | "a",
  ...options: string[]
): Promise<Frame[]> {
  const form = kind === "v" ? ["-fps_mode", "passthrough", "-enc_time_base", "-1"] : ["-c", "copy"];
  const { stdout } = await run(
    "ffmpeg",
    [
      ...["-v", "error", "-copyts", ...options, "-i", file],
      ...["-map", `0:${kind}`, ...form, "-f", "framemd5", "-"],
    ],
    { maxBuffer: 2 ** 26 },
  );
  const [, base] = /#tb 0: 1\/(\d+)/.exec(stdout) ?? [];
  return stdout
    .split("\n")
    .filter((line) => line && !line.startsWith("#"))
    .map((line) => line.split(",").map((column) => column.trim()))
    .map(([, , pts, , , hash]) => ({ time: Number(pts) / Number(base), hash }));
}

export function hashes(list: readonly Frame[]): string[] {
  return list.map(({ hash }) => hash);
}
