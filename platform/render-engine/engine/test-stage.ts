// An engine with a canvas, for tests.
import { BMVideoProjectModel } from "#draft";
import type { EngineModule, EngineNativeImage, PicturePlanes } from "#editor-kernel/contract";
import { createModule } from "./module.ts";

type Source = HTMLCanvasElement | OffscreenCanvas | ImageBitmap | HTMLVideoElement | PicturePlanes;
type Rgb = [red: number, green: number, blue: number];

export class Stage {
  readonly canvas = document.createElement("canvas");
  readonly module: EngineModule = createModule();
  readonly engine = new this.module._RenderEngine();
  readonly gl: WebGL2RenderingContext;
  /** Pictures that were uploaded, in order. */
  uploads: unknown[] = [];
  private readonly drawable;

  constructor(width: number, height: number) {
    Object.assign(this.canvas, { width, height });
    const { GL, _GPUDrawable } = this.module;
    GL.makeContextCurrent(GL.createContext(this.canvas));
    if (!GL.currentContext) throw new Error("No WebGL");
    this.gl = GL.currentContext.GLctx;
    this.drawable = _GPUDrawable._FromCanvasID("#stage", width, height);
    this.engine._SetTargetDrawable(this.drawable);
  }

  load(draft: BMVideoProjectModel): boolean {
    return this.loadBytes(BMVideoProjectModel.encode(draft).finish());
  }

  loadBytes(bytes: Uint8Array): boolean {
    const address = this.module._malloc(bytes.length);
    this.module.HEAPU8.set(bytes, address);
    const isTaken = this.engine._SetVideoProjectModelData(address, bytes.length);
    this.module.HEAPU8.fill(255, address, address + bytes.length);
    this.module._free(address);
    return isTaken;
  }

  resize(width: number, height: number): void {
    Object.assign(this.canvas, { width, height });
    this.engine._UpdateTargetDrawableSize(width, height);
  }

  render(seconds: number, pictures: Record<string, Source> = {}) {
    const units = this.module.returnDecodedImageUnitPtrVector();
    for (const [referenceId, source] of Object.entries(pictures)) {
      const unit = new this.module._DecodedImageUnit();
      const image = this.module._WebglImage._FromNativeImage(this.nativeImage(source));
      units.push_back(Object.assign(unit, { referenceId, image }));
    }
    const result = this.engine._Render(seconds, units);
    units.delete();
    return result;
  }

  /** Colour at a place of the frame, in percent of its width and height from the top left. */
  colourAt(x: number, y: number): Rgb {
    const { width, height } = this.canvas;
    const pixel = new Uint8Array(4);
    const column = Math.min(width - 1, Math.floor((x / 100) * width));
    const row = Math.min(height - 1, Math.floor((y / 100) * height));
    this.gl.readPixels(column, row, 1, 1, this.gl.RGBA, this.gl.UNSIGNED_BYTE, pixel);
    return [pixel[0] ?? 0, pixel[1] ?? 0, pixel[2] ?? 0];
  }

  private nativeImage(source: Source): EngineNativeImage {
    if ("bytes" in source) {
      const { width, height } = source;
      const unread = { source: new OffscreenCanvas(1, 1), upload() {} };
      return { ...unread, width, height, isVideoElement: true, planes: source };
    }
    const isVideo = source instanceof HTMLVideoElement;
    return {
      source,
      width: isVideo ? source.videoWidth : source.width,
      height: isVideo ? source.videoHeight : source.height,
      isVideoElement: isVideo || source instanceof ImageBitmap,
      upload: ({ currentContext }) => {
        const gl = currentContext?.GLctx;
        if (!gl) throw new Error("No current context");
        this.uploads.push(source);
        gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true);
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, source);
      },
    };
  }
}

/** A picture of one colour, or with another one for its top left quarter. */
export function card(width: number, height: number, colour: string, corner = colour) {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d");
  if (!context) throw new Error("No 2D context");
  context.fillStyle = colour;
  context.fillRect(0, 0, width, height);
  context.fillStyle = corner;
  context.fillRect(0, 0, width / 2, height / 2);
  return canvas;
}
