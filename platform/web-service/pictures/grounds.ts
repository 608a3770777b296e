import type { Canvas } from "@napi-rs/canvas";
import type { Size } from "#draft";
import { search } from "../materials/search.ts";
import { views } from "../materials/stock/landscapes.ts";
import { createCanvas } from "../media/canvas.ts";
import { digest } from "../records/digest.ts";

/** What a text may call a colour, in the languages of the application. */
const colourNames = [
  { hue: 0, words: ["red", "红", "vermelho"] },
  { hue: 25, words: ["orange", "橙", "laranja"] },
  { hue: 45, words: ["yellow", "gold", "黄", "金", "amarelo", "dourado"] },
  { hue: 135, words: ["green", "绿", "verde"] },
  { hue: 215, words: ["blue", "蓝", "azul"] },
  { hue: 275, words: ["purple", "violet", "紫", "roxo"] },
  { hue: 335, words: ["pink", "rose", "粉", "rosa"] },
];

/** The colour that a text names, or one that it keeps for itself. */
export function hueOf(text: string): number {
  const [named] = search(colourNames, text);
  return text && named ? named.item.hue : Number.parseInt(digest(text).slice(0, 6), 16) % 360;
}

/** A wall and a floor in one soft colour, lit from above. */
export function paintStudio(frame: Size, text: string): Canvas {
  const hue = hueOf(text);
  const canvas = createCanvas(frame.width, frame.height);
  const context = canvas.getContext("2d");
  const floor = frame.height * 0.72;
  const wall = context.createLinearGradient(0, 0, 0, frame.height);
  wall.addColorStop(0, `hsl(${hue} 34% 78%)`);
  wall.addColorStop(0.7, `hsl(${hue} 38% 88%)`);
  wall.addColorStop(0.76, `hsl(${hue} 30% 80%)`);
  wall.addColorStop(1, `hsl(${hue} 34% 90%)`);
  context.fillStyle = wall;
  context.fillRect(0, 0, frame.width, frame.height);
  const reach = Math.max(frame.width, frame.height) * 0.6;
  const light = context.createRadialGradient(
    frame.width / 2,
    floor,
    0,
    frame.width / 2,
    floor,
    reach,
  );
  light.addColorStop(0, "rgb(255 255 255 / 0.6)");
  light.addColorStop(1, "rgb(255 255 255 / 0)");
  context.fillStyle = light;
  context.fillRect(0, 0, frame.width, frame.height);
  return canvas;
}

/** The landscapes that a text speaks of, at its hour of the day first; none for most texts. */
export function paintLandscape(frame: Size, text: string, choice: number): Canvas | undefined {
  const found = search(views, text);
  const best = found.filter(({ similarity }) => similarity > 0.6 * (found[0]?.similarity ?? 0));
  const view = text ? best[choice % best.length]?.item : undefined;
  if (!view) return undefined;
  const canvas = createCanvas(frame.width, frame.height);
  for (const paint of view.layers) paint(canvas.getContext("2d"));
  return canvas;
}
