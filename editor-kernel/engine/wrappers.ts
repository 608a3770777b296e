import type { EngineDecodedImageUnit, EngineDrawable } from "#editor-kernel/contract";
import type { DecodedImageUnit } from "../decode/video/decoded-image.ts";
import { startedEngine } from "./heap-control.ts";

/** The surface of a page's canvas that the engine draws on, in device pixels. */
export class GPUDrawable {
  private constructor(private drawable: EngineDrawable | undefined) {}

  static FromCanvas(selector: string, width: number, height: number): GPUDrawable {
    const { _GPUDrawable } = startedEngine();
    return new GPUDrawable(_GPUDrawable._FromCanvasID(selector, width, height));
  }

  get wasm(): EngineDrawable {
    if (!this.drawable) throw new Error("The drawable is gone");
    return this.drawable;
  }

  get width(): number {
    return this.wasm._Width();
  }

  get height(): number {
    return this.wasm._Height();
  }

  updateSize(width: number, height: number): void {
    this.wasm._UpdateSize(width, height);
  }

  destroy(): void {
    this.drawable?.delete();
    this.drawable = undefined;
  }
}

/** A decoded picture as the engine takes it. The picture itself stays its owner's. */
export class DecodedImageUnitWasmWrapper {
  private constructor(private unit: EngineDecodedImageUnit | undefined) {}

  static create({ referenceId, onMainTrack, assetPts, image }: DecodedImageUnit) {
    const unit = new (startedEngine()._DecodedImageUnit)();
    Object.assign(unit, { referenceId, onMainTrack, assetPts, image: image.wasm });
    return new DecodedImageUnitWasmWrapper(unit);
  }

  get wasm(): EngineDecodedImageUnit {
    if (!this.unit) throw new Error("The decoded image unit is gone");
    return this.unit;
  }

  destroy(): void {
    this.unit?.delete();
    this.unit = undefined;
  }
}
