import { execFile } from "node:child_process";
import { promisify } from "node:util";

const run = promisify(execFile);

/** A decoded picture, or a coded audio frame, as ffmpeg finds it in a file. */
export interface Frame {
  /** Seconds. */
  time: number;
  hash: string;
}

/** The pictures (v) or the audio frames (a) of a file. */
export interface FrameSource {
  file: string;
  kind: "v" | "a";
}

/** `options` are those of ffmpeg's input. */
export async function frames(
  file: string,
  kind: "v" | "a",
  ...options: string[]
): Promise<Frame[]> {
  const [list] = await readFrames([{ file, kind }], ...options);
  return list;
}

interface Asked extends FrameSource {
  options: readonly string[];
  answer: (list: Frame[]) => void;
  fail: (error: unknown) => void;
}

let waiting: Asked[] = [];

/**
 * One list for each source. All that is asked for at about the same time is read in one go: ffmpeg takes longer
 * to start than to read.
 */
export function readFrames(
  sources: readonly FrameSource[],
  ...options: string[]
): Promise<Frame[][]> {
  const lists = sources.map(
    (source) =>
      new Promise<Frame[]>((answer, fail) => {
        if (waiting.length === 0) setTimeout(readWaiting, GATHERING_TIME);
        waiting.push({ ...source, options, answer, fail });
      }),
  );
  return Promise.all(lists);
}

/** In milliseconds. */
const GATHERING_TIME = 50;

async function readWaiting(): Promise<void> {
  const asked = waiting;
  waiting = [];
  const answerAll = async (some: readonly Asked[]) => {
    const lists = await readAll(some);
    for (const [index, { answer }] of some.entries()) answer(lists[index]);
  };
  // One that can't be read would fail the tests of all.
  await answerAll(asked).catch(() => asked.map((one) => answerAll([one]).catch(one.fail)));
}

async function readAll(sources: readonly Omit<Asked, "answer" | "fail">[]): Promise<Frame[][]> {
  const { stdout } = await run(
    "ffmpeg",
    [
      "-v",
      "error",
      "-nostdin",
      "-copyts",
      ...sources.flatMap(({ file, options }) => [...options, "-threads", "1", "-i", file]),
      ...sources.flatMap(({ kind }, i) => ["-map", `${i}:${kind}`]),
      "-c:a",
      "copy",
      "-fps_mode",
      "passthrough",
      "-enc_time_base:v",
      "-1",
      "-f",
      "framemd5",
      "-",
    ],
    { maxBuffer: 2 ** 26 },
  );
  const lists: Frame[][] = sources.map(() => []);
  const bases: number[] = [];
  for (const line of stdout.split("\n")) {
    const [, stream, base] = /^#tb (\d+): 1\/(\d+)/.exec(line) ?? [];
    if (base) bases[Number(stream)] = Number(base);
    if (!line || line.startsWith("#")) continue;
    const [index, , pts, , , hash] = line.split(",").map((column) => column.trim());
    lists[Number(index)].push({ time: Number(pts) / bases[Number(index)], hash });
  }
  return lists;
}

/** Sound before 0 only starts up the decoder. */
export function heardFrames(sound: readonly Frame[]): Frame[] {
  return sound.filter(({ time }) => time >= 0);
}

export function hashes(list: readonly Frame[]): string[] {
  return list.map(({ hash }) => hash);
}
