/** Canvas pixels for one of the page's. */
export const PixelRatio = {
  pixelRatioByDevice: true,
  pixelRatio: 1,

  /** Sharper on fine screens, and more to draw. */
  setPixelRatioByDevice(byDevice: boolean): void {
    this.pixelRatioByDevice = byDevice;
    this.pixelRatio = byDevice ? devicePixelRatio : 1;
  },
};

export function resizeCanvasToDisplaySize(canvas: HTMLCanvasElement, ratio = 1): void {
  const width = Math.trunc(canvas.clientWidth * ratio);
  const height = Math.trunc(canvas.clientHeight * ratio);
  if (!width || !height) return;
  if (canvas.width === width && canvas.height === height) return;
  canvas.width = width;
  canvas.height = height;
}

const known = new Map<boolean, boolean>();

/** @param failIfSlow whether drawing without a graphics card counts as none */
export function isWebglSupported(failIfSlow: boolean): boolean {
  const answer = known.get(failIfSlow) ?? probeWebgl(failIfSlow);
  known.set(failIfSlow, answer);
  return answer;
}

function probeWebgl(failIfMajorPerformanceCaveat: boolean): boolean {
  try {
    const canvas = document.createElement("canvas");
    const gl = canvas.getContext("webgl", { failIfMajorPerformanceCaveat });
    gl?.getExtension("WEBGL_lose_context")?.loseContext();
    return gl !== null;
  } catch {
    return false;
  }
}
