import type { BMVideoProjectModel, Color, CompTextAssetModel } from "#draft";
import {
  type CompTextBox,
  type DecodeProjects,
  type EngineRenderEngine,
  type RenderResult,
  readDecodeProjects,
  readDecodeTimelines,
  type SourceSize,
} from "#editor-kernel/contract";
import type { DecodedImageUnit } from "../decode/video/decoded-image.ts";
import { errorToString, logger } from "../util/log.ts";
import { EngineHeapControl } from "./heap-control.ts";
import { type SingleDecodeTimelineWrapper, wrapSingleDecodeTimelineWrapper } from "./timelines.ts";
import { DecodedImageUnitWasmWrapper, type GPUDrawable } from "./wrappers.ts";

export const NOT_RENDERED: Readonly<RenderResult> = { isRendered: false, glErrorCode: 0 };

/** The engine's draft on this thread: a draft goes in, decode plans and frames come out. */
export class RenderEngine extends EngineHeapControl {
  private wasm: EngineRenderEngine | undefined;

  static create(): RenderEngine {
    const engine = new RenderEngine();
    engine.wasm = new engine.module._RenderEngine();
    return engine;
  }

  /** False for a draft that the engine refuses. */
  setVideoProjectModel(draft: BMVideoProjectModel | undefined): boolean {
    return this.giveDraft(this.wasm, draft, "[RenderEngine][setVideoProjectModel]");
  }

  /** Nothing takes the drawable away. */
  setTargetDrawable(drawable: GPUDrawable | undefined): void {
    this.attempt("setTargetDrawable", undefined, (engine) =>
      engine._SetTargetDrawable(drawable?.wasm ?? null),
    );
  }

  /** Device pixels. */
  updateTargetDrawableSize(width: number, height: number): void {
    this.attempt("updateTargetDrawableSize", undefined, (engine) =>
      engine._UpdateTargetDrawableSize(width, height),
    );
  }

  /** Tells the size of a stored picture or film. */
  setFilePathAssetInfo(path: string, assetInfo: SourceSize): void {
    this.attempt("setFilePathAssetInfo", undefined, (engine) =>
      engine._SetFilePathAssetInfo(path, assetInfo),
    );
  }

  getVideoProjectModelDuration(): number {
    return this.engineObject._GetVideoProjectModelDuration();
  }

  getDecodeProjects(): DecodeProjects {
    return readDecodeProjects(this.engineObject._GetDecodeProjects());
  }

  getTrackVideoDecodeTimelines(): SingleDecodeTimelineWrapper[] {
    const timelines = this.engineObject._GetTrackVideoDecodeTimelines();
    return readDecodeTimelines(timelines).map(wrapSingleDecodeTimelineWrapper);
  }

  getTrackAudioDecodeTimelines(): SingleDecodeTimelineWrapper[] {
    const timelines = this.engineObject._GetTrackAudioDecodeTimelines();
    return readDecodeTimelines(timelines).map(wrapSingleDecodeTimelineWrapper);
  }

  /** Draws the frame of a time. The images stay the caller's. */
  render(pts: number, units: readonly DecodedImageUnit[]): RenderResult {
    return this.attempt("render", NOT_RENDERED, (engine) => {
      const vector = this.module.returnDecodedImageUnitPtrVector();
      const wrappers: DecodedImageUnitWasmWrapper[] = [];
      try {
        for (const unit of units) {
          const wrapper = DecodedImageUnitWasmWrapper.create(unit);
          wrappers.push(wrapper);
          vector.push_back(wrapper.wasm);
        }
        return engine._Render(pts, vector);
      } finally {
        vector.delete();
        for (const wrapper of wrappers) wrapper.destroy();
      }
    });
  }

  eraseCanvas({ red = 0, green = 0, blue = 0, alpha = 0 }: Color): boolean {
    return this.attempt("eraseCanvas", false, (engine) =>
      engine._EraseCanvas(red, green, blue, alpha),
    );
  }

  getCompTextBox(compText: CompTextAssetModel, pos: unknown): CompTextBox {
    const textInfo = compText.compInfo?.layerInfos?.[0]?.textInfo;
    const hadAdjustMaxWidth = textInfo?.autoWrap?.hadAdjustMaxWidth ?? false;
    const id = compText.base?.id ?? 0;
    const { compTextId, outerBound } = this.engineObject._GetCompTextBox(
      id,
      hadAdjustMaxWidth,
      pos,
    );
    const { size, center, scale, rotate } = outerBound;
    const copy = { size: { ...size }, center: { ...center }, scale: { ...scale }, rotate };
    return { textId: compTextId, outerBound: copy };
  }

  override destroy(): void {
    if (!this.wasm) return;
    this.attempt("destroy", undefined, (engine) => {
      super.destroy();
      engine.delete();
    });
    this.wasm = undefined;
  }

  private get engineObject(): EngineRenderEngine {
    if (!this.wasm) throw new Error("The render engine is gone");
    return this.wasm;
  }

  /** Runs a call whose failure is only logged. */
  private attempt<Result>(
    method: string,
    failed: Result,
    call: (engine: EngineRenderEngine) => Result,
  ): Result {
    try {
      return call(this.engineObject);
    } catch (error) {
      logger.e(`[RenderEngine][${method}]`, errorToString(error));
      return failed;
    }
  }
}
