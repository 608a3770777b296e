import type { Canvas, SKRSContext2D } from "@napi-rs/canvas";
import type { Size } from "#draft";
import { draw, fitInto } from "./compose.ts";
import type { Box, CutOut } from "./cut-out.ts";
import { hueOf, paintLandscape, paintStudio } from "./grounds.ts";
import { wordsToWrite } from "./quotations.ts";
import { writeText } from "./write-text.ts";

interface Layout {
  /** In parts of the picture's sides. */
  text: Box;
  things: Box;
  align: "left" | "center";
  /** What lies between the ground and the text, so that it can be read. */
  veil: (context: SKRSContext2D, frame: Size, hue: number) => void;
}

/** One after another, so that the pictures of a task differ. */
const layouts: readonly Layout[] = [
  {
    text: { x: 0.08, y: 0.66, width: 0.84, height: 0.26 },
    things: { x: 0.12, y: 0.08, width: 0.76, height: 0.54 },
    align: "center",
    veil: (context, frame) => fade(context, frame, 0.35, 1),
  },
  {
    text: { x: 0.08, y: 0.07, width: 0.84, height: 0.26 },
    things: { x: 0.12, y: 0.38, width: 0.76, height: 0.54 },
    align: "center",
    veil: (context, frame) => fade(context, frame, 0.6, 0),
  },
  {
    text: { x: 0.08, y: 0.12, width: 0.36, height: 0.76 },
    things: { x: 0.5, y: 0.12, width: 0.44, height: 0.76 },
    align: "left",
    veil(context, { width, height }, hue) {
      context.fillStyle = `hsl(${hue} 45% 24% / 0.86)`;
      context.fillRect(0, 0, width * 0.47, height);
    },
  },
  {
    text: { x: 0.14, y: 0.62, width: 0.72, height: 0.22 },
    things: { x: 0.18, y: 0.12, width: 0.64, height: 0.46 },
    align: "center",
    veil(context, { width, height }, hue) {
      const edge = Math.min(width, height) * 0.06;
      context.fillStyle = `hsl(${hue} 40% 20% / 0.62)`;
      context.beginPath();
      context.roundRect(edge, edge, width - 2 * edge, height - 2 * edge, edge / 2);
      context.fill();
      context.strokeStyle = "rgb(255 255 255 / 0.8)";
      context.lineWidth = edge / 14;
      context.stroke();
    },
  },
];
/** Where the text stands alone. */
const wholeText: Box = { x: 0.1, y: 0.2, width: 0.8, height: 0.6 };

/** One of the pictures to a text, perhaps with things cut out of other pictures. */
export function paintPoster(
  prompt: string,
  things: readonly CutOut[],
  frame: Size,
  choice: number,
): Canvas {
  const layout = layouts[choice % layouts.length] ?? layouts[0];
  if (!layout) throw new Error("There is no layout");
  const hue = (hueOf(prompt) + 40 * choice) % 360;
  const canvas = paintLandscape(frame, prompt, choice) ?? paintStudio(frame, `${prompt}${choice}`);
  const context = canvas.getContext("2d");
  const inFrame = ({ x, y, width, height }: Box): Box => ({
    x: x * frame.width,
    width: width * frame.width,
    y: y * frame.height,
    height: height * frame.height,
  });
  layout.veil(context, frame, hue);
  drawThings(context, things, inFrame(layout.things));
  const isAlone = things.length === 0 && layout.align === "center";
  if (isAlone) {
    context.fillStyle = `hsl(${hue} 50% 20% / 0.32)`;
    context.fillRect(0, 0, frame.width, frame.height);
  }
  context.fillStyle = "white";
  context.shadowColor = "rgb(0 0 0 / 0.55)";
  context.shadowBlur = frame.height * 0.012;
  writeText(
    context,
    wordsToWrite(prompt),
    inFrame(isAlone ? wholeText : layout.text),
    layout.align,
  );
  return canvas;
}

/** Side by side, on one line. */
function drawThings(context: SKRSContext2D, things: readonly CutOut[], box: Box): void {
  context.save();
  context.shadowColor = "rgb(0 0 0 / 0.4)";
  context.shadowBlur = box.height * 0.05;
  context.shadowOffsetY = box.height * 0.02;
  const width = box.width / things.length;
  for (const [index, thing] of things.entries()) {
    const place = { ...box, x: box.x + index * width + width * 0.04, width: width * 0.92 };
    draw(context, thing, fitInto(thing.box, place, 1));
  }
  context.restore();
}

function fade(context: SKRSContext2D, { width, height }: Size, from: number, to: number): void {
  const veil = context.createLinearGradient(0, from * height, 0, to * height);
  veil.addColorStop(0, "rgb(0 0 0 / 0)");
  veil.addColorStop(1, "rgb(0 0 0 / 0.7)");
  context.fillStyle = veil;
  context.fillRect(0, 0, width, height);
}
