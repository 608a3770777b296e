import type { BMVideoProjectModel, Color, CompTextAssetModel } from "#draft";
import type {
  CompTextBox,
  CrossWorkerDecodedUnit,
  DecodeProjects,
  RenderResult,
  SourceSize,
} from "#editor-kernel/contract";
import { NOT_RENDERED } from "../engine/render-engine.ts";
import {
  type SingleDecodeTimelineWrapper,
  wrapSingleDecodeTimelineWrapper,
} from "../engine/timelines.ts";
import type { WorkerWithResponse } from "../engine/worker-channel.ts";
import type { InternalEventEmitter } from "../util/emitter.ts";
import { errorToString, logger } from "../util/log.ts";
import { InternalEvents } from "../vocabulary/events.ts";
import {
  destroyImages,
  ensureCanvasId,
  type PreviewFrame,
  type PreviewRenderer,
} from "./preview-renderer.ts";
import { RendererBase } from "./renderer-base.ts";

/** Draws with the engine in its worker. A canvas can be attached only once in its life. */
export class AsyncRenderer extends RendererBase implements PreviewRenderer {
  private duration = 0;

  constructor(
    private readonly worker: WorkerWithResponse,
    events: InternalEventEmitter,
  ) {
    super(events);
  }

  async attachCanvas(
    canvas: HTMLCanvasElement,
    webGLContextAttributes: WebGLContextAttributes,
  ): Promise<void> {
    ensureCanvasId(canvas);
    const offscreenCanvas = canvas.transferControlToOffscreen();
    this.onAttachCanvas(canvas);
    const payload = { offscreenCanvas, webGLContextAttributes };
    await this.worker.post("attach", payload, [offscreenCanvas]);
  }

  async detachCanvas(): Promise<void> {
    this.onDetachCanvas();
    await this.worker.post("detach", undefined);
  }

  async setFilePathAssetInfo(filePath: string, assetInfo: SourceSize): Promise<void> {
    await this.worker.post("set_file_path_asset_info", { filePath, assetInfo });
  }

  async setVideoProjectModel(draft: BMVideoProjectModel | undefined): Promise<boolean> {
    this.duration = await this.worker.post("set_project", draft);
    return this.duration >= 0;
  }

  getVideoProjectDuration(): number {
    return this.duration;
  }

  getDecodeProjects(): Promise<DecodeProjects> {
    return this.worker.post("decode_projects", undefined);
  }

  async getTrackVideoDecodeTimelines(): Promise<SingleDecodeTimelineWrapper[]> {
    const timelines = await this.worker.post("video_timelines", undefined);
    return timelines.map(wrapSingleDecodeTimelineWrapper);
  }

  async getTrackAudioDecodeTimelines(): Promise<SingleDecodeTimelineWrapper[]> {
    const timelines = await this.worker.post("audio_timelines", undefined);
    return timelines.map(wrapSingleDecodeTimelineWrapper);
  }

  async render({ pts, subFrames }: PreviewFrame): Promise<RenderResult> {
    try {
      if (!this.canvas) return NOT_RENDERED;
      const frames = subFrames.map(
        ({ referenceId, onMainTrack, assetPts, assetExpectedPts, image }) => {
          const { bitmap } = image;
          return { refId: referenceId, onMainTrack, pts: assetPts, assetExpectedPts, bitmap };
        },
      ) satisfies CrossWorkerDecodedUnit[];
      const bitmaps = frames.flatMap(({ bitmap }) => bitmap ?? []);
      // Posting moves the bitmaps away at once, so the images can go before the answer comes.
      return this.worker.post("render", { pts, frames }, bitmaps);
    } finally {
      destroyImages(subFrames);
    }
  }

  renderCurrent(): Promise<RenderResult> {
    return this.worker.post("render_current", undefined);
  }

  async eraseCanvas(color: Color): Promise<void> {
    await this.worker.post("erase_canvas", color);
  }

  getCompTextBox(compText: CompTextAssetModel, pos: unknown): Promise<CompTextBox> {
    return this.worker.post("get_comp_text_box", { compText, pos });
  }

  async destroy(): Promise<void> {
    this.onDetachCanvas();
    await this.worker.post("destroy", undefined);
  }

  protected onCanvasResize(width: number, height: number): void {
    this.worker
      .post("resize_canvas", { width, height })
      .then(() => this.events.emit(InternalEvents.PLAYER_CANVAS_RESIZED))
      .catch((error) => logger.e("[AsyncRenderer][resize]", errorToString(error)));
  }
}
