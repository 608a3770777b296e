import type { Canvas, SKRSContext2D } from "@napi-rs/canvas";
import { createCanvas, createPath } from "../media/canvas.ts";

type Product = "perfume" | "mug" | "handbag" | "earring" | "shirt";
type Model = "portrait" | "figure";

/** Draws a shape out of SVG path data, its colours from left to right. */
type Fill = (path: string, ...colours: string[]) => void;
type Painter = (fill: Fill, context: SKRSContext2D) => void;

/** Products are painted on 100 by 100 units, models on 100 by 125. */
const UNITS = 100;
const WIDTH = 1000;

const skin = ["#e9b48f", "#f6cfae", "#e3a881"] as const;
const hair = ["#3a2620", "#5b3c2e", "#2c1c18"] as const;

/** Things to try the tools with, each on a plain ground. */
const products: Record<Product, Painter> = {
  perfume(fill) {
    fill("M45 20h10v10h-10z", "#b98b3e", "#f3d995", "#a87a32");
    fill("M41 13h18v10h-18z", "#2a2a33", "#5c5c6b", "#1f1f27");
    fill("M33 30h34q5 0 5 6v46q0 6-6 6h-32q-6 0-6-6v-46q0-6 5-6z", "#d66a86", "#f5b3c2", "#b94c6a");
    fill("M36 50h28v22h-28z", "#fff4ee");
    fill("M41 56h18v2h-18zM44 62h12v1.5h-12z", "#a8415c");
  },
  mug(fill, context) {
    context.strokeStyle = "#1c6f78";
    context.lineWidth = 6;
    context.stroke(createPath("M67 42q19-2 18 14t-20 15"));
    fill("M25 30h44l-3 48q0 6-6 6h-26q-6 0-6-6z", "#1d7d88", "#43b3bd", "#165a63");
    fill("M25 30a22 5 0 0 1 44 0a22 5 0 0 1 -44 0z", "#8fd6dc", "#4aa5ae");
    fill("M29 30.6a18 3.4 0 0 1 36 0a18 3.4 0 0 1 -36 0z", "#54301d", "#7a4a2f");
    fill("M47 70l-8-9q-3-6 3-7 4 0 5 4 1-4 5-4 6 1 3 7z", "#f4ece2");
  },
  handbag(fill, context) {
    context.strokeStyle = "#7d3217";
    context.lineWidth = 3.4;
    context.stroke(createPath("M35 46q0-30 15-30t15 30"));
    fill("M24 42h52l7 40q1 6-6 6h-54q-7 0-6-6z", "#a8481f", "#d9753f", "#8c3715");
    fill("M24 42h52l2 14q-28 16-56 0z", "#8f3b19", "#bf5f30", "#7a2f12");
    fill("M46 60h8v9h-8z", "#f0cf7a", "#c59a3c");
  },
  earring(fill, context) {
    context.strokeStyle = "#c9972f";
    context.lineWidth = 1.6;
    context.stroke(createPath("M50 26v-10q0-5-5-4"));
    fill("M50 24l5 6-5 6-5-6z", "#f6da86", "#c9972f");
    fill("M50 36q20 26 14 38-4 10-14 10t-14-10q-6-12 14-38z", "#0e7a58", "#3fd1a0", "#0a5a41");
    fill("M44 58q4-8 6-12 0 10-4 18-4 2-2-6z", "#b8f5df");
  },
  shirt(fill) {
    const cloth = "M36 18q14 10 28 0l20 9 8 22-13 5-4-8v42h-50v-42l-4 8-13-5 8-22z";
    fill(cloth, "#2f5fb3", "#4f86de", "#264e96");
    fill("M36 18q14 10 28 0l-3-1q-11 7-22 0z", "#1d3f7c");
    fill("M50 46l4 9 9 1-7 6 2 9-8-5-8 5 2-9-7-6 9-1z", "#ffd75e");
  },
};

const models: Record<Model, Painter> = {
  /** A head with both ears free. */
  portrait(fill) {
    fill("M20 125q2-24 22-28l8-4 8 4q20 4 22 28z", "#6d7fa8", "#8fa2cc", "#5c6d95");
    fill("M42 78h16v18q-8 8-16 0z", "#d99d76", "#eab993", "#cf936c");
    fill("M27 50q-4-36 23-36t23 36l-4 8h-38z", ...hair);
    fill("M28 52q-6-2-5 5t7 8zM72 52q6-2 5 5t-7 8z", ...skin);
    fill("M29 48q0-24 21-24t21 24q1 22-9 32-12 10-24 0-10-10-9-32z", ...skin);
    fill("M29 48q-1-26 21-26t21 26q-8-2-12-14-10 10-30 14z", ...hair);
    fill("M38 53a3 2 0 0 1 6 0a3 2 0 0 1 -6 0zM56 53a3 2 0 0 1 6 0a3 2 0 0 1 -6 0z", "#33251f");
    fill("M37 47q4-3 8-1v1.4q-4-1-8 1zM63 47q-4-3-8-1v1.4q4-1 8 1z", "#4a3027");
    fill("M49 56l-2 9q3 2 6 0l-1.4-1-2 .4z", "#d99d76");
    fill("M43 72q7-3 14 0-7 6-14 0z", "#c2554f");
  },
  /** From head to knees. */
  figure(fill) {
    fill("M40 16q-2-12 10-12t10 12q2 10 1 16h-22q-1-6 1-16z", ...hair);
    fill("M46 22h8v10h-8z", "#d99d76", "#eab993");
    fill("M42 15q0-8 8-8t8 8q0 13-8 13t-8-13z", ...skin);
    fill("M42 15q0-9 8-9t8 9q-5 0-7-5-3 4-9 5z", ...hair);
    fill(
      "M33 36q2-5 12-6 5 4 10 0 10 1 12 6l5 36-6 1-5-24v26h-22v-26l-5 24-6-1z",
      "#efe9df",
      "#ffffff",
      "#d9d0c2",
    );
    fill("M28 72l6 1-1 7q-5 1-5-3zM72 72l-6 1 1 7q5 1 5-3z", ...skin);
    fill("M39 73h22l3 52h-11l-3-36-3 36h-11z", "#3c4a66", "#55678c", "#303b54");
  },
};

/** A thing on a plain ground. */
export const paintProduct = (name: Product): Canvas =>
  paint(products[name], WIDTH, ["#f6f3ee", "#e4ded4"]);

/** Somebody in front of a plain wall. */
export const paintModel = (name: Model): Canvas =>
  paint(models[name], WIDTH * 1.25, ["#dfe5ea", "#c3ced8"]);

/** White circles on black, each by its centre and radius in the units of a model. */
export function paintMask(circles: readonly [x: number, y: number, radius: number][]): Canvas {
  return paint(
    (_, context) => {
      context.fillStyle = "white";
      for (const [x, y, radius] of circles) {
        context.beginPath();
        context.arc(x, y, radius, 0, 2 * Math.PI);
        context.fill();
      }
    },
    WIDTH * 1.25,
    ["black", "black"],
  );
}

function paint(painter: Painter, height: number, [above, below]: [string, string]): Canvas {
  const canvas = createCanvas(WIDTH, height);
  const context = canvas.getContext("2d");
  const ground = context.createLinearGradient(0, 0, 0, height);
  ground.addColorStop(0, above);
  ground.addColorStop(1, below);
  context.fillStyle = ground;
  context.fillRect(0, 0, WIDTH, height);
  context.scale(WIDTH / UNITS, WIDTH / UNITS);
  context.lineCap = "round";
  painter((data, ...colours) => {
    const path = createPath(data);
    const [left, , right] = path.computeTightBounds();
    const shades = context.createLinearGradient(left, 0, right, 0);
    for (const [index, colour] of colours.entries()) {
      shades.addColorStop(index / Math.max(1, colours.length - 1), colour);
    }
    context.fillStyle = shades;
    context.fill(path);
  }, context);
  return canvas;
}
