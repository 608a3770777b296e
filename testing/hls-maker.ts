import { execFile } from "node:child_process";
import { createCipheriv, createHash } from "node:crypto";
import { existsSync } from "node:fs";
import { copyFile, mkdir, readFile, rename, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { makeOnce } from "./make-once.ts";
import { cacheFolder, makeClip, oneThread, sparseKeys } from "./media-maker.ts";

const run = promisify(execFile);

/** Fragments of two seconds, of a film that has a key frame each second. */
const hls = ["-f", "hls", "-hls_time", "2", "-hls_playlist_type", "vod"];

const SUBTITLES = `WEBVTT

00:01.000 --> 00:03.000
Red comes first

00:05.500 --> 00:07.000
Later
`;

const film = ["-i", "film.mp4"];
const copied = [...film, "-c", "copy", ...hls];
const h264 = ["-c:v", "libx264", "-preset", "veryfast", "-pix_fmt", "yuv420p", ...oneThread];

/** Most fragments of a film that has a key picture only every fifth second begin without one. */
const cutAnywhere = [...hls, "-hls_flags", "split_by_time"];
const sparselyKeyed = [...film, "-c", "copy", ...cutAnywhere];

const ladder = [
  ["192x108", "120k"],
  ["256x144", "300k"],
  ["320x180", "600k"],
  ["426x240", "1M"],
  ["640x360", "1800k"],
  ["854x480", "3M"],
  ["1024x576", "4500k"],
  ["1280x720", "6M"],
];

/** The test film as playlists, by folder, and the ffmpeg arguments that make them. */
const playlists: Record<string, string[]> = {
  "hls-ts": [...copied, "index.m3u8"],
  "hls-fmp4": [...copied, "-hls_segment_type", "fmp4", "index.m3u8"],
  "hls-fmp4-small": [
    ...film,
    ...h264,
    "-g",
    "25",
    "-s",
    "320x180",
    "-c:a",
    "copy",
    ...hls,
    "-hls_segment_type",
    "fmp4",
    "index.m3u8",
  ],
  "hls-opus": [
    ...film,
    "-c:v",
    "copy",
    "-c:a",
    "libopus",
    ...hls,
    "-hls_segment_type",
    "fmp4",
    "index.m3u8",
  ],
  "hls-vp9": [...copied, "-hls_segment_type", "fmp4", "index.m3u8"],
  "hls-keys": [...copied, "index.m3u8"],
  "hls-fmp4-keys": [...copied, "-hls_segment_type", "fmp4", "index.m3u8"],
  "hls-hevc-keys": [...copied, "index.m3u8"],
  /** A minute, larger, at 3 Mbit/s. */
  "hls-720p": [...copied, "index.m3u8"],
  "hls-small": [...copied, "index.m3u8"],
  /** In fragments of one second. */
  "hls-short": [...copied, "-hls_time", "1", "index.m3u8"],
  /** For a manifest that lists the parts itself. */
  "flv-parts": [
    ...film,
    "-c",
    "copy",
    "-f",
    "segment",
    "-segment_time",
    "2",
    "-segment_format",
    "flv",
    "%d.flv",
  ],
  /** One MP4 file for the pictures and one for the sound, of which fragments are parts. */
  "hls-ranges": [
    ...film,
    "-map",
    "0:v",
    "-map",
    "0:a",
    "-c",
    "copy",
    ...hls,
    "-hls_segment_type",
    "fmp4",
    "-hls_flags",
    "single_file",
    "-master_pl_name",
    "index.m3u8",
    "-var_stream_map",
    "v:0,agroup:sound,name:picture a:0,agroup:sound,default:yes,name:sound",
    "%v.m3u8",
  ],
  /** A minute whose sound comes in longer fragments than its pictures. */
  "hls-long-sound": [
    ...film,
    "-map",
    "0:v",
    "-c",
    "copy",
    ...hls,
    "picture.m3u8",
    "-map",
    "0:a",
    "-c",
    "copy",
    ...hls,
    "-hls_time",
    "10",
    "sound.m3u8",
  ],
  /** Sound alone, an octave higher than the film's. */
  "hls-high-tone": [
    "-f",
    "lavfi",
    "-i",
    "sine=frequency=880:sample_rate=48000:duration=60",
    "-c:a",
    "aac",
    ...hls,
    "index.m3u8",
  ],
  /** HEVC for the first four seconds. */
  "hls-mixed": [...copied, "index.m3u8"],
  "hls-sparse": [...sparselyKeyed, "index.m3u8"],
  "hls-sparse-fmp4": [...sparselyKeyed, "-hls_segment_type", "fmp4", "index.m3u8"],
  "hls-sparse-keys": [...sparselyKeyed, "index.m3u8"],
  "hls-sparse-hevc": [
    ...film,
    "-c:v",
    "libx265",
    "-preset",
    "ultrafast",
    "-pix_fmt",
    "yuv420p",
    ...oneThread,
    "-x265-params",
    "log-level=error:keyint=125:min-keyint=125:scenecut=0",
    "-c:a",
    "copy",
    ...cutAnywhere,
    "index.m3u8",
  ],
  /** Eight levels, from 0.15 to 6 Mbit/s. */
  "hls-ladder": [
    "-t",
    "40",
    ...film,
    ...ladder.flatMap(() => ["-map", "0:v", "-map", "0:a"]),
    "-c:v",
    "libx264",
    "-preset",
    "ultrafast",
    "-g",
    "50",
    "-c:a",
    "aac",
    "-b:a",
    "32k",
    ...ladder.flatMap(([size, rate], index) => [
      `-s:v:${index}`,
      size,
      `-b:v:${index}`,
      rate,
      `-maxrate:v:${index}`,
      rate,
      `-bufsize:v:${index}`,
      rate,
    ]),
    ...hls,
    "-hls_time",
    "4",
    "-master_pl_name",
    "index.m3u8",
    "-var_stream_map",
    ladder.map((_, index) => `v:${index},a:${index}`).join(" "),
    "%v.m3u8",
  ],
  /** Two sizes, with the sound apart. */
  "hls-sparse-levels": [
    ...film,
    "-map",
    "0:v",
    "-map",
    "0:v",
    "-map",
    "0:a",
    ...h264,
    ...sparseKeys,
    "-s:v:0",
    "320x180",
    "-b:v:0",
    "200k",
    "-b:v:1",
    "900k",
    "-c:a",
    "copy",
    ...cutAnywhere,
    "-master_pl_name",
    "index.m3u8",
    "-var_stream_map",
    "v:0,agroup:sound,name:small v:1,agroup:sound,name:large a:0,agroup:sound,default:yes,name:sound",
    "%v.m3u8",
  ],
  /** Two sizes, with two sounds and the subtitles apart. */
  "hls-levels": [
    ...film,
    "-i",
    "text.vtt",
    "-map",
    "0:v",
    "-map",
    "0:v",
    "-map",
    "0:a",
    "-map",
    "0:a",
    "-map",
    "1:s",
    ...h264,
    "-g",
    "25",
    "-s:v:0",
    "320x180",
    "-b:v:0",
    "200k",
    "-b:v:1",
    "900k",
    "-c:a",
    "copy",
    ...hls,
    "-master_pl_name",
    "index.m3u8",
    "-var_stream_map",
    "v:0,agroup:sound,name:small v:1,agroup:sound,name:large,s:0,sgroup:text a:0,agroup:sound,default:yes,name:sound a:1,agroup:sound,name:other",
    "%v.m3u8",
  ],
};

/** What a playlist is made of, if not of the test film. */
const sources: Record<string, string> = {
  "hls-720p": "reel-720p.mp4",
  "hls-small": "reel-small.mp4",
  "hls-long-sound": "reel-small.mp4",
  "hls-hevc-keys": "film-hevc.mp4",
  "hls-vp9": "film-vp9.mp4",
  "hls-ladder": "reel-720p.mp4",
  "hls-sparse": "film-sparse.mp4",
  "hls-sparse-fmp4": "film-sparse.mp4",
  "hls-sparse-keys": "film-sparse.mp4",
};

/** The folder of a playlist that has a name, which is made on first use and kept. */
export async function makePlaylist(name: string): Promise<string> {
  const args = Object.hasOwn(playlists, name) ? playlists[name] : undefined;
  if (!args) throw new Error(`No test playlist is named "${name}".`);
  const recipe = createHash("sha256").update(JSON.stringify(args)).digest("hex").slice(0, 12);
  const folder = join(cacheFolder, `${recipe}-${name}`);
  return makeOnce(folder, () => makeFolder(folder, name, args));
}

async function makeFolder(folder: string, name: string, args: string[]): Promise<void> {
  const unfinished = `${folder}-${process.pid}-${Math.random().toString(36).slice(2)}`;
  await mkdir(unfinished, { recursive: true });
  try {
    const source = await makeClip(sources[name] ?? "film.mp4");
    await copyFile(source, join(unfinished, "film.mp4"));
    await writeFile(join(unfinished, "text.vtt"), SUBTITLES);
    await run("ffmpeg", ["-v", "error", "-nostdin", "-y", ...args], { cwd: unfinished });
    if (name.endsWith("-keys")) await encrypt(unfinished);
    if (name === "hls-mixed") await startWithHevc(unfinished);
    await rename(unfinished, folder).catch((failure: unknown) => {
      if (!existsSync(folder)) throw failure;
    });
  } finally {
    await rm(unfinished, { recursive: true, force: true });
  }
}

/** Puts the fragments of another encoding in the place of the first two. */
async function startWithHevc(folder: string): Promise<void> {
  const film = await makeClip("film-hevc.mp4");
  const names = ["-hls_segment_filename", "hevc%d.ts", "hevc.m3u8"];
  await run("ffmpeg", ["-v", "error", "-i", film, "-c", "copy", ...hls, ...names], { cwd: folder });
  const playlist = join(folder, "index.m3u8");
  const text = await readFile(playlist, "utf8");
  const mixed = text
    .replace("index0.ts", "hevc0.ts")
    .replace("index1.ts", "hevc1.ts")
    .replace(/(#EXTINF.*\nindex2\.ts)/, "#EXT-X-DISCONTINUITY\n$1");
  await writeFile(playlist, mixed);
}

/** With two keys that take turns, of which only one comes with a vector. It is also that of the header. */
async function encrypt(folder: string): Promise<void> {
  const playlist = join(folder, "index.m3u8");
  const keys = ["an even test key", "an odd test key."];
  for (const [index, key] of keys.entries()) await writeFile(join(folder, `key-${index}`), key);
  const encryptFile = async (name: string, sn: number) => {
    const vector = Buffer.alloc(16);
    vector.writeUInt32BE(sn % 2 === 1 ? 1 : sn, 12);
    const cipher = createCipheriv("aes-128-cbc", keys[sn % 2] ?? "", vector);
    const file = join(folder, name);
    await writeFile(file, Buffer.concat([cipher.update(await readFile(file)), cipher.final()]));
  };
  const keyLine = (sn: number) =>
    `#EXT-X-KEY:METHOD=AES-128,URI="key-${sn % 2}"${sn % 2 === 1 ? ",IV=0x1" : ""}`;
  let sn = 0;
  const lines: string[] = [];
  for (const line of (await readFile(playlist, "utf8")).split("\n")) {
    const [, header] = /^#EXT-X-MAP:URI="(.*)"/.exec(line) ?? [];
    if (header) {
      lines.push(keyLine(1));
      await encryptFile(header, 1);
    }
    if (line.startsWith("#EXTINF")) lines.push(keyLine(sn));
    lines.push(line);
    if (/\.(ts|m4s)$/.test(line)) await encryptFile(line, sn++);
  }
  await writeFile(playlist, lines.join("\n"));
}
