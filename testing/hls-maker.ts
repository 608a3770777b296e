import { execFile } from "node:child_process";
import { createCipheriv, createHash } from "node:crypto";
import { existsSync } from "node:fs";
import { mkdir, readFile, rename, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { cacheFolder, makeClip } from "./media-maker.ts";

const run = promisify(execFile);

/** Fragments of two seconds, of a film that has a key frame each second. */
const hls = ["-f", "hls", "-hls_time", "2", "-hls_playlist_type", "vod"];
const encoded = ["-c:v", "libx264", "-preset", "veryfast", "-pix_fmt", "yuv420p", "-g", "25"];

/** What one line of text looks like on a film of ten seconds. */
const SUBTITLES = `WEBVTT

00:01.000 --> 00:03.000
Red comes first

00:05.500 --> 00:07.000
Later
`;

/** The test film as playlists, by folder. Each has an "index.m3u8". */
const folders: Record<string, (folder: string) => Promise<unknown>> = {
  "hls-ts": async (cwd) =>
    ffmpeg(cwd, ["-i", await makeClip("film.mp4"), "-c", "copy", ...hls, "index.m3u8"]),

  "hls-fmp4": async (cwd) => {
    const mp4 = ["-hls_segment_type", "fmp4", "index.m3u8"];
    await ffmpeg(cwd, ["-i", await makeClip("film.mp4"), "-c", "copy", ...hls, ...mp4]);
  },

  /** Two keys that take turns; only one comes with a vector. */
  "hls-keys": async (cwd) => {
    await ffmpeg(cwd, ["-i", await makeClip("film.mp4"), "-c", "copy", ...hls, "clear.m3u8"]);
    const clear = await readFile(join(cwd, "clear.m3u8"), "utf8");
    await writeFile(join(cwd, "index.m3u8"), await encrypt(cwd, clear));
  },

  /** Two sizes, with the sound and the subtitles apart. */
  "hls-levels": async (cwd) => {
    await writeFile(join(cwd, "text.vtt"), SUBTITLES);
    const film = await makeClip("film.mp4");
    await ffmpeg(cwd, [
      ...["-i", film, "-i", "text.vtt"],
      ...["-map", "0:v", "-map", "0:v", "-map", "0:a", "-map", "1:s", ...encoded],
      ...["-s:v:0", "320x180", "-b:v:0", "200k", "-b:v:1", "900k", "-c:a", "copy", ...hls],
      ...["-master_pl_name", "index.m3u8", "-var_stream_map"],
      "v:0,agroup:sound,name:small v:1,agroup:sound,name:large,s:0,sgroup:text a:0,agroup:sound,default:yes,name:sound",
      "%v.m3u8",
    ]);
  },
};

/** The folder of a playlist that has a name, which is made on first use and kept. */
export async function makePlaylist(name: string): Promise<string> {
  const make = Object.hasOwn(folders, name) ? folders[name] : undefined;
  if (!make) throw new Error(`No test playlist is named "${name}".`);
  const recipe = createHash("sha256").update(make.toString()).digest("hex").slice(0, 12);
  const folder = join(cacheFolder, `${name}-${recipe}`);
  if (existsSync(folder)) return folder;
  // Several test processes may want the same folder at once: the first one that is done gives it.
  const unfinished = `${folder}-${process.pid}-${Math.random().toString(36).slice(2)}`;
  await mkdir(unfinished, { recursive: true });
  try {
    await make(unfinished);
    await rename(unfinished, folder).catch((failure: unknown) => {
      if (!existsSync(folder)) throw failure;
    });
  } finally {
    await rm(unfinished, { recursive: true, force: true });
  }
  return folder;
}

function ffmpeg(cwd: string, args: string[]) {
  return run("ffmpeg", ["-v", "error", "-nostdin", "-y", ...args], { cwd });
}

async function encrypt(folder: string, playlist: string): Promise<string> {
  const keys = ["an even test key", "an odd test key."];
  for (const [index, key] of keys.entries()) await writeFile(join(folder, `key-${index}`), key);
  let sn = 0;
  const lines: string[] = [];
  for (const line of playlist.split("\n")) {
    if (line.startsWith("#EXTINF")) {
      const vector = sn % 2 === 1 ? ",IV=0x1" : "";
      lines.push(`#EXT-X-KEY:METHOD=AES-128,URI="key-${sn % 2}"${vector}`);
    }
    lines.push(line);
    if (!line.endsWith(".ts")) continue;
    const vector = Buffer.alloc(16);
    vector.writeUInt32BE(sn % 2 === 1 ? 1 : sn, 12);
    const cipher = createCipheriv("aes-128-cbc", keys[sn % 2] ?? "", vector);
    const file = join(folder, line);
    await writeFile(file, Buffer.concat([cipher.update(await readFile(file)), cipher.final()]));
    sn++;
  }
  return lines.join("\n");
}
