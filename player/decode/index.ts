/**
 * Plays video that the browser can't decode.
 *
 *   access units -> decoder/ -> pictures -> renderer/ -> a canvas
 *
 * The player kernel makes one of the cores (`core/`) and feeds it. It loads the decoder's library
 * (`library/`), runs decoder and renderer in workers of their own, and tells both the time of the media
 * element, which goes on playing the sound. Raw pictures take the same road without a decoder.
 * `decode-context.ts` says what this folder needs of the kernel, `contracts.ts` what passes between them.
 */

export { CanvasOutput } from "./canvas/canvas-output.ts";
export { probeWebGL, type WebglProbe } from "./canvas/canvas-utils.ts";
export { ImageDataCopier } from "./canvas/image-data-copier.ts";
export type * from "./contracts.ts";
export type { CanvasProvider } from "./core/canvas-provider.ts";
export { VideoDecProxy } from "./core/video-dec-proxy.ts";
export { YuvRenderer } from "./core/yuv-renderer.ts";
export type * from "./decode-context.ts";
