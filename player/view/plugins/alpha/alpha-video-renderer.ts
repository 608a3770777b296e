/*
 * Keeps a canvas in step with a player's picture. A loop of video frame callbacks, or of animation
 * frames where the player has none, asks a WebGL or 2D backend for draws and passes over frames
 * that come while one is running. Size, layout and fit are written to the shared `ctx`, and
 * `redraw` asks for an extra draw between frames, which happens only between `start` and `stop`.
 */
import type { Logger } from "#logging";
import type { WebPlayer } from "../../web-player.ts";
import type { AlphaRenderContext, AlphaRenderer } from "./alpha-renderer.ts";
import { AlphaRenderer2d } from "./alpha-renderer-2d.ts";
import { AlphaRendererWebgl } from "./alpha-renderer-webgl.ts";
import { isWebglSupported } from "./canvas.ts";
import type { PackedLayout } from "./packed-frame.ts";

const TAG = "renderer";
const DEFAULT_FPS = 60;

/** Draws a player's frames on a canvas as they come, one at a time. */
export class AlphaVideoRenderer {
  readonly ctx: AlphaRenderContext;
  private readonly renderer: AlphaRenderer;
  private readonly observer = new ResizeObserver(() => this.redraw("resize redraw"));
  private state: "idle" | "running" = "idle";
  private isActive = false;
  private fps = DEFAULT_FPS;
  private lastDraw = 0;
  private videoFrame = 0;
  private animationFrame = 0;

  constructor(
    private readonly logger: Logger,
    private readonly player: WebPlayer,
    view: HTMLCanvasElement,
    layer: HTMLElement,
  ) {
    // Handed to the backend once and then changed in place by the update methods; a new object
    // here would never reach the backend.
    this.ctx = {
      player,
      logger,
      view,
      type: "2:1",
      objectFit: "",
      videoWidth: 0,
      videoHeight: 0,
    };
    // `false` accepts WebGL without a graphics card too, so the 2D backend is left for browsers
    // that give no WebGL context.
    const hasWebgl = isWebglSupported(false);
    this.renderer = hasWebgl ? new AlphaRendererWebgl(this.ctx) : new AlphaRenderer2d(this.ctx);
    logger.i(TAG, hasWebgl ? "backend: webgl." : "backend: canvas2d.");
    this.observer.observe(layer);
    // Only a loss that is taken note of is followed by a return.
    view.addEventListener("webglcontextlost", (event) => event.preventDefault());
    view.addEventListener("webglcontextrestored", () => {
      // Textures and programs of a lost context are void after its return, so the backend has to
      // forget them before it draws again.
      this.renderer.forget();
      this.redraw("graphics are back");
    });
  }

  /** Of the single draw. */
  get readyState(): "idle" | "running" {
    return this.state;
  }

  get active(): boolean {
    return this.isActive;
  }

  /** Also with another engine, which knows nothing of the frame that its predecessor was asked for. */
  start(): void {
    // Cancels what is still pending, or a second `start` would leave two loops running side by
    // side.
    this.stop();
    this.isActive = true;
    if (this.player.videoFrameCallbackActivated) this.awaitVideoFrame();
    else this.awaitAnimationFrame();
  }

  stop(): void {
    this.isActive = false;
    // Both handles are cancelled, as the player may have changed its way of telling frames since
    // the loop began. A draw already under way runs to its end.
    this.player.cancelVideoFrameCallback(this.videoFrame);
    cancelAnimationFrame(this.animationFrame);
  }

  /** For another film. */
  reset(): void {
    this.renderer.clean();
    this.fps = DEFAULT_FPS;
    this.updateVideoSize(0, 0);
    this.stop();
  }

  async draw(): Promise<void> {
    this.state = "running";
    // On the same clock as the time that animation frames are given, so the two can be subtracted.
    this.lastDraw = performance.now();
    try {
      await this.renderer.draw();
    } catch (error) {
      this.logger.w(TAG, "draw failed", error);
    } finally {
      // Reached after a failure too; left at "running", the state would keep both loops from ever
      // drawing again.
      this.state = "idle";
    }
  }

  updateVideoSize(width: number, height: number): void {
    this.ctx.videoWidth = width;
    this.ctx.videoHeight = height;
  }

  updateFps(fps: number | undefined): void {
    // Zero falls back as well: 1000 / 0 is infinite, and no frame would ever be due.
    this.fps = fps || DEFAULT_FPS;
  }

  updateType(type: PackedLayout): void {
    this.ctx.type = type;
    this.redraw(type);
  }

  updateObjectFit(objectFit: string): void {
    this.ctx.objectFit = objectFit;
    this.redraw(objectFit);
  }

  destroy(): void {
    this.stop();
    this.renderer.destroy();
    this.observer.disconnect();
  }

  redraw(reason: string): void {
    if (!this.isActive) return;
    this.logger.v(TAG, reason);
    this.draw();
  }

  private awaitVideoFrame(): void {
    this.videoFrame = this.player.requestVideoFrameCallback(() => {
      if (!this.isActive) return;
      // A paused film has new frames too, where somebody seeks.
      if (this.state === "idle") this.draw();
      this.awaitVideoFrame();
    });
  }

  private awaitAnimationFrame(): void {
    this.animationFrame = requestAnimationFrame((now) => {
      const isPlaying = !this.player.paused && !this.player.ended;
      // At 25 fps more than 40 ms must have passed: on a 60 Hz screen the callbacks about 17 and
      // 33 ms after a draw are passed over, and the one at 50 ms draws.
      const isDue = now - this.lastDraw > 1000 / this.fps;
      if (isPlaying && isDue && this.state === "idle") this.draw();
      this.awaitAnimationFrame();
    });
  }
}
