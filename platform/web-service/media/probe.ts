import { stat } from "node:fs/promises";
import { MOST_PIXELS } from "#app/contract";
import type { Size } from "#draft";
import { askProgram } from "../jobs/start-program.ts";
import { type FilmColours, isMisread, readColours, type ToldColours } from "./film-colours.ts";
import { findFirstTime } from "./first-time.ts";
import { safeFormats } from "./safe-formats.ts";

/** What a file shows and plays. */
export interface Probed {
  /** In seconds; 0 for a picture. */
  duration: number;
  /** Absent for a file that is only heard. */
  picture?: ProbedPicture;
  /** Channels of its sound; 0 without any. */
  channels: number;
  /** In ffmpeg's words, as are the codecs: "mov,mp4,m4a,3gp,3g2,mj2". */
  container: string;
  /** Of its pictures and its sound, as far as it has them. */
  codecs: string[];
  /**
   * The second of the file that counts as its first one. Where it isn't 0, times count from the first picture
   * or sound, as in a part of a live stream.
   */
  start: number;
  /** From when on pictures can be shown, in seconds as pages count them; 0 for a picture and for sound alone. */
  firstPicture: number;
}

/** A picture in the size that browsers give it: upright, and with square pixels. */
export interface ProbedPicture extends Size, FilmColours {
  /** Pictures a second; 0 for a single one. */
  frameRate: number;
  /** Whether browsers show it in other colours than it has. */
  isMisread: boolean;
}

interface Format {
  format_name?: string;
  start_time?: string;
  duration?: string;
}

interface Turned {
  side_data_list?: { rotation?: number }[];
}

interface Stream extends Turned, ToldColours {
  codec_type?: string;
  width?: number;
  height?: number;
  avg_frame_rate?: string;
  sample_aspect_ratio?: string;
  channels?: number;
  disposition?: { attached_pic?: number };
}

/** In seconds. Pictures that are stored out of their order make many films begin some of them late. */
const SHORT_WAIT = 0.2;
/** Formats of pictures. Browsers don't heed how wide their pixels are. */
const PICTURE_FORMATS = /^(\w+_pipe|apng|gif)$/;
/** Containers that browsers play from 0 on. They wait until the film begins. */
const PLAYED_FROM_ZERO = /\b(mp4|matroska)\b/;

const MOST_KNOWN = 100;
/** What was found last, by file: a film is asked about again for each clip that is made of it. */
const known = new Map<string, Probed>();

/** Rejects for a file that is neither film, picture nor sound. */
export async function probe(path: string, signal?: AbortSignal): Promise<Probed> {
  const { size, mtimeMs } = await stat(path).catch(() => ({ size: 0, mtimeMs: 0 }));
  const file = [path, size, mtimeMs].join();
  const probed = known.get(file) ?? (await lookInto(path, signal));
  known.delete(file);
  known.set(file, probed);
  const [oldest = ""] = known.keys();
  if (known.size > MOST_KNOWN) known.delete(oldest);
  return probed;
}

async function lookInto(path: string, signal?: AbortSignal): Promise<Probed> {
  const sizes = "codec_type,codec_name,width,height,avg_frame_rate,sample_aspect_ratio,channels";
  const colours = "color_range,color_space,color_primaries,color_transfer";
  const told = await askProgram(
    "ffprobe",
    [
      "-v",
      "error",
      ...safeFormats,
      "-of",
      "json",
      "-read_intervals",
      "%+#1",
      // A film tells how it was held, a photo only with its picture.
      "-show_entries",
      `format=format_name,start_time,duration:stream=${sizes},${colours}`,
      "-show_entries",
      "stream_side_data=rotation:frame_side_data=rotation",
      "-show_entries",
      "stream_disposition=attached_pic",
      path,
    ],
    signal,
  );
  const found: { format?: Format; streams?: Stream[]; frames?: Turned[] } = JSON.parse(
    told.toString(),
  );
  const { format = {}, streams = [], frames = [] } = found;
  // The cover of a sound or a film isn't what it shows.
  const seen = streams.find(
    ({ codec_type, disposition }) => codec_type === "video" && !disposition?.attached_pic,
  );
  const heard = streams.find(({ codec_type }) => codec_type === "audio");
  const { format_name: container = "" } = format;
  const begins = Number(format.start_time ?? 0);
  const isPlayed = PLAYED_FROM_ZERO.test(container);
  const start = isPlayed && begins <= SHORT_WAIT ? 0 : begins;
  const isLate = isPlayed && start > 0;
  const duration = isLate ? await measure(path, signal) : Number(format.duration ?? 0);
  const shown = seen?.width && seen.height ? describePicture(seen, frames, container) : undefined;
  // A small film may tell of pixels that are a thousand times as wide as high.
  const picture = shown && shown.width * shown.height <= MOST_PIXELS ? shown : undefined;
  const isFilm = picture && heard && duration > 0;
  return {
    duration,
    firstPicture: isFilm ? Math.max(0, (await findFirstTime(path, "V:0", signal)) - start) : 0,
    // A single picture is said to have 25 in a second too.
    picture: picture && duration === 0 ? { ...picture, frameRate: 0 } : picture,
    channels: heard?.channels ?? 0,
    container,
    start,
    codecs: [seen, heard].flatMap((stream) => (stream ? (stream.codec_name ?? "") : [])),
  };
}

/** How long a late film lasts. Some count the time before its start, and others don't. */
async function measure(path: string, signal?: AbortSignal): Promise<number> {
  const tracks = ["-map", "0:V:0?", "-map", "0:a:0?", "-c", "copy", "-f", "null", "-"];
  const args = ["-v", "error", "-nostdin", "-progress", "pipe:1", ...safeFormats, "-i", path];
  const told = await askProgram("ffmpeg", [...args, ...tracks], signal);
  const [, microseconds = 0] = /.*\bout_time_us=(\d+)/s.exec(told.toString()) ?? [];
  return Number(microseconds) / 1e6;
}

function describePicture(stream: Stream, frames: Turned[], container: string): ProbedPicture {
  const { width = 0, height = 0, avg_frame_rate = "" } = stream;
  const ownStretch = PICTURE_FORMATS.test(container) ? 0 : ratioOf(stream.sample_aspect_ratio);
  const stretch = ownStretch || 1;
  const size = {
    width: Math.round(width * Math.max(1, stretch)),
    height: Math.round(height / Math.min(1, stretch)),
  };
  const sideData = [stream, ...frames].flatMap(({ side_data_list = [] }) => side_data_list);
  const rotation = sideData.find((data) => data.rotation !== undefined)?.rotation ?? 0;
  const upright = rotation % 180 === 0 ? size : { width: size.height, height: size.width };
  return {
    ...upright,
    frameRate: Math.round(ratioOf(avg_frame_rate) * 1000) / 1000,
    ...readColours(stream, size.height),
    isMisread: isMisread(stream, size.height),
  };
}

/** The value of a text such as "30000/1001" or "4:3"; 0 for one without. */
function ratioOf(text = ""): number {
  const [above = 0, below = 0] = text.split(/[/:]/).map(Number);
  return above > 0 && below > 0 ? above / below : 0;
}
