import { BMVideoProjectModel, type Color, type CompTextAssetModel } from "#draft";
import {
  type AttachPayload,
  type CompTextBox,
  type CrossWorkerDecodedUnit,
  type DecodeProjects,
  type EngineDrawable,
  type EngineModule,
  type EngineRenderEngine,
  type RenderResult,
  readDecodeProjects,
  readDecodeTimelines,
  type SourceSize,
  type WorkerDecodeTimeline,
} from "#editor-kernel/contract";
import { BitmapImage } from "./bitmap-image.ts";

interface Frame {
  pts: number;
  frames: CrossWorkerDecodedUnit[];
}

interface Surface {
  canvas: OffscreenCanvas;
  context: number;
  drawable: EngineDrawable;
}

/** Draws on a canvas that the page handed over. */
export class WorkerRenderer {
  private readonly engine: EngineRenderEngine;
  private surface: Surface | undefined;
  /** The frame last drawn, whose pictures stay until the next one comes. */
  private frame: Frame | undefined;

  constructor(private readonly module: EngineModule) {
    this.engine = new module._RenderEngine();
  }

  attach({ offscreenCanvas: canvas, webGLContextAttributes }: AttachPayload): void {
    this.detach();
    const { GL, _GPUDrawable } = this.module;
    const context = GL.createContext(canvas, webGLContextAttributes);
    if (context === 0) throw new Error("The canvas offers no WebGL context");
    GL.makeContextCurrent(context);
    const drawable = _GPUDrawable._FromCanvasID("#canvas", canvas.width, canvas.height);
    this.engine._SetTargetDrawable(drawable);
    this.surface = { canvas, context, drawable };
  }

  detach(): void {
    this.dropFrame();
    if (!this.surface) return;
    this.engine._SetTargetDrawable(null);
    this.surface.drawable.delete();
    this.module.GL.deleteContext(this.surface.context);
    this.surface = undefined;
  }

  resize({ width, height }: SourceSize): void {
    if (!this.surface) return;
    const { canvas } = this.surface;
    canvas.width = width;
    canvas.height = height;
    this.engine._UpdateTargetDrawableSize(canvas.width, canvas.height);
  }

  /** The duration of the draft in seconds, or -1 when it is refused. */
  setProject(draft: BMVideoProjectModel | undefined): number {
    if (!draft) return -1;
    const bytes = BMVideoProjectModel.encode(draft).finish(true);
    const address = this.module._malloc(bytes.length);
    if (address === 0) return -1;
    try {
      this.module.HEAPU8.set(bytes, address);
      const isTaken = this.engine._SetVideoProjectModelData(address, bytes.length);
      return isTaken ? this.engine._GetVideoProjectModelDuration() : -1;
    } finally {
      this.module._free(address);
    }
  }

  setFilePathAssetInfo(path: string, info: SourceSize): void {
    this.engine._SetFilePathAssetInfo(path, info);
  }

  decodeProjects(): DecodeProjects {
    return readDecodeProjects(this.engine._GetDecodeProjects());
  }

  videoTimelines(): WorkerDecodeTimeline[] {
    return readDecodeTimelines(this.engine._GetTrackVideoDecodeTimelines());
  }

  audioTimelines(): WorkerDecodeTimeline[] {
    return readDecodeTimelines(this.engine._GetTrackAudioDecodeTimelines());
  }

  render(frame: Frame): RenderResult {
    this.dropFrame();
    this.frame = frame;
    return this.renderCurrent();
  }

  renderCurrent(): RenderResult {
    if (!this.frame) return { isRendered: false, glErrorCode: 0 };
    const { _DecodedImageUnit, _WebglImage, returnDecodedImageUnitPtrVector } = this.module;
    const units = returnDecodedImageUnitPtrVector();
    for (const { refId: referenceId, onMainTrack, pts: assetPts, bitmap } of this.frame.frames) {
      if (!bitmap) continue;
      const image = _WebglImage._FromNativeImage(new BitmapImage(bitmap));
      const fields = { referenceId, onMainTrack, assetPts, image };
      units.push_back(Object.assign(new _DecodedImageUnit(), fields));
    }
    return this.engine._Render(this.frame.pts, units);
  }

  erase({ red = 0, green = 0, blue = 0, alpha = 0 }: Color): void {
    this.engine._EraseCanvas(red, green, blue, alpha);
  }

  compTextBox({ base, compInfo }: CompTextAssetModel, pos: unknown): CompTextBox {
    const { autoWrap } = compInfo?.layerInfos?.[0]?.textInfo ?? {};
    const isAdjusted = autoWrap?.hadAdjustMaxWidth ?? false;
    const box = this.engine._GetCompTextBox(base?.id ?? 0, isAdjusted, pos);
    return { textId: box.compTextId, outerBound: box.outerBound };
  }

  destroy(): void {
    this.detach();
    this.engine.delete();
  }

  private dropFrame(): void {
    for (const { bitmap } of this.frame?.frames ?? []) bitmap?.close();
    this.frame = undefined;
  }
}
