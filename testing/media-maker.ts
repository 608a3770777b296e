import { execFile } from "node:child_process";
import { createHash, randomUUID } from "node:crypto";
import { readFile, rename, rm, writeFile } from "node:fs/promises";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import { SECOND_COLOURS } from "./colours.ts";
import { makeOnce } from "./make-once.ts";
import { speakWords } from "./spoken-film.ts";

const run = promisify(execFile);
export const cacheFolder = fileURLToPath(new URL("../.cache/media/", import.meta.url));
const FILM_SIZE = "640x360";

const quietly = ["-v", "error", "-nostdin", "-y"];
/** For a decoder or an encoder: with films this small, several spend most of their time on each other. */
export const oneThread = ["-threads", "1"];

const toneOf = (seconds: number) => `sine=frequency=440:sample_rate=48000:duration=${seconds}[a]`;
const tone = toneOf(SECOND_COLOURS.length);

/** One second of film for each colour, its number drawn large, with a sound beneath unless that is "". */
function film(codecs: string[], sound = tone): string[] {
  const seconds = SECOND_COLOURS.map(
    (colour, second) =>
      `color=${colour.replace("#", "0x")}:s=${FILM_SIZE}:r=25:d=1,` +
      `drawtext=text=${second}:fontsize=240:fontcolor=white:x=(w-tw)/2:y=(h-th)/2[s${second}]`,
  );
  const labels = SECOND_COLOURS.map((_, second) => `[s${second}]`).join("");
  const picture = `${seconds.join(";")};${labels}concat=n=${SECOND_COLOURS.length}[v]`;
  if (!sound) return ["-filter_complex", picture, "-map", "[v]", ...codecs];
  return ["-filter_complex", `${picture};${sound}`, "-map", "[v]", "-map", "[a]", ...codecs];
}

const h264 = ["-c:v", "libx264", "-preset", "veryfast", "-pix_fmt", "yuv420p", "-g", "25"];
const hevc = [
  "-c:v",
  "libx265",
  "-preset",
  "veryfast",
  "-x265-params",
  "log-level=error",
  "-pix_fmt",
  "yuv420p",
  "-g",
  "25",
  "-tag:v",
  "hvc1",
];
const aac = ["-c:a", "aac", "-b:a", "96k"];
/** A key picture every fifth second only. */
export const sparseKeys = ["-g", "125", "-sc_threshold", "0"];

/**
 * Three seconds of orange whose upper 50 of 160 lines are see-through: the frames hold a second picture
 * beside the first, white where the film is opaque. The mark says how large that one is.
 */
function seeThrough(mark: "alphaVideo_1" | "alphaVideo_2"): string[] {
  const isSmall = mark === "alphaVideo_2";
  const [size, padding] = isSmall ? ["100x55", "100:160:0:25"] : ["200x110", "200:160:0:50"];
  return [
    "-f",
    "lavfi",
    "-i",
    "color=orange:s=200x160:r=25:d=3",
    "-f",
    "lavfi",
    "-i",
    `color=white:s=${size}:r=25:d=3`,
    "-filter_complex",
    `[1]pad=${padding}:black[a];[0][a]hstack`,
    ...h264,
    "-metadata",
    `desc=${mark}`,
  ];
}

/** The test media that have a name, by the ffmpeg arguments that make them. */
const clips: Record<string, string[]> = {
  "film.mp4": film([...h264, ...aac, "-movflags", "+faststart"]),
  "film-sparse.mp4": film([...h264, ...sparseKeys, ...aac]),
  // No decoder takes the pictures early in its fifth second, and late in its seventh.
  "film-damaged.mp4": film([
    ...h264,
    ...aac,
    "-bsf:v",
    "noise=amount='if(between(n,101,112)+between(n,165,170),3,0)'",
    "-movflags",
    "+faststart",
  ]),
  "spoken.mp4": film([...h264, ...aac, "-movflags", "+faststart"], speakWords(10)),
  "film-vp9.mp4": film(["-c:v", "libvpx-vp9", "-cpu-used", "8", "-deadline", "realtime", ...aac]),
  "film-hevc.mp4": film([...hevc, ...aac, "-movflags", "+faststart"]),
  // Larger than what is asked for at once.
  "film-hevc-fragments.mp4": film([
    ...hevc,
    "-preset",
    "ultrafast",
    "-g",
    "1",
    "-crf",
    "1",
    ...aac,
    "-movflags",
    "+empty_moov",
    "-frag_duration",
    "1000000",
  ]),
  "film-hevc-10bit.mp4": film([
    ...hevc,
    "-pix_fmt",
    "yuv420p10le",
    "-profile:v",
    "main10",
    ...aac,
    "-movflags",
    "+faststart",
  ]),
  "film-mpeg2.ts": film(["-c:v", "mpeg2video", ...aac]),
  "film-mpeg4.mp4": film(["-c:v", "mpeg4", ...aac]),
  // Its sound begins three seconds before the first picture, and ends three after the last.
  "film-hevc-late.ts": film(
    [
      ...hevc,
      "-x265-params",
      "log-level=error:open-gop=0:repeat-headers=1",
      ...aac,
      "-bsf:v",
      "noise=drop='lt(n,75)'",
    ],
    toneOf(13),
  ),
  "see-through.flv": seeThrough("alphaVideo_1"),
  "see-through-small.flv": seeThrough("alphaVideo_2"),
  "film.h264": film(h264, ""),
  // Raw pictures, whose odd size stands in the name alone.
  "film_333x181_5.yuv": film(["-s", "333x181", "-r", "5", "-pix_fmt", "yuv420p"], ""),
  "film.ivf": film(["-c:v", "libaom-av1", "-cpu-used", "8", "-g", "25"], ""),
  "tone.m4a": ["-f", "lavfi", "-i", "sine=frequency=440:sample_rate=48000:duration=10", ...aac],
  "tone.mp3": ["-f", "lavfi", "-i", "sine=frequency=880:sample_rate=44100:duration=10"],
  "tone.flv": ["-f", "lavfi", "-i", "sine=sample_rate=48000:duration=180", "-c:a", "aac"],
  "speech.wav": [
    "-f",
    "lavfi",
    "-i",
    "flite=voice=rms:text='Hello and welcome. Today we cut a video\\, um\\, by deleting words from its text.'",
  ],
  "picture.png": ["-f", "lavfi", "-i", `testsrc=s=${FILM_SIZE}`, "-frames:v", "1"],
  "picture.jpg": ["-f", "lavfi", "-i", `testsrc2=s=${FILM_SIZE}`, "-frames:v", "1"],
  "moving.webp": ["-f", "lavfi", "-i", "testsrc=s=160x90:r=2:d=2", "-c:v", "libwebp_anim"],
  // Ten cells of 160 by 90, each with the number of its second.
  "thumbnails.jpg": ["-f", "lavfi", "-i", "testsrc=s=160x90:r=1:d=10,tile=10x1", "-frames:v", "1"],
};

/** Other clips in another wrapping, with their pictures and sound as they are. */
const wrappings: Record<string, [clip: string, ...options: string[]]> = {
  "film-fragments.mp4": ["film.mp4", "-movflags", "+frag_keyframe+empty_moov"],
  "film-silent.mp4": ["film.mp4", "-an", "-movflags", "+faststart"],
  "film-hevc-silent.mp4": ["film-hevc.mp4", "-an"],
  "film-hevc-pcm.mov": ["film-hevc.mp4", "-c:a", "pcm_s16le"],
  // Its sound ends after five seconds.
  "film-hevc-half-heard.mp4": ["film-hevc.mp4", "-bsf:a", "noise=drop='gt(n,233)'"],
  // Like a part of a live stream, it has nothing to show for twenty seconds.
  "film-late.mp4": ["film.mp4", "-output_ts_offset", "20"],
  "film.ts": ["film.mp4"],
  "film.flv": ["film.mp4"],
  "film.hevc": ["film-hevc.mp4", "-an"],
  "film-hevc.mkv": ["film-hevc.mp4"],
  "film-hevc-protected.mp4": [
    ...(["film-hevc.mp4", "-encryption_scheme", "cenc-aes-ctr"] as const),
    "-encryption_key",
    "0123456789abcdef".repeat(2),
    "-encryption_kid",
    "12".repeat(16),
  ],
};

/** A minute of the film at 4 Mbit/s, so that it comes in many requests. */
const reels: Record<string, string[]> = {
  "reel.mp4": ["-movflags", "+faststart"],
  "reel-late-index.mp4": [],
  "reel-fragments.mp4": ["-movflags", "+frag_keyframe+empty_moov"],
  "reel.flv": ["-flvflags", "add_keyframe_index"],
  "reel-unlisted.flv": [],
  /** Like the recording of a live stream, it doesn't say how long it is either, and its clock goes on. */
  "reel-recorded.flv": ["-flvflags", "no_duration_filesize", "-output_ts_offset", "600"],
  "reel.ts": [],
  /** Larger, at 3 Mbit/s. */
  "reel-720p.mp4": ["-movflags", "+faststart"],
  /** Small, at 1 Mbit/s: many of it can play at once. */
  "reel-small.mp4": ["-movflags", "+faststart"],
};

/** How the reels look that aren't like the others. */
const reelPictures: Record<string, { scale: string; rate: string[] }> = {
  "reel-720p.mp4": { scale: "scale=1280:720,", rate: ["-b:v", "3M", "-maxrate", "4M"] },
  "reel-small.mp4": { scale: "scale=256:144,", rate: ["-b:v", "900k", "-maxrate", "1M"] },
};

/** The path of a named clip, which is made on first use and kept. */
export async function makeClip(name: string): Promise<string> {
  if (name === "film-3h.mp4") return makeLongFilm();
  if (name === "reel-cut.mp4") return makeCutReel(name);
  const reel = Object.hasOwn(reels, name) ? reels[name] : undefined;
  if (reel) return makeReel(name, reel);
  const [clip, ...options] = Object.hasOwn(wrappings, name) ? (wrappings[name] ?? []) : [];
  if (clip) return makeMedia(name, ["-i", await makeClip(clip), "-c", "copy", ...options]);
  const args = Object.hasOwn(clips, name) ? clips[name] : undefined;
  if (!args) throw new Error(`No test clip is named "${name}".`);
  return makeMedia(name, args);
}

/**
 * The path of a file that ffmpeg makes with these arguments (its inputs and codecs, without the
 * output). It is kept in the cache folder for as long as the arguments stay the same.
 */
export async function makeMedia(name: string, ffmpegArguments: string[]): Promise<string> {
  const recipe = createHash("sha256").update(JSON.stringify(ffmpegArguments)).digest("hex");
  const folder = join(cacheFolder, recipe.slice(0, 12));
  const file = join(folder, name);
  return makeOnce(file, async () => {
    const unfinished = join(folder, `${randomUUID()}-${name}`);
    try {
      await run("ffmpeg", [...quietly, ...oneThread, ...ffmpegArguments, ...oneThread, unfinished]);
      await rename(unfinished, file);
    } finally {
      await rm(unfinished, { force: true });
    }
  });
}

async function makeReel(name: string, wrapping: string[]): Promise<string> {
  const { scale = "", rate = ["-b:v", "4M", "-maxrate", "5M"] } = reelPictures[name] ?? {};
  // At this rate a faster preset looks no worse.
  const fast = [...h264, "-preset", "superfast", ...rate];
  const picture = ["-vf", `${scale}noise=c0s=40:c0f=t`, ...fast];
  const grainy = await makeMedia("grainy.mp4", [
    "-i",
    await makeClip("film.mp4"),
    ...picture,
    "-bufsize",
    "5M",
    "-c:a",
    "copy",
  ]);
  return makeMedia(name, ["-stream_loop", "5", "-i", grainy, "-c", "copy", ...wrapping]);
}

/** Three hours of the test film over one steady tone, put together without encoding them. */
async function makeLongFilm(): Promise<string> {
  const film = await makeClip("film-silent.mp4");
  // 75 packets hold 704 whole waves, so that the tone goes on unbroken where they repeat.
  const waves = await makeMedia("waves.aac", [
    "-f",
    "lavfi",
    "-i",
    "sine=frequency=440:sample_rate=48000:duration=4",
    "-c:a",
    "aac",
    "-b:a",
    "32k",
    "-bsf:a",
    "noise=drop=not(between(n\\,75\\,149))",
  ]);
  const repeat = (times: number, file: string) => ["-stream_loop", String(times - 1), "-i", file];
  const tone = await makeMedia("tone-3h.aac", [...repeat(6750, waves), "-c", "copy"]);
  const tracks = ["-map", "0:v", "-map", "1:a", "-c", "copy", "-movflags", "+faststart"];
  return makeMedia("film-3h.mp4", [...repeat(1080, film), "-i", tone, ...tracks]);
}

/** The reel as a phone leaves it that has cut it: an edit list ends it after five seconds and a half. */
async function makeCutReel(name: string): Promise<string> {
  const reel = await makeClip("reel.mp4");
  const file = join(dirname(reel), name);
  return makeOnce(file, async () => {
    const film = await readFile(reel);
    // Behind the name: version and flags, the number of entries, and how long the first one is shown.
    for (let at = film.indexOf("elst"); at > 0; at = film.indexOf("elst", at + 1))
      film.writeUInt32BE(5500, at + 12);
    const unfinished = `${file}.${randomUUID()}`;
    await writeFile(unfinished, film);
    await rename(unfinished, file);
  });
}
