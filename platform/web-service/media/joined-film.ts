import { type FileHandle, open } from "node:fs/promises";

/** The boxes of ISO/IEC 14496-12 that lead to the descriptions of a track's samples, each in the one before. */
const way = ["moov", "trak", "mdia", "minf", "stbl", "stsd"];
/** They begin what describes sound, texts and other tracks without pictures. */
const withoutPictures = new Set(["smhd", "nmhd", "gmhd", "sthd"]);

const HEAD_SIZE = 16;

/**
 * Whether an MP4 or QuickTime film was joined from others without encoding them. Its pictures then have
 * several descriptions, and browsers stop where the first one ends.
 */
export async function isJoinedFilm(path: string): Promise<boolean> {
  const file = await open(path);
  try {
    return await hasSeveralDescriptions(file, 0, (await file.stat()).size);
  } finally {
    await file.close();
  }
}

/** Looks through the boxes between two places of the file, which lie so deep on the way. */
async function hasSeveralDescriptions(
  file: FileHandle,
  from: number,
  to: number,
  depth = 0,
): Promise<boolean> {
  const head = Buffer.alloc(HEAD_SIZE);
  for (let at = from; at + HEAD_SIZE <= to; ) {
    await file.read(head, 0, HEAD_SIZE, at);
    const name = head.toString("latin1", 4, 8);
    const isLong = head.readUInt32BE(0) === 1;
    const size = isLong ? Number(head.readBigUInt64BE(8)) : head.readUInt32BE(0);
    const content = at + (isLong ? 16 : 8);
    const end = Math.min(at + size, to);
    if (withoutPictures.has(name)) return false;
    if (name === way[depth]) {
      // The count stands behind version and flags.
      if (name === "stsd") return head.readUInt32BE(12) > 1;
      if (await hasSeveralDescriptions(file, content, end, depth + 1)) return true;
      // Fragments may follow by the thousand.
      if (name === "moov") return false;
    }
    // A box of size 0 goes on to the end.
    if (end < content) return false;
    at = end;
  }
  return false;
}
