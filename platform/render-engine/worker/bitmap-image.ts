import type { EngineGraphics, EngineNativeImage } from "#editor-kernel/contract";
import { uploadPicture } from "../webgl/textures.ts";

/** A picture that the page sent. */
export class BitmapImage implements EngineNativeImage {
  readonly isVideoElement = true;

  constructor(readonly source: ImageBitmap) {}

  get width(): number {
    return this.source.width;
  }

  get height(): number {
    return this.source.height;
  }

  upload({ currentContext }: EngineGraphics): void {
    const gl = currentContext?.GLctx;
    if (!gl) throw new Error("The engine has no current graphics context");
    uploadPicture(gl, this.source);
  }
}
