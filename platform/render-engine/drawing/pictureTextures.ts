import type { EngineGraphics, EngineNativeImage, Size } from "#editor-kernel/contract";
import type { Texture, Textures } from "./textures.ts";

/** A film is reduced to half its size at most, which averages its pixels without leaving any out. */
const SMALLEST_DENSITY = 0.5;
/** With less to gain, films go to their texture directly. */
const LARGEST_DENSITY = 0.8;

/** Brings the pictures of a frame into textures. */
export class PictureTextures {
  private canvas: OffscreenCanvasRenderingContext2D | null = null;

  constructor(
    private readonly gl: WebGL2RenderingContext,
    private readonly graphics: EngineGraphics,
    private readonly textures: Textures,
  ) {}

  /**
   * The texture of a picture. A film that is shown smaller than it is gets a reduced one: without a
   * graphics card, most of a frame's time goes into moving its pixels.
   */
  get(id: string, picture: EngineNativeImage, shown: Size = picture): Texture {
    const { width, height, isVideoElement, source } = picture;
    const density = isVideoElement ? densityFor(picture, shown) : 1;
    const content = isVideoElement ? undefined : source;
    return this.textures.get(id, { width, height, density }, content, () => {
      if (density === 1) picture.upload(this.graphics);
      else this.uploadReduced(picture, density);
    });
  }

  private uploadReduced({ source, width, height }: EngineNativeImage, density: number): void {
    const { gl } = this;
    this.canvas ??= new OffscreenCanvas(1, 1).getContext("2d");
    if (!this.canvas) throw new Error("The browser offers no canvas for pictures");
    const { canvas } = this.canvas;
    const size = { width: Math.round(width * density), height: Math.round(height * density) };
    if (canvas.width !== size.width || canvas.height !== size.height) Object.assign(canvas, size);
    this.canvas.globalCompositeOperation = "copy";
    this.canvas.drawImage(source, 0, 0, size.width, size.height);
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, canvas);
  }
}

function densityFor(picture: Size, shown: Size): number {
  const density = Math.max(
    SMALLEST_DENSITY,
    Math.abs(shown.width / picture.width),
    Math.abs(shown.height / picture.height),
  );
  return density < LARGEST_DENSITY ? density : 1;
}
