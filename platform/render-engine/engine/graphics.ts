import type { EngineGraphics, EngineGraphicsContext } from "#editor-kernel/contract";

/** The WebGL contexts that the engine knows, and the one it draws with. */
export class Graphics implements EngineGraphics {
  currentContext: EngineGraphicsContext | null = null;
  private readonly contexts = new Map<number, EngineGraphicsContext>();
  private lastId = 0;

  createContext(
    canvas: HTMLCanvasElement | OffscreenCanvas,
    attributes?: WebGLContextAttributes,
  ): number {
    const GLctx = canvas.getContext("webgl2", attributes);
    if (!GLctx) return 0;
    const handle = ++this.lastId;
    this.contexts.set(handle, { handle, GLctx });
    // Only a loss that is taken note of is followed by a return.
    canvas.addEventListener("webglcontextlost", (event) => event.preventDefault());
    canvas.addEventListener("webglcontextrestored", () => this.renewContext(handle));
    return handle;
  }

  makeContextCurrent(id: number): boolean {
    this.currentContext = this.contexts.get(id) ?? null;
    return id === 0 || this.currentContext !== null;
  }

  deleteContext(id: number): void {
    this.contexts.delete(id);
    if (this.currentContext?.handle === id) this.currentContext = null;
  }

  /** One that comes back has lost all that was made in it, so it counts as another one. */
  private renewContext(id: number): void {
    const context = this.contexts.get(id);
    if (!context) return;
    const renewed = { ...context };
    this.contexts.set(id, renewed);
    if (this.currentContext === context) this.currentContext = renewed;
  }
}
