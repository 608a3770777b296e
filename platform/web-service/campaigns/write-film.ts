import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Canvas } from "@napi-rs/canvas";
import type { Size } from "#draft";
import { runProgram } from "../jobs/start-program.ts";
import { createCanvas } from "../media/canvas.ts";
import { wordsToWrite } from "../pictures/quotations.ts";
import { writeText } from "../pictures/write-text.ts";
import type { Season } from "./seasons.ts";

/** In seconds. */
const FILM_LENGTH = 5;
const FRAME_RATE = 25;
/** How far the ornaments rise, in parts of the film's height. */
const RISE = 0.4;

const film = [
  "-t",
  String(FILM_LENGTH),
  "-r",
  String(FRAME_RATE),
  "-c:v",
  "libx264",
  "-preset",
  "veryfast",
  "-crf",
  "20",
  "-pix_fmt",
  "yuv420p",
  "-movflags",
  "+faststart",
];
const picture = ["-frames:v", "1", "-q:v", "3"];

/**
 * Films the words of a prompt in front of the colours of a season, in which ornaments rise.
 * @param path ends in ".mp4", or in ".jpg" for the first picture alone
 */
export async function writeCampaignFilm(
  path: string,
  season: Season,
  prompt: string,
  frame: Size,
  signal: AbortSignal,
): Promise<void> {
  const folder = await mkdtemp(`${path}-`);
  const still = async (name: string, canvas: Canvas) => {
    const file = join(folder, name);
    await writeFile(file, await canvas.encode("png"));
    return ["-i", file];
  };
  try {
    const { width, height } = frame;
    const colours = season.colours.map((colour, index) => `c${index}=${colour.replace("#", "0x")}`);
    // Drawn small, which no one sees in colours that flow into each other.
    const [across, down] = [Math.round(width / 4), Math.round(height / 4)];
    const ground =
      `gradients=s=${across}x${down}:r=${FRAME_RATE}:n=${colours.length}:` +
      `x0=0:y0=0:x1=${across}:y1=${down}:speed=0.012:${colours.join(":")},` +
      `scale=${width}:${height}`;
    const repeat = `loop=-1:1,setpts=N/${FRAME_RATE}/TB`;
    const rise = `y='-${Math.round(height * RISE)}*t/${FILM_LENGTH}'`;
    await runProgram(
      "ffmpeg",
      [
        "-v",
        "error",
        "-f",
        "lavfi",
        "-i",
        ground,
        ...(await still("ornaments.png", paintOrnaments(season, frame))),
        ...(await still("text.png", paintText(wordsToWrite(prompt), frame))),
        "-filter_complex",
        `[1]format=yuva420p,${repeat}[ornaments];` +
          `[2]format=yuva420p,${repeat}[text];` +
          `[0][ornaments]overlay=x=0:${rise}[season];[season][text]overlay[film]`,
        "-map",
        "[film]",
        ...(path.endsWith(".jpg") ? picture : film),
        path,
      ],
      signal,
    );
  } finally {
    await rm(folder, { recursive: true });
  }
}

/** Scattered evenly, the small ones pale, as if they were far away. */
function paintOrnaments({ ornament }: Season, { width, height }: Size): Canvas {
  const canvas = createCanvas(width, Math.round(height * (1 + RISE)));
  const context = canvas.getContext("2d");
  const count = 26;
  for (let index = 0; index < count; index++) {
    const nearness = index / count;
    context.globalAlpha = 0.25 + 0.55 * nearness;
    const x = ((index * 0.7549) % 1) * width;
    const y = ((index * 0.5698 + 0.1) % 1) * canvas.height;
    ornament(context, x, y, height * (0.05 + 0.1 * nearness));
  }
  return canvas;
}

function paintText(text: string, { width, height }: Size): Canvas {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext("2d");
  const veil = context.createRadialGradient(
    ...([width / 2, height / 2, 0] as const),
    ...([width / 2, height / 2, width * 0.6] as const),
  );
  veil.addColorStop(0, "rgb(0 0 0 / 0.5)");
  veil.addColorStop(1, "rgb(0 0 0 / 0)");
  context.fillStyle = veil;
  context.fillRect(0, 0, width, height);
  context.fillStyle = "white";
  context.shadowColor = "rgb(0 0 0 / 0.6)";
  context.shadowBlur = height * 0.015;
  const box = { x: width * 0.12, y: height * 0.16, width: width * 0.76, height: height * 0.68 };
  writeText(context, text, box, "center");
  return canvas;
}
