import {
  type BlurOptions,
  type PaddingAreaOptions,
  PaddingAreaOptionsType,
  POSITIONING_COVER,
  pictureSize,
  place,
  type Size,
} from "#draft";
import { type Brush, LARGEST_DEVIATION, type Textures } from "./brush.ts";

/** `positioningMethod` of a background picture that is repeated; any other value covers the frame. */
const REPEAT = 1;
/** Shorter side of the frame in which a repeated picture has its own size. */
const REFERENCE_SIDE = 720;
const BLUR_TYPE_NONE = 0;

interface BackgroundPictures<Texture> {
  /** The clip's own picture. */
  clip: () => Texture | undefined;
  /** The picture that the draft names for the background. */
  image: () => Texture | undefined;
}

/** Fills the part of the frame that the picture of a main-track clip leaves free. */
export class Background<Texture extends Size> {
  constructor(
    private readonly brush: Brush<Texture>,
    private readonly textures: Pick<Textures<never, Texture>, "surface">,
  ) {}

  draw(padding: PaddingAreaOptions, frame: Size, pictures: BackgroundPictures<Texture>): void {
    switch (padding.currentType) {
      case PaddingAreaOptionsType.COLOR: {
        const { red = 0, green = 0, blue = 0, alpha = 1 } = padding.color ?? {};
        this.brush.fill({ red: red * alpha, green: green * alpha, blue: blue * alpha });
        break;
      }
      case PaddingAreaOptionsType.IMAGE: {
        const { blurOptions, positioningMethod } = padding.image ?? {};
        this.cover(pictures.image(), frame, blurOptions, positioningMethod === REPEAT);
        break;
      }
      case PaddingAreaOptionsType.PATTERN:
        break; // There are no patterns: the frame stays black.
      default:
        this.cover(pictures.clip(), frame, padding.currentFrameBlurOptions);
    }
  }

  private cover(
    picture: Texture | undefined,
    frame: Size,
    { type, gaussianBlurRadius = 0 }: BlurOptions = {},
    isRepeated = false,
  ): void {
    if (!picture) return;
    const draw = () => {
      if (isRepeated) this.brush.drawOverFrame(picture, { tiles: tilesOf(picture, frame) });
      else this.brush.draw(picture, place(pictureSize(picture, frame, POSITIONING_COVER), frame));
    };
    const deviation = gaussianBlurRadius * Math.max(frame.width, frame.height);
    if (type !== BLUR_TYPE_NONE && deviation >= 0.5) this.drawBlurred(draw, frame, deviation);
    else draw();
  }

  /** Blurs a reduced copy, which looks the same and is much less work. */
  private drawBlurred(draw: () => void, frame: Size, deviation: number): void {
    const reduction = Math.max(1, deviation / LARGEST_DEVIATION);
    const size = {
      width: Math.ceil(frame.width / reduction),
      height: Math.ceil(frame.height / reduction),
    };
    const first = this.textures.surface("blur 1", size);
    const second = this.textures.surface("blur 2", size);
    const across = () => this.brush.drawBlurred(first, "across", deviation / reduction);
    const down = () => this.brush.drawBlurred(second, "down", deviation / reduction);
    this.brush.drawOnto(first, draw);
    this.brush.drawOnto(second, across);
    this.brush.drawOnto(first, down);
    this.brush.drawOverFrame(first);
  }
}

function tilesOf(picture: Size, frame: Size): Size {
  const scale = REFERENCE_SIDE / Math.min(frame.width, frame.height);
  return {
    width: (frame.width * scale) / picture.width,
    height: (frame.height * scale) / picture.height,
  };
}
