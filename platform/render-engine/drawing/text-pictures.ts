import {
  layoutText,
  lineSettingsOf,
  type Size,
  type TextInfoModel,
  type TextLayout,
  textLineHeight,
  textPixel,
} from "#draft";
import type { TextAsset } from "../scene/scene.ts";

/** The part of a 2D canvas that texts are measured and painted with. */
export interface TextContext
  extends Pick<
    OffscreenCanvasRenderingContext2D,
    | "direction"
    | "fillRect"
    | "fillText"
    | "font"
    | "letterSpacing"
    | "lineJoin"
    | "lineWidth"
    | "measureText"
    | "scale"
    | "shadowBlur"
    | "shadowColor"
    | "shadowOffsetX"
    | "shadowOffsetY"
    | "strokeRect"
    | "strokeText"
    | "textAlign"
    | "textBaseline"
  > {
  readonly canvas: Size;
  fillStyle: unknown;
  strokeStyle: unknown;
}

export interface TextFonts {
  /** Changes whenever a text may look different with the fonts there are now. */
  readonly version: number;
  /** The font families to draw a text with, for an id that may be unknown. */
  familyOf(fontId: string | undefined, isBold: boolean | undefined, text?: string): string;
}

/** A text measured in a frame, with all that its picture depends on. */
export interface MeasuredText {
  layout: TextLayout;
  /** Size of the picture in the frame, with the margin. */
  size: Size;
  /** Pixels around the box for what reaches beyond it: tails of letters, outline and glow. */
  margin: number;
  /** Size of those in which the draft counts outline, glow and letter spacing. */
  pixel: number;
  /** The same for pictures that look the same. */
  key: string;
}

interface Measurement {
  text: MeasuredText;
  frame: Size;
  fontVersion: number;
}

/** A text far larger than the frame is painted smaller, so that its texture can be made. */
const LARGEST_PICTURE = 4096;
const LEFT = { align: "left", at: 0 } as const;
/** By `alignType`, with the part of the box's width that lines are aligned to; any other value is left. */
const ALIGNMENTS = [LEFT, { align: "center", at: 0.5 }, { align: "right", at: 1 }] as const;

/** In parts of the line's height: how thick, and where it begins below the middle. */
const UNDERLINE = { width: 1 / 15, place: 1 / 2 - 1 / 30 };

/** Measures texts and paints their pictures. */
export class TextPictures {
  private ruler: TextContext | undefined;
  private readonly measured = new WeakMap<TextAsset, Measurement>();

  /** @param createRuler gives a canvas to measure with, when the first text needs one */
  constructor(
    private readonly fonts: TextFonts,
    private readonly createRuler: () => TextContext,
  ) {}

  measure(asset: TextAsset, frame: Size): MeasuredText {
    const known = this.measured.get(asset);
    const fontVersion = this.fonts.version;
    if (
      known?.fontVersion === fontVersion &&
      known.frame.width === frame.width &&
      known.frame.height === frame.height
    ) {
      return known.text;
    }
    const { text: info } = asset;
    const pixel = textPixel(frame);
    const lineHeight = textLineHeight(frame, asset.transform);
    this.ruler ??= this.createRuler();
    const { ruler } = this;
    ruler.font = this.fontOf(info, lineHeight);
    ruler.letterSpacing = letterSpacingOf(info, pixel);
    const measure = (text: string) => ruler.measureText(text).width;
    const lineSettings = lineSettingsOf(info, frame);
    const layout = layoutText(info.text ?? "", frame, lineHeight, measure, lineSettings);
    const { stroke, glow } = effectsOf(info, pixel);
    const margin = Math.ceil(lineHeight * 0.4 + (stroke?.width ?? 0) + (glow?.reach ?? 0));
    const text = {
      layout,
      margin,
      pixel,
      size: {
        width: Math.ceil(layout.width) + 2 * margin,
        height: Math.ceil(layout.height) + 2 * margin,
      },
      key: JSON.stringify([info, lineHeight, frame.width, pixel, fontVersion]),
    };
    this.measured.set(asset, { text, frame, fontVersion });
    return text;
  }

  /** Paints a measured text on a canvas of its own, which takes the size of the text. */
  paint(context: TextContext, { text: info }: TextAsset, text: MeasuredText): void {
    const { layout, margin, pixel, size } = text;
    const { lineHeight, lineDistance, lines } = layout;
    const scale = Math.min(1, LARGEST_PICTURE / Math.max(size.width, size.height));
    // Setting the size also empties the canvas and resets what was set on its context.
    context.canvas.width = Math.ceil(size.width * scale);
    context.canvas.height = Math.ceil(size.height * scale);
    context.scale(scale, scale);
    context.font = this.fontOf(info, lineHeight);
    context.letterSpacing = letterSpacingOf(info, pixel);
    context.textBaseline = "middle";
    const { align, at } = ALIGNMENTS[info.alignType ?? 0] ?? LEFT;
    context.textAlign = align;
    context.direction = directionOf(info.text);
    context.lineJoin = "round";
    const x = margin + layout.width * at;
    const drawLines = (way: "stroke" | "fill") => {
      for (const [index, line] of lines.entries()) {
        const middle = margin + (index + 0.5) * lineDistance;
        context[`${way}Text`](line, x, middle);
        if (!info.underline) continue;
        const { width } = context.measureText(line);
        const left = margin + (layout.width - width) * at;
        context[`${way}Rect`](
          left,
          middle + lineHeight * UNDERLINE.place,
          width,
          lineHeight * UNDERLINE.width,
        );
      }
    };

    const { stroke, glow } = effectsOf(info, pixel);
    if (glow) {
      context.shadowColor = glow.color;
      context.shadowBlur = glow.blur;
      context.shadowOffsetX = glow.x;
      context.shadowOffsetY = glow.y;
    }
    if (stroke) {
      context.strokeStyle = stroke.color;
      context.lineWidth = stroke.width;
      drawLines("stroke");
      context.shadowColor = "transparent";
    }
    context.fillStyle = cssColour(info.textColor ?? 0xffffff, info.textColorAlpha);
    drawLines("fill");
  }

  private fontOf({ italic, thickness, fontId, text }: TextInfoModel, size: number): string {
    const style = [italic && "italic", thickness && "bold"].filter(Boolean).join(" ");
    return `${style} ${size}px ${this.fonts.familyOf(fontId, thickness, text)}`;
  }
}

function letterSpacingOf({ letterSpace = 0 }: TextInfoModel, pixel: number): string {
  return `${letterSpace * pixel}px`;
}

/** Outline and glow in the frame's pixels, whatever the size of the text. */
function effectsOf({ stroke: [stroke] = [], ...info }: TextInfoModel, pixel: number) {
  const { shadowIntensity = 0, shadowColor = 0, shadowAlpha, shadowShift } = info;
  const [blur, x, y] = [shadowIntensity, shadowShift?.x ?? 0, shadowShift?.y ?? 0].map(
    (length) => length * pixel,
  );
  return {
    stroke: stroke?.width
      ? { color: cssColour(stroke.color ?? 0), width: (stroke.width / 5) * pixel }
      : undefined,
    glow:
      shadowIntensity > 0 && shadowColor !== 0
        ? {
            color: cssColour(shadowColor, shadowAlpha),
            blur,
            x,
            y,
            reach: blur * 1.5 + Math.max(Math.abs(x), Math.abs(y)),
          }
        : undefined,
  };
}

/** The letters of Hebrew, Arabic and their neighbours. */
const RIGHT_TO_LEFT =
  /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u;

/** The first letter decides, as it does in a web page: full stops and brackets follow it. */
export function directionOf(text = ""): CanvasDirection {
  const [letter = ""] = /\p{L}/u.exec(text) ?? [];
  return RIGHT_TO_LEFT.test(letter) ? "rtl" : "ltr";
}

/** A colour of the draft, 0xRRGGBB, with an opacity in percent. */
function cssColour(colour: number, opacity = 100): string {
  const part = (shift: number) => (colour >> shift) & 0xff;
  return `rgb(${part(16)} ${part(8)} ${part(0)} / ${opacity}%)`;
}
