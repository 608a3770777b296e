import type { EngineModule } from "#editor-kernel/contract";
import { EngineHeapControl } from "./heap-control.ts";
import { type ModuleOperations, moduleOperations, type WorkerMode } from "./module-operations.ts";
import { WebglImage } from "./native-image.ts";
import { RenderEngine } from "./render-engine.ts";
import { VideoProjectTimeModelGuru } from "./time-model.ts";
import { GPUDrawable } from "./wrappers.ts";

const wrapperClasses = { VideoProjectTimeModelGuru, RenderEngine, GPUDrawable, WebglImage };

/** The started engine as the page uses it. */
export type BlockmereModule = EngineModule & WorkerMode & ModuleOperations & typeof wrapperClasses;

/** Ties a freshly loaded engine to the kernel. Comes before everything else, once for each module. */
export function binding(engine: EngineModule): BlockmereModule {
  EngineHeapControl.module = engine;
  const mode: WorkerMode = { useWebWorker: false, worker: undefined };
  const module = Object.assign(engine, mode);
  module.canvas = new OffscreenCanvas(2, 2);
  module.traceImage = showPixels;
  return Object.assign(module, moduleOperations(module), wrapperClasses);
}

/** For looking into the engine. */
const showPixels: EngineModule["traceImage"] = ({ width, height }, pixels) => {
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width, height });
  const image = new ImageData(Uint8ClampedArray.from(pixels), width, height);
  canvas.getContext("2d")?.putImageData(image, 0, 0);
  document.body.append(canvas);
};
