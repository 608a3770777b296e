import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { Refusal } from "../http/refusal.ts";
import { safeFormats } from "./safe-formats.ts";

const run = promisify(execFile);

export interface MediaFacts {
  width: number;
  height: number;
  /** In seconds; 0 for a picture. */
  duration: number;
  /** 0 for a picture. */
  frameRate: number;
  hasSound: boolean;
}

/** Reads size and times of a film or a picture; anything else is refused. */
export async function readMediaFacts(path: string): Promise<MediaFacts> {
  const { stdout } = await run("ffprobe", [
    ...["-v", "error", ...safeFormats, "-of", "json", "-show_entries"],
    "format=duration:stream=codec_type,width,height,avg_frame_rate:stream_side_data=rotation",
    path,
  ]).catch((error) => {
    if (error.code === "ENOENT") throw error;
    throw unreadable();
  });
  const { streams = [], format = {} } = JSON.parse(stdout);
  const ofType = (type: string) =>
    streams.find((stream: { codec_type?: string }) => stream.codec_type === type);
  const stream = ofType("video");
  if (!stream?.width || !stream.height) throw unreadable();
  const [frames = 0, seconds = 0] = String(stream.avg_frame_rate).split("/").map(Number);
  const rotation = stream.side_data_list?.find((data: object) => "rotation" in data)?.rotation ?? 0;
  const upright = rotation % 180 === 0;
  return {
    width: upright ? stream.width : stream.height,
    height: upright ? stream.height : stream.width,
    duration: Number(format.duration ?? 0),
    frameRate: seconds > 0 ? Math.round((frames / seconds) * 1000) / 1000 : 0,
    hasSound: ofType("audio") !== undefined,
  };
}

/** One picture of the film, as JPEG. */
export async function takePicture(path: string, atSecond: number): Promise<Buffer> {
  const { stdout } = await run(
    "ffmpeg",
    [
      ...["-v", "error", ...safeFormats, "-ss", String(atSecond), "-i", path, "-frames:v", "1"],
      ...["-vf", "scale=640:-2", "-f", "image2pipe", "-c:v", "mjpeg", "pipe:1"],
    ],
    { encoding: "buffer", maxBuffer: 16 * 1024 * 1024 },
  );
  return stdout;
}

const unreadable = () =>
  new Refusal("ARGUMENT_INVALID", "The file can't be read as a video or a picture");
