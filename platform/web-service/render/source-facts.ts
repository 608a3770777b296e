import { execFile } from "node:child_process";
import { promisify } from "node:util";
import type { Size } from "#draft";
import { safeFormats } from "../media/safe-formats.ts";

const run = promisify(execFile);

/** A file that a film is made of. */
export interface SourceFile {
  path: string;
  /** Absent for a file that is only heard. */
  picture?: SourcePicture;
  /** Channels of its sound; 0 without any. */
  channels: number;
}

export interface SourcePicture extends Size {
  /** How its colours are coded, in ffmpeg's words. */
  colours: string;
}

interface Stream {
  codec_type?: string;
  width?: number;
  height?: number;
  sample_aspect_ratio?: string;
  color_space?: string;
  channels?: number;
  side_data_list?: { rotation?: number }[];
}

/** Below this height, films that don't tell have the colours of standard television. */
const HIGH_DEFINITION = 720;

/** Reads what a film, picture or sound needs to be drawn and heard as browsers do it. */
export async function readSourceFile(path: string, signal: AbortSignal): Promise<SourceFile> {
  const { stdout } = await run(
    "ffprobe",
    [
      ...["-v", "error", ...safeFormats, "-of", "json", "-show_entries"],
      "stream=codec_type,width,height,sample_aspect_ratio,color_space,channels:stream_side_data=rotation",
      path,
    ],
    { signal },
  );
  const { streams = [] }: { streams?: Stream[] } = JSON.parse(stdout);
  const seen = streams.find(({ codec_type }) => codec_type === "video");
  const heard = streams.find(({ codec_type }) => codec_type === "audio");
  return { path, picture: seen && describePicture(seen), channels: heard?.channels ?? 0 };
}

function describePicture({
  width = 0,
  height = 0,
  sample_aspect_ratio = "1:1",
  color_space = "unknown",
  side_data_list = [],
}: Stream): SourcePicture {
  // Browsers widen or heighten a picture whose pixels are no squares.
  const [across = 1, down = 1] = sample_aspect_ratio.split(":").map(Number);
  const stretch = across > 0 && down > 0 ? across / down : 1;
  const size = {
    width: Math.round(width * Math.max(1, stretch)),
    height: Math.round(height / Math.min(1, stretch)),
  };
  const rotation = side_data_list.find((data) => data.rotation !== undefined)?.rotation ?? 0;
  const shown = rotation % 180 === 0 ? size : { width: size.height, height: size.width };
  const untold = size.height < HIGH_DEFINITION ? "bt601" : "bt709";
  return { ...shown, colours: color_space === "unknown" ? untold : "auto" };
}
