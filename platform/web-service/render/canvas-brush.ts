import type { Canvas, SKRSContext2D } from "@napi-rs/canvas";
import type { Color, Placement, Size } from "#draft";
import type {
  Brush,
  DrawingOptions,
  MeasuredText,
  TextContext,
  Textures,
} from "#platform/render-engine/drawing";
import { createCanvas, createImageData } from "../media/canvas.ts";
import { blur } from "./blur.ts";
import type { DecodedPicture } from "./pixels.ts";

/** A canvas that is drawn on others, where it counts as a picture of this size. */
interface Sheet extends Size {
  canvas: Canvas;
  context: SKRSContext2D;
}

interface HeldSheet extends Sheet {
  /** Stands for what was drawn on it last. */
  content: unknown;
  isUsed: boolean;
}

/** Draws frames on a canvas in memory. */
export class CanvasBrush implements Brush<Sheet> {
  private readonly canvas: Canvas;
  private frame: Size;
  private context: SKRSContext2D;

  constructor(frame: Size) {
    this.frame = frame;
    this.canvas = createCanvas(frame.width, frame.height);
    this.context = this.canvas.getContext("2d");
  }

  /** The frame as it is now: four bytes a pixel. */
  read(): Buffer {
    return this.canvas.data();
  }

  begin(frame: Size): void {
    this.frame = frame;
    this.context = this.canvas.getContext("2d");
  }

  fill({ red = 0, green = 0, blue = 0, alpha = 1 }: Color): void {
    const { context } = this;
    const { width, height } = context.canvas;
    context.globalCompositeOperation = "copy";
    context.fillStyle = `rgb(${red * 255} ${green * 255} ${blue * 255} / ${alpha})`;
    context.fillRect(0, 0, width, height);
    context.globalCompositeOperation = "source-over";
  }

  draw(sheet: Sheet, placement: Placement, { opacity = 1, tiles }: DrawingOptions = {}): void {
    const { context, frame } = this;
    const { centerX, centerY, width, height, rotate } = placement;
    context.save();
    context.globalAlpha = opacity;
    // Averages the pixels of a picture that is made much smaller.
    context.imageSmoothingQuality = "medium";
    context.scale(context.canvas.width / frame.width, context.canvas.height / frame.height);
    context.translate(centerX, centerY);
    context.rotate((rotate * Math.PI) / 180);
    context.scale(Math.sign(width), Math.sign(height));
    const [across, down] = [Math.abs(width), Math.abs(height)];
    if (tiles) this.drawTiles(sheet, { width: across, height: down }, tiles);
    else context.drawImage(sheet.canvas, -across / 2, -down / 2, across, down);
    context.restore();
  }

  drawOverFrame(sheet: Sheet, options?: DrawingOptions): void {
    const { width, height } = this.frame;
    this.draw(
      sheet,
      { centerX: width / 2, centerY: height / 2, width, height, rotate: 0 },
      options,
    );
  }

  drawBlurred(sheet: Sheet, direction: "across" | "down", deviation: number): void {
    const { width, height } = sheet.canvas;
    const { data } = sheet.context.getImageData(0, 0, width, height);
    const blurred = blur({ width, height, data }, direction, deviation);
    this.context.putImageData(createImageData(blurred, width, height), 0, 0);
  }

  drawOnto(sheet: Sheet, draw: () => void): void {
    const outer = this.context;
    this.context = sheet.context;
    this.fill({ alpha: 0 });
    draw();
    this.context = outer;
  }

  destroy(): void {}

  /** Fills an area around the middle. A pattern has no seams, as single pictures side by side have. */
  private drawTiles({ canvas }: Sheet, area: Size, tiles: Size): void {
    const { context } = this;
    context.scale(
      area.width / tiles.width / canvas.width,
      area.height / tiles.height / canvas.height,
    );
    context.translate(-canvas.width / 2, -canvas.height / 2);
    const pattern = context.createPattern(canvas, "repeat");
    if (pattern) context.fillStyle = pattern;
    const [width, height] = [tiles.width * canvas.width, tiles.height * canvas.height];
    context.fillRect((canvas.width - width) / 2, (canvas.height - height) / 2, width, height);
  }
}

/** The pictures and texts of a frame, each on a canvas of its own. */
export class Sheets implements Textures<DecodedPicture, Sheet> {
  private readonly held = new Map<string, HeldSheet>();

  ofPicture(id: string, picture: DecodedPicture): Sheet {
    const { pixels } = picture;
    return this.get(`picture ${id}`, picture, pixels, ({ canvas, context }) => {
      resize(canvas, pixels);
      context.putImageData(createImageData(pixels.data, pixels.width, pixels.height), 0, 0);
    });
  }

  ofText(id: string, text: MeasuredText, paint: (context: TextContext) => void): Sheet {
    return this.get(`text ${id}`, text.size, text.key, ({ context }) => paint(context));
  }

  surface(name: string, size: Size): Sheet {
    return this.get(`surface ${name}`, size, `${size.width}x${size.height}`, ({ canvas }) =>
      resize(canvas, size),
    );
  }

  endFrame(): void {
    for (const [name, sheet] of this.held) {
      if (!sheet.isUsed) this.held.delete(name);
      sheet.isUsed = false;
    }
  }

  destroy(): void {
    this.held.clear();
  }

  private get(name: string, size: Size, content: unknown, paint: (sheet: Sheet) => void): Sheet {
    const sheet = this.held.get(name) ?? createSheet();
    this.held.set(name, sheet);
    if (!sheet.isUsed && sheet.content !== content) {
      sheet.width = size.width;
      sheet.height = size.height;
      paint(sheet);
      sheet.content = content;
    }
    sheet.isUsed = true;
    return sheet;
  }
}

function createSheet(): HeldSheet {
  const canvas = createCanvas(1, 1);
  const context = canvas.getContext("2d");
  return { width: 1, height: 1, canvas, context, content: undefined, isUsed: false };
}

function resize(canvas: Canvas, { width, height }: Size): void {
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
}
