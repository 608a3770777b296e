/** A canvas of a page, or one of a worker. */
export type Surface = HTMLCanvasElement | OffscreenCanvas;

export interface WebglProbe {
  webGL: boolean;
  /** Without the great loss of speed that drawing by the processor means. */
  performance: boolean;
  vendor?: string;
  renderer?: string;
}

const attributes = { preferLowPowerToHighPerformance: true, preserveDrawingBuffer: true };

export function isPageCanvas(surface: Surface | undefined): surface is HTMLCanvasElement {
  return typeof HTMLCanvasElement !== "undefined" && surface instanceof HTMLCanvasElement;
}

export function createCanvas(): Surface {
  return typeof HTMLCanvasElement === "undefined"
    ? new OffscreenCanvas(1, 1)
    : document.createElement("canvas");
}

export function createWebglContext(
  surface: Surface,
  failIfMajorPerformanceCaveat = false,
): WebGLRenderingContext | undefined {
  const context = surface.getContext("webgl", { ...attributes, failIfMajorPerformanceCaveat });
  return context instanceof WebGLRenderingContext ? context : undefined;
}

export function create2dContext(
  surface: Surface,
  options: CanvasRenderingContext2DSettings = {},
): Context2d | undefined {
  return surface.getContext("2d", options) ?? undefined;
}

export type Context2d = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/** Where the browser can draw in other colours than sRGB. */
export function setDrawingBufferColorSpace(
  gl: WebGLRenderingContext,
  colorSpace: PredefinedColorSpace = "srgb",
): void {
  if ("drawingBufferColorSpace" in gl) gl.drawingBufferColorSpace = colorSpace;
}

export function loseContext(gl: WebGLRenderingContext): void {
  gl.getExtension("WEBGL_lose_context")?.loseContext();
}

let probe: WebglProbe | undefined;

/** What this thread can draw with; found once. */
export function probeWebGL(): WebglProbe {
  probe ??= tryWebgl(true) ?? tryWebgl(false) ?? { webGL: false, performance: false };
  return probe;
}

function tryWebgl(performance: boolean): WebglProbe | undefined {
  try {
    const gl = createWebglContext(createCanvas(), performance);
    if (!gl) return undefined;
    const names = gl.getExtension("WEBGL_debug_renderer_info");
    const found: WebglProbe = {
      webGL: true,
      performance,
      ...(names && {
        vendor: gl.getParameter(names.UNMASKED_VENDOR_WEBGL),
        renderer: gl.getParameter(names.UNMASKED_RENDERER_WEBGL),
      }),
    };
    loseContext(gl);
    return found;
  } catch {
    return undefined;
  }
}
