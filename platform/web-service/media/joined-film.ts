import { type FileHandle, open } from "node:fs/promises";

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

/**
 * Whether an MP4 or QuickTime film was joined from others in a way that browsers don't play well, without
 * encoding them. Where its pictures have several descriptions, browsers stop at the end of the first one. Where
 * its sound has small holes, they leave these out, and it runs ahead of the pictures.
 */
export async function isJoinedFilm(path: string): Promise<boolean> {
  const file = await open(path);
  try {
    const whole = { name: "", start: 0, end: (await file.stat()).size };
    const movie = await find(file, whole, "moov");
    if (!movie) return false;
    for await (const track of boxesIn(file, movie)) {
      if (track.name === "trak" && (await isJoinedTrack(file, track))) return true;
    }
    return false;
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
  return longestLead(await read(file, await find(file, samples, "stts"))) / timescale > MOST_AHEAD;
}

/** How far the sound runs ahead without its holes, or behind. The table holds counts of equal lengths. */
function longestLead(table: Buffer): number {
  const entries: [count: number, length: number][] = [];
  for (let at = 8; at + 8 <= table.length; at += 8) {
    entries.push([table.readUInt32BE(at), table.readUInt32BE(at + 4)]);
  }
  // The last sample may be of any length.
  const last = entries.at(-1);
  if (last) last[0]--;
  const [, usual = 0] = entries.toSorted(([a], [b]) => b - a)[0] ?? [];
  let [lead, longest] = [0, 0];
  for (const [count, length] of entries) {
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
