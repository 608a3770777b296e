/** WebVTT, as subtitles of playlists and lists of thumbnails are written. */

import { decodeUtf8 } from "#player/base";

/** Seconds. */
export interface WebVttCue {
  id: string;
  startTime: number;
  endTime: number;
  text: string;
}

/** A time of the file and the same moment in the stream, both in seconds. */
interface TimestampMap {
  local: number;
  stream: number;
}

interface WebVtt {
  cues: WebVttCue[];
  /** All style blocks. */
  style: string;
}

/** Ticks of a transport stream's clock in a second. */
const STREAM_CLOCK = 90_000;

/**
 * Reads a file. When it says to which moment of the stream it belongs, `offsetOf` tells by how many
 * seconds its cues have to move. Cues that are over before time 0 are left out.
 */
export function parseWebVtt(
  bytes: Uint8Array,
  offsetOf: (map: TimestampMap) => number = () => 0,
): WebVtt {
  const text = decodeUtf8(bytes).trim();
  const blocks = text.split(/\r\n|\n\r|\n|\r/).reduce<string[][]>(
    (all, line) => {
      if (line.trim() === "") all.push([]);
      else all.at(-1)?.push(line);
      return all;
    },
    [[]],
  );
  const map = readMap(blocks[0] ?? []);
  const offset = map ? offsetOf(map) : 0;
  const styles = blocks.filter(([first = ""]) => /^STYLE\s*$/.test(first));
  return {
    cues: blocks.flatMap((block) => readCue(block, offset) ?? []),
    style: styles.map((lines) => lines.slice(1).join("\n")).join("\n"),
  };
}

/** "1:02:03.500", or without its hours; nothing when it is no time. */
export function readWebVttTime(text: string): number | undefined {
  const [, hours = "0", minutes, seconds] =
    /^(?:(\d+):)?(\d{1,2}):(\d{1,2}(?:[.,]\d+)?)$/.exec(text.trim()) ?? [];
  if (minutes === undefined || seconds === undefined) return undefined;
  return 3600 * Number(hours) + 60 * Number(minutes) + Number(seconds.replace(",", "."));
}

function readMap(header: string[]): TimestampMap | undefined {
  const line = header.find((entry) => entry.startsWith("X-TIMESTAMP-MAP="));
  if (!line) return undefined;
  const local = /LOCAL:([^,]*)/.exec(line)?.[1] ?? "";
  const ticks = /MPEGTS:(\d+)/.exec(line)?.[1] ?? "0";
  const time = readWebVttTime(local);
  if (time === undefined) throw new Error(`Malformed X-TIMESTAMP-MAP: Local:${local}`);
  return { local: time, stream: Number(ticks) / STREAM_CLOCK };
}

/** An id may stand in front of the times, and settings behind them. */
function readCue(block: string[], offset: number): WebVttCue | undefined {
  const index = block.findIndex((line) => line.includes("-->"));
  if (index < 0 || index > 1) return undefined;
  const [from = "", to = ""] = (block[index] ?? "").split("-->");
  const start = readWebVttTime(from);
  const end = readWebVttTime(to.trim().split(/\s/, 1)[0] ?? "");
  if (start === undefined || end === undefined || end + offset <= 0) return undefined;
  const startTime = Math.max(0, start + offset);
  const endTime = end + offset;
  const lines = block.slice(index + 1);
  const text = lines.join("\n").trim();
  const id = index === 1 ? (block[0] ?? "").trim() : `${startTime}-${endTime}-${text}`;
  return { id, startTime, endTime, text };
}
