import type {
  EngineGraphics,
  EngineImage,
  EngineNativeImage,
  PicturePlanes,
} from "#editor-kernel/contract";
import { releasePicturePlanes } from "../media/picture-planes.ts";
import { videoDecodeError } from "../media/video-decode-error.ts";
import { ErrorCode } from "../vocabulary/errors.ts";
import { startedEngine } from "./heap-control.ts";

export type PictureSource = Exclude<TexImageSource, ImageData>;

/** A picture of the page that the engine uploads when it needs it. */
export class NativeImage implements EngineNativeImage {
  constructor(
    readonly source: PictureSource,
    readonly planes?: PicturePlanes,
  ) {}

  /** An image from the bytes of a file; rejects for bytes that are no picture. */
  static async createFromBytes(bytes: Uint8Array<ArrayBuffer>): Promise<NativeImage> {
    const address = URL.createObjectURL(new Blob([bytes], { type: "image/*" }));
    const image = new Image();
    try {
      await new Promise((resolve, reject) => {
        image.onload = resolve;
        image.onerror = () => reject(new Error("The bytes are no picture"));
        image.src = address;
      });
      return new NativeImage(image);
    } finally {
      URL.revokeObjectURL(address);
    }
  }

  get width(): number {
    return sizeOf(this.source)[0];
  }

  get height(): number {
    return sizeOf(this.source)[1];
  }

  get isVideoElement(): boolean {
    return this.source instanceof HTMLVideoElement || this.source instanceof ImageBitmap;
  }

  upload({ currentContext }: EngineGraphics): void {
    const gl = currentContext?.GLctx;
    if (!gl) throw new Error("The engine has no current graphics context");
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, this.source);
  }
}

/** The engine's image object of a picture. Whoever holds it destroys it. */
export class WebglImage {
  private constructor(
    private image: EngineImage | undefined,
    /** The picture itself when it can be moved to the engine's worker. */
    readonly bitmap: ImageBitmap | undefined,
    private planes: PicturePlanes | undefined,
  ) {}

  /** Throws a decode error for a picture without a size, such as a video that shows no frame yet. */
  static FromSource(source: PictureSource, planes?: PicturePlanes): WebglImage {
    const native = new NativeImage(source, planes);
    const { width, height } = native;
    if (!(width > 0 && height > 0)) {
      const text = `[WebglImage][FromSource] invalid size: ${width}x${height}`;
      throw videoDecodeError(ErrorCode.DECODE_ERROR_CODE, text);
    }
    const bitmap = source instanceof ImageBitmap ? source : undefined;
    const image = startedEngine()._WebglImage._FromNativeImage(native);
    return new WebglImage(image, bitmap, planes);
  }

  /** The engine's object, for a decoded image unit of the engine. */
  get wasm(): EngineImage | undefined {
    return this.image;
  }

  get width(): number {
    return this.image?._Width() ?? 0;
  }

  get height(): number {
    return this.image?._Height() ?? 0;
  }

  destroy(): void {
    this.image?.delete();
    this.image = undefined;
    // Frees its memory at once; a bitmap that was moved away is closed already.
    this.bitmap?.close();
    if (this.planes) releasePicturePlanes(this.planes);
    this.planes = undefined;
  }
}

function sizeOf(source: PictureSource): [width: number, height: number] {
  if (source instanceof HTMLVideoElement) return [source.videoWidth, source.videoHeight];
  if ("displayWidth" in source) return [source.displayWidth, source.displayHeight];
  return [source.width, source.height];
}
