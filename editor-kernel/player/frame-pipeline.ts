import type { RenderResult } from "#editor-kernel/contract";
import type { DecodedImageUnit } from "../decode/video/decoded-image.ts";
import type { ProjectModelStateImpl } from "../decode/video/project-model-state.ts";
import type { VideoDecodeService } from "../decode/video-decode-service.ts";
import { NOT_RENDERED } from "../engine/render-engine.ts";
import { destroyImages, type PreviewRenderer } from "../render/preview-renderer.ts";
import type { InternalEventEmitter } from "../util/emitter.ts";
import { errorToString, logger } from "../util/log.ts";
import { ErrorCategory, ErrorCode, ErrorInfo } from "../vocabulary/errors.ts";
import { InternalEvents, KEvents } from "../vocabulary/events.ts";
import type { TellPage } from "./public-events.ts";

const TAG = "[FramePipeline]";

interface FrameResult extends RenderResult {
  /** By how many seconds each picture misses the one that the timeline asks for. */
  decodedImagePtsDiff: { referenceId: string; assetPtsDiff: number }[];
}

export interface FramePipelineParts {
  events: InternalEventEmitter;
  model: Pick<ProjectModelStateImpl, "projectChangedTimestamp">;
  videoDecoder: Pick<VideoDecodeService, "seek" | "fetchDecodedImageUnits">;
  renderer: Pick<PreviewRenderer, "render">;
}

/** Brings the frame of a time onto the canvas, unless it would look like the last one. */
export class FramePipeline {
  /** Seconds of the frame drawn last. */
  currentTime = 0;
  /** By how many seconds its pictures miss those that the timeline asks for, at most. */
  currentMiss = 0;
  /** The next frame is drawn even when it is unchanged. */
  renderIsDirty = true;
  /** The next frame drawn is the first of its draft. */
  renderDraftIsDirty = true;
  private lastIdentity: string | undefined;

  constructor(
    private readonly parts: FramePipelineParts,
    private readonly tell: TellPage,
  ) {}

  /** The next frame is drawn, and told of, even when it has no pictures either. */
  forgetLastFrame(): void {
    this.lastIdentity = undefined;
  }

  /**
   * Waits for the pictures at most `deadline` seconds. `isWanted` tells, once they are there, whether
   * the frame may still be drawn: the draft may have changed meanwhile.
   */
  async render(time: number, deadline: number, isWanted: () => boolean): Promise<FrameResult> {
    const { events, renderer } = this.parts;
    const start = performance.now();
    const units = await this.fetch(time, deadline);
    const decodedImagePtsDiff = units.map(({ referenceId, assetPts, assetExpectedPts }) => ({
      referenceId,
      assetPtsDiff: assetPts - assetExpectedPts,
    }));
    const identity = identityOf(units);
    const isChanged =
      identity !== this.lastIdentity ||
      this.renderIsDirty ||
      this.renderDraftIsDirty ||
      time !== this.currentTime;
    if (!isChanged || !isWanted()) {
      destroyImages(units);
      logger.i(TAG, "skip render", time, identity);
      return { ...NOT_RENDERED, decodedImagePtsDiff };
    }
    const decodeCost = performance.now() - start;

    const result = await renderer.render({ subFrames: units, pts: time });
    if (result.glErrorCode !== 0) throw graphicsError(result.glErrorCode);
    if (result.isRendered) {
      this.lastIdentity = identity;
      this.currentTime = time;
      this.currentMiss = largestMiss({ decodedImagePtsDiff });
      this.renderIsDirty = false;
      if (this.renderDraftIsDirty) this.tellFirstFrame();
      this.renderDraftIsDirty = false;
    }
    const renderCost = performance.now() - start;
    const tick = { playbackTime: time, renderCost, decodeCost };
    events.emit(InternalEvents.PLAY_TICK_INERNAL_EVENT, tick);
    this.tell(KEvents.PLAYBACK_TIME_UPDATE, time);
    return { ...result, decodedImagePtsDiff };
  }

  private async fetch(time: number, deadline: number) {
    try {
      return await this.parts.videoDecoder.fetchDecodedImageUnits(time, deadline);
    } catch (error) {
      logger.i(TAG, "fetchDecodedImageUnits fail:", errorToString(error));
      throw error;
    }
  }

  private tellFirstFrame(): void {
    const { events, model } = this.parts;
    // A resize draws the empty frame of a player that has no draft yet.
    if (model.projectChangedTimestamp === 0) return;
    const cost = performance.now() - model.projectChangedTimestamp;
    logger.i(TAG, "first frame cost:", cost);
    events.emit(InternalEvents.PLAYER_FIRST_FRAME_RENDERED, cost);
    this.tell(KEvents.DRAFT_FIRST_FRAME_RENDERED, cost);
  }
}

/** By how many seconds the pictures of a frame miss those that the timeline asks for, at most. */
export function largestMiss({ decodedImagePtsDiff }: Pick<FrameResult, "decodedImagePtsDiff">) {
  return Math.max(0, ...decodedImagePtsDiff.map(({ assetPtsDiff }) => Math.abs(assetPtsDiff)));
}

/** Frames with the same pictures of the same assets look the same. */
function identityOf(units: readonly DecodedImageUnit[]): string {
  return units
    .map(({ referenceId, assetPts }) => `${referenceId}@${Math.round(assetPts * 1000)}`)
    .join();
}

function graphicsError(glErrorCode: number): ErrorInfo {
  return Object.assign(new ErrorInfo("renderFrame error"), {
    category: ErrorCategory.RENDER_ERROR,
    code: ErrorCode.RENDER_GL_ERROR_CODE,
    subCode: glErrorCode,
  });
}
