import type { Size } from "#draft";
import type { EngineGraphics, EngineNativeImage, PicturePlanes } from "#editor-kernel/contract";
import type { Textures } from "../drawing/brush.ts";
import type { MeasuredText, TextContext } from "../drawing/text-pictures.ts";
import { type Texture, TextureStore, uploadPicture } from "./textures.ts";

/** A film is reduced to half its size at most, which averages its pixels without leaving any out. */
const SMALLEST_DENSITY = 0.5;
/** With less to gain, films go to their texture directly. */
const LARGEST_DENSITY = 0.8;

/** Brings the pictures and texts of a frame into textures. */
export class FrameTextures implements Textures<EngineNativeImage, Texture> {
  private readonly textures: TextureStore;
  /** For reduced pictures. */
  private canvas: OffscreenCanvasRenderingContext2D | undefined;
  private textCanvas: OffscreenCanvasRenderingContext2D | undefined;

  constructor(
    private readonly gl: WebGL2RenderingContext,
    private readonly graphics: EngineGraphics,
  ) {
    this.textures = new TextureStore(gl);
  }

  /**
   * A film that is shown smaller than it is gets a reduced texture: without a graphics card, most of a
   * frame's time goes into moving its pixels.
   */
  ofPicture(id: string, picture: EngineNativeImage, shown: Size = picture): Texture {
    const { width, height, isVideoElement, source, planes } = picture;
    if (planes) return this.getFilm(id, planes);
    const density = isVideoElement ? densityFor(picture, shown) : 1;
    const content = isVideoElement ? undefined : source;
    return this.textures.get(id, { width, height, density }, content, () => {
      if (density === 1) picture.upload(this.graphics);
      else this.uploadReduced(picture, density);
    });
  }

  ofText(id: string, text: MeasuredText, paint: (context: TextContext) => void): Texture {
    return this.textures.get(`text ${id}`, { ...text.size, density: 1 }, text.key, () => {
      // Kept in memory, from where its picture is read each time.
      this.textCanvas ??= createCanvas({ willReadFrequently: true });
      paint(this.textCanvas);
      uploadPicture(this.gl, this.textCanvas.canvas);
    });
  }

  surface(name: string, { width, height }: Size): Texture {
    const { gl } = this;
    const size = `${width}x${height}`;
    return this.textures.get(`${name} ${size}`, { width, height, density: 1 }, size, () => {
      const { TEXTURE_2D, RGBA, UNSIGNED_BYTE } = gl;
      gl.texImage2D(TEXTURE_2D, 0, gl.RGBA8, width, height, 0, RGBA, UNSIGNED_BYTE, null);
    });
  }

  endFrame(): void {
    this.textures.freeUnused();
  }

  destroy(): void {
    this.textures.destroy();
  }

  private getFilm(id: string, planes: PicturePlanes): Texture {
    const [brightness, blue, red] = planes.layout;
    const small = { width: Math.ceil(planes.width / 2), height: Math.ceil(planes.height / 2) };
    const get = (name: string, { width, height }: Size, { offset, stride }: PlaneLayout) =>
      this.textures.get(`${name} of ${id}`, { width, height, density: 1 }, planes, () => {
        const { gl } = this;
        gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
        gl.pixelStorei(gl.UNPACK_ALIGNMENT, 1);
        gl.pixelStorei(gl.UNPACK_ROW_LENGTH, stride);
        const target = [gl.TEXTURE_2D, 0, gl.R8, width, height, 0] as const;
        gl.texImage2D(...target, gl.RED, gl.UNSIGNED_BYTE, planes.bytes, offset);
        gl.pixelStorei(gl.UNPACK_ROW_LENGTH, 0);
      });
    const colours = {
      blue: get("blue", small, blue).texture,
      red: get("red", small, red).texture,
      toRgb: toRgb(planes),
    };
    return { ...get("brightness", planes, brightness), colours };
  }

  private uploadReduced({ source, width, height }: EngineNativeImage, density: number): void {
    this.canvas ??= createCanvas();
    const { canvas } = this.canvas;
    const size = { width: Math.round(width * density), height: Math.round(height * density) };
    if (canvas.width !== size.width || canvas.height !== size.height) Object.assign(canvas, size);
    this.canvas.globalCompositeOperation = "copy";
    this.canvas.drawImage(source, 0, 0, size.width, size.height);
    uploadPicture(this.gl, canvas);
  }
}

export function createCanvas(
  settings?: CanvasRenderingContext2DSettings,
): OffscreenCanvasRenderingContext2D {
  const context = new OffscreenCanvas(1, 1).getContext("2d", settings);
  if (!context) throw new Error("The browser offers no canvas");
  return context;
}

function densityFor(picture: Size, shown: Size): number {
  const density = Math.max(
    SMALLEST_DENSITY,
    Math.abs(shown.width / picture.width),
    Math.abs(shown.height / picture.height),
  );
  return density < LARGEST_DENSITY ? density : 1;
}

/** Parts of red and blue in the brightness: ITU-R BT.601 and BT.709. */
const weights = { bt601: [0.299, 0.114], bt709: [0.2126, 0.0722] } as const;

function toRgb({ standard, isFullRange }: PicturePlanes): number[] {
  const [red, blue] = weights[standard];
  const green = 1 - red - blue;
  const light = isFullRange ? 1 : 255 / 219;
  const colour = isFullRange ? 1 : 255 / 224;
  const byBlue = [0, (-2 * blue * (1 - blue)) / green, 2 * (1 - blue)].map((part) => part * colour);
  const byRed = [2 * (1 - red), (-2 * red * (1 - red)) / green, 0].map((part) => part * colour);
  const darkest = isFullRange ? 0 : 16 / 255;
  const none = 128 / 255;
  const offset = byBlue.map(
    (part, index) => -light * darkest - none * (part + (byRed[index] ?? 0)),
  );
  return [light, light, light, ...byBlue, ...byRed, ...offset];
}
