import type { Canvas, Image, SKRSContext2D } from "@napi-rs/canvas";
import type { Size } from "#draft";
import { createCanvas } from "../media/canvas.ts";
import type { Box, CutOut } from "./cut-out.ts";

/** Sizes of composed pictures, by their ratios. */
export const frames = {
  "1:1": { width: 1600, height: 1600 },
  "16:9": { width: 1920, height: 1080 },
  "9:16": { width: 1080, height: 1920 },
} satisfies Record<string, Size>;

/** Where a product stands in a picture, in parts of its sides. */
const onTheGround: Box = { x: 0.16, y: 0.24, width: 0.68, height: 0.64 };
/** The same for a thing that its own picture cuts off below, as it does most people. */
const atTheLowerEdge: Box = { ...onTheGround, height: 1 - onTheGround.y };
/** Where a figure wears clothes or carries a bag, in parts of the figure's own box. */
const onTheBody: Box = { x: 0.08, y: 0.26, width: 0.84, height: 0.36 };
/** The same where the picture ends at the chest or the waist: the face fills more of it. */
const onTheChest: Box = { x: 0.08, y: 0.56, width: 0.84, height: 0.44 };
/** Who is seen down to the knees is so many times as high as wide. */
const SLENDER = 1.6;

/** Stands a product on the ground of another picture. */
export function composeBackground(product: CutOut, background: Image | Canvas, frame: Size) {
  const { canvas, context } = open(frame);
  cover(context, background, frame);
  const isCutOff = isCutOffBelow(product);
  const room = within(whole(frame), isCutOff ? atTheLowerEdge : onTheGround);
  const placed = fitInto(product.box, room, 1);
  if (!isCutOff) drawFoot(context, placed);
  draw(context, product, placed);
  return canvas;
}

/**
 * A picture that ends with its thing on all sides was cropped to it, and cuts nothing off. Hair at the upper edge
 * alone is no such sign.
 */
function isCutOffBelow({ picture, box }: CutOut): boolean {
  const isCropped = box.y < 1 && box.width > picture.width - 1;
  return !isCropped && box.y + box.height > picture.height - 1;
}

/** Puts a product into each of the painted areas of a model's picture, which keeps its size. */
export function composeInAreas(product: CutOut, model: Image, areas: readonly Box[]): Canvas {
  const { canvas, context } = open(model);
  context.drawImage(model, 0, 0);
  for (const area of areas) {
    drawWorn(context, product, fitInto(product.box, within(whole(model), area), 0.5));
  }
  return canvas;
}

/** Puts a product on the figure that a model's picture shows. */
export function composeOnFigure(
  product: CutOut,
  model: Image | Canvas,
  figure: Box,
  frame: Size = model,
): Canvas {
  const { canvas: worn, context: wornContext } = open(model);
  wornContext.drawImage(model, 0, 0);
  const isCutOff = figure.y + figure.height > model.height - 1;
  const place = isCutOff && figure.height < SLENDER * figure.width ? onTheChest : onTheBody;
  drawWorn(wornContext, product, fitInto(product.box, within(figure, place), 0.5));

  // The whole model stays in sight: where the picture doesn't reach, its own colours go on.
  const { canvas, context } = open(frame);
  context.filter = `blur(${Math.round(frame.width / 12)}px)`;
  cover(context, worn, frame, 1.15);
  context.filter = "none";
  const { x, y, width, height } = fitInto(worn, whole(frame), 0.5);
  context.drawImage(worn, x, y, width, height);
  return canvas;
}

/** An empty sheet of paper, which shows where a picture is see-through. */
function open({ width, height }: Size) {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext("2d");
  context.fillStyle = "white";
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = "high";
  return { canvas, context };
}

/** Fills a frame with the middle of a picture. */
export function cover(context: SKRSContext2D, picture: Image | Canvas, frame: Size, scale = 1) {
  const size = scale * Math.max(frame.width / picture.width, frame.height / picture.height);
  const [width, height] = [picture.width * size, picture.height * size];
  context.drawImage(picture, (frame.width - width) / 2, (frame.height - height) / 2, width, height);
}

const whole = ({ width, height }: Size): Box => ({ x: 0, y: 0, width, height });

/** A part of a box, which is given in parts of the box's sides. */
function within(box: Box, part: Box): Box {
  return {
    x: box.x + part.x * box.width,
    y: box.y + part.y * box.height,
    width: part.width * box.width,
    height: part.height * box.height,
  };
}

/** The largest place for a thing in a box. `rest` is the part of the free height above it. */
export function fitInto(thing: Size, box: Box, rest: number): Box {
  const scale = Math.min(box.width / thing.width, box.height / thing.height);
  const [width, height] = [thing.width * scale, thing.height * scale];
  return {
    x: box.x + (box.width - width) / 2,
    y: box.y + (box.height - height) * rest,
    width,
    height,
  };
}

export function draw(context: SKRSContext2D, { picture, box }: CutOut, place: Box): void {
  context.drawImage(
    picture,
    ...([box.x, box.y, box.width, box.height] as const),
    ...([place.x, place.y, place.width, place.height] as const),
  );
}

/** The shadow where a thing touches the ground. */
function drawFoot(context: SKRSContext2D, { x, y, width, height }: Box): void {
  context.save();
  for (const [spread, opacity] of [
    [0.09, 0.28],
    [0.025, 0.4],
  ] as const) {
    context.filter = `blur(${Math.max(1, Math.round(width * spread * 0.5))}px)`;
    context.fillStyle = `rgb(0 0 0 / ${opacity})`;
    context.beginPath();
    context.ellipse(x + width / 2, y + height, width * 0.47, width * spread, 0, 0, 2 * Math.PI);
    context.fill();
  }
  context.restore();
}

/** A thing that lies close on what is behind it. */
function drawWorn(context: SKRSContext2D, product: CutOut, place: Box): void {
  context.save();
  context.shadowColor = "rgb(0 0 0 / 0.35)";
  context.shadowBlur = Math.max(2, place.width * 0.04);
  context.shadowOffsetY = place.height * 0.015;
  draw(context, product, place);
  context.restore();
}
