import type { EngineGraphics, EngineNativeImage } from "#editor-kernel/contract";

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
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, this.source);
  }
}
