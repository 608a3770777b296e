import type { BMVideoProjectModel, Color, CompTextAssetModel } from "#draft";
import type {
  CompTextBox,
  DecodeProjects,
  EngineModule,
  RenderResult,
  SourceSize,
} from "#editor-kernel/contract";
import { NOT_RENDERED, RenderEngine } from "../engine/render-engine.ts";
import type { SingleDecodeTimelineWrapper } from "../engine/timelines.ts";
import { GPUDrawable } from "../engine/wrappers.ts";
import type { InternalEventEmitter } from "../util/emitter.ts";
import { logger } from "../util/log.ts";
import { InternalEvents } from "../vocabulary/events.ts";
import {
  destroyImages,
  ensureCanvasId,
  type PreviewFrame,
  type PreviewRenderer,
} from "./preview-renderer.ts";
import { RendererBase } from "./renderer-base.ts";

/** Draws with the engine on the page's thread. */
export class Renderer extends RendererBase implements PreviewRenderer {
  private readonly engine = RenderEngine.create();
  private drawable: GPUDrawable | undefined;
  /** Id of the WebGL context, 0 for none. */
  private context = 0;
  private duration = 0;
  /** The frame last handed in, whose images stay until the next one comes. */
  private frame: PreviewFrame | undefined;

  constructor(
    private readonly module: EngineModule,
    events: InternalEventEmitter,
  ) {
    super(events);
  }

  async attachCanvas(canvas: HTMLCanvasElement, attributes: WebGLContextAttributes): Promise<void> {
    ensureCanvasId(canvas);
    if (this.canvas) this.releaseCanvas();
    this.onAttachCanvas(canvas);
    const { GL } = this.module;
    this.context = GL.createContext(canvas, attributes);
    canvas.addEventListener("webglcontextrestored", this.onContextRestored);
    if (this.context === 0) console.error("renderer create context error");
    GL.makeContextCurrent(this.context);
    this.drawable = GPUDrawable.FromCanvas(`#${canvas.id}`, canvas.width, canvas.height);
    this.engine.setTargetDrawable(this.drawable);
  }

  async detachCanvas(): Promise<void> {
    this.releaseCanvas();
    this.dropFrame();
  }

  async setFilePathAssetInfo(path: string, assetInfo: SourceSize): Promise<void> {
    this.engine.setFilePathAssetInfo(path, assetInfo);
  }

  async setVideoProjectModel(draft: BMVideoProjectModel | undefined): Promise<boolean> {
    const isTaken = this.engine.setVideoProjectModel(draft);
    this.duration = isTaken ? this.engine.getVideoProjectModelDuration() : 0;
    return isTaken;
  }

  getVideoProjectDuration(): number {
    return this.duration;
  }

  async getDecodeProjects(): Promise<DecodeProjects> {
    return this.engine.getDecodeProjects();
  }

  async getTrackVideoDecodeTimelines(): Promise<SingleDecodeTimelineWrapper[]> {
    return this.engine.getTrackVideoDecodeTimelines();
  }

  async getTrackAudioDecodeTimelines(): Promise<SingleDecodeTimelineWrapper[]> {
    return this.engine.getTrackAudioDecodeTimelines();
  }

  async render({ pts, subFrames }: PreviewFrame): Promise<RenderResult> {
    this.dropFrame();
    this.frame = { pts, subFrames: [...subFrames] };
    return this.canvas ? this.renderCurrent() : NOT_RENDERED;
  }

  async renderCurrent(): Promise<RenderResult> {
    const { frame } = this;
    if (!frame) {
      logger.e("[Renderer][renderCurrent]", "no frame has been drawn yet");
      return NOT_RENDERED;
    }
    return this.inContext(() => this.engine.render(frame.pts, frame.subFrames));
  }

  async eraseCanvas(color: Color): Promise<void> {
    this.inContext(() => this.engine.eraseCanvas(color));
  }

  async getCompTextBox(compText: CompTextAssetModel, pos: unknown): Promise<CompTextBox> {
    return this.engine.getCompTextBox(compText, pos);
  }

  async destroy(): Promise<void> {
    this.dropFrame();
    // The engine frees its textures in the context that holds them.
    this.inContext(() => this.engine.destroy());
    this.releaseCanvas();
  }

  protected onCanvasResize(width: number, height: number): void {
    if (!this.canvas) return;
    this.canvas.width = width;
    this.canvas.height = height;
    this.engine.updateTargetDrawableSize(this.canvas.width, this.canvas.height);
    this.events.emit(InternalEvents.PLAYER_CANVAS_RESIZED);
  }

  /** Players share the engine, and with it the one context that is current. */
  private inContext<Result>(draw: () => Result): Result {
    const { GL } = this.module;
    const previous = GL.currentContext?.handle ?? this.context;
    if (GL.currentContext?.handle !== this.context) GL.makeContextCurrent(this.context);
    try {
      return draw();
    } finally {
      if (previous !== this.context) GL.makeContextCurrent(previous);
    }
  }

  /** The canvas comes back empty, as after a change of its size. */
  private readonly onContextRestored = () => {
    this.events.emit(InternalEvents.PLAYER_CANVAS_RESIZED);
  };

  private releaseCanvas(): void {
    this.canvas?.removeEventListener("webglcontextrestored", this.onContextRestored);
    this.onDetachCanvas();
    if (!this.drawable) return;
    this.engine.setTargetDrawable(undefined);
    this.drawable.destroy();
    this.drawable = undefined;
    this.module.GL.deleteContext(this.context);
    this.context = 0;
  }

  private dropFrame(): void {
    destroyImages(this.frame?.subFrames ?? []);
    this.frame = undefined;
  }
}
