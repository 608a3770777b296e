/** Whether the page has WebGL: some computers don't, and a browser takes it away after crashes. */
export function canDraw(): boolean {
  const context = new OffscreenCanvas(1, 1).getContext("webgl2");
  // A page has few of them.
  context?.getExtension("WEBGL_lose_context")?.loseContext();
  return context !== null;
}
