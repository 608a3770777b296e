import { type FileHandle, open } from "node:fs/promises";
import { askProgram } from "../jobs/start-program.ts";
import { safeFormats } from "./safe-formats.ts";

/** A box of ISO/IEC 14496-12: its name, and where its content lies in the file. */
interface Box {
  name: string;
  start: number;
  end: number;
}

/** Sound that runs ahead by so many seconds is noticed. */
const MOST_AHEAD = 0.04;
/** In bytes. The lengths of a day's samples take less, even if each differs from the one before. */
const LARGEST_TABLE = 2 ** 26;

/** How a Matroska file begins, by RFC 8794. */
const MATROSKA = 0x1a45dfa3;
/** Its times are whole milliseconds. */
const MATROSKA_TIMESCALE = 1000;

/** Samples of equal length that follow each other. */
type SampleLengths = [count: number, length: number][];

/**
 * Whether a film was joined from others in a way that browsers don't play well, without encoding them. Where
 * its pictures have several descriptions, browsers stop at the end of the first one. Where its sound has small
 * holes, they leave these out, and it runs ahead of the pictures.
 */
export async function isJoinedFilm(
  path: string,
  codecs: readonly string[],
  signal?: AbortSignal,
): Promise<boolean> {
  const file = await open(path);
  try {
    const whole = { name: "", start: 0, end: (await file.stat()).size };
    const start = await read(file, whole, 4);
    const isMatroska = start.length === 4 && start.readUInt32BE() === MATROSKA;
    const movie = isMatroska ? undefined : await find(file, whole, "moov");
    if (movie) {
      for await (const track of boxesIn(file, movie)) {
        if (track.name === "trak" && (await isJoinedTrack(file, track))) return true;
      }
    }
    // An MP4 file in fragments has no table of all samples either.
    if (!isMatroska && !(await find(file, movie, "mvex"))) return false;
    // All samples of these have one length.
    return codecs.some((codec) => /^(aac|mp3)$/.test(codec)) && (await hasHoles(path, signal));
  } finally {
    await file.close();
  }
}

async function isJoinedTrack(file: FileHandle, track: Box): Promise<boolean> {
  const media = await find(file, track, "mdia");
  const [times, kind] = [await find(file, media, "mdhd"), await find(file, media, "minf")];
  const samples = await find(file, kind, "stbl");
  const descriptions = await read(file, await find(file, samples, "stsd"), 16);
  if (descriptions.length < 16) return false;
  if (await find(file, kind, "vmhd")) return descriptions.readUInt32BE(4) > 1;
  // Only of this kind of sound all samples have one length.
  if (descriptions.toString("latin1", 12, 16) !== "mp4a") return false;
  const header = await read(file, times, 24);
  if (header.length < 24) return false;
  const timescale = header.readUInt32BE(header[0] === 1 ? 20 : 12);
  const table = await read(file, await find(file, samples, "stts"));
  const lengths: SampleLengths = [];
  for (let at = 8; at + 8 <= table.length; at += 8) {
    lengths.push([table.readUInt32BE(at), table.readUInt32BE(at + 4)]);
  }
  return longestLead(lengths) / timescale > MOST_AHEAD;
}

/** Whether the sound of a film without a table of its samples has holes. All of them are read. */
async function hasHoles(path: string, signal?: AbortSignal): Promise<boolean> {
  const sound = ["-v", "error", ...safeFormats, "-select_streams", "a:0", "-of", "csv=p=0"];
  const asked = [...sound, "-show_entries", "packet=pts_time", path];
  const told = await askProgram("ffprobe", asked, signal);
  const times = told.toString().split("\n").map(Number.parseFloat).filter(Number.isFinite);
  const lengths: SampleLengths = [];
  for (const [index, time] of times.slice(1).entries()) {
    const length = Math.round((time - (times[index] ?? 0)) * MATROSKA_TIMESCALE);
    const last = lengths.at(-1);
    if (last?.[1] === length) last[0]++;
    else lengths.push([1, length]);
  }
  return longestLead(lengths, 1) / MATROSKA_TIMESCALE > MOST_AHEAD;
}

/**
 * How far the sound runs ahead without its holes, or behind.
 * @param rounding by how much the lengths differ without a hole
 */
function longestLead(samples: SampleLengths, rounding = 0): number {
  // The last sample may be of any length.
  const last = samples.at(-1);
  if (last) last[0]--;
  const [, usual = 0] = samples.toSorted(([a], [b]) => b - a)[0] ?? [];
  let [lead, longest] = [0, 0];
  for (const [count, length] of samples) {
    if (Math.abs(length - usual) <= rounding) continue;
    lead += count * (length - usual);
    longest = Math.max(longest, Math.abs(lead));
  }
  return longest;
}

async function* boxesIn(file: FileHandle, { start, end }: Box): AsyncGenerator<Box> {
  for (let at = start; at + 8 <= end; ) {
    const head = await read(file, { name: "", start: at, end }, 16);
    const isLong = head.readUInt32BE(0) === 1;
    const size =
      isLong && head.length === 16 ? Number(head.readBigUInt64BE(8)) : head.readUInt32BE(0);
    const content = at + (isLong ? 16 : 8);
    // A box of size 0 goes on to the end.
    const next = size === 0 ? end : Math.min(at + size, end);
    if (next < content) return;
    yield { name: head.toString("latin1", 4, 8), start: content, end: next };
    at = next;
  }
}

async function find(
  file: FileHandle,
  box: Box | undefined,
  name: string,
): Promise<Box | undefined> {
  if (!box) return undefined;
  for await (const inner of boxesIn(file, box)) if (inner.name === name) return inner;
  return undefined;
}

async function read(file: FileHandle, box: Box | undefined, most = LARGEST_TABLE): Promise<Buffer> {
  if (!box) return Buffer.alloc(0);
  const bytes = Buffer.alloc(Math.min(most, box.end - box.start));
  const { bytesRead } = await file.read(bytes, 0, bytes.length, box.start);
  return bytes.subarray(0, bytesRead);
}
