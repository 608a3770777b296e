import {
  type CanvasProvider,
  type DecodeContext,
  VideoDecProxy,
  YuvRenderer,
} from "#player/decode";

export type CanvasCore = Pick<CanvasProvider, keyof CanvasProvider>;
type CanvasCoreClass = new (context: DecodeContext) => CanvasCore;

/** Who draws what the element can't: compressed pictures, and raw ones. Tests put their own core here. */
export const canvasCores: { compressed: CanvasCoreClass; raw: CanvasCoreClass } = {
  compressed: VideoDecProxy,
  raw: YuvRenderer,
};
