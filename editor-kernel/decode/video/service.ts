import type { DecodeProjects } from "#editor-kernel/contract";
import type { SingleDecodeTimelineWrapper } from "../../engine/timelines.ts";
import type { MediaCache } from "../../media/media-cache.ts";
import { isVideoDecodeError, videoDecodeError } from "../../media/video-decode-error.ts";
import { type InternalEventEmitter, listen } from "../../util/emitter.ts";
import { errorToString, logger } from "../../util/log.ts";
import { ErrorCode } from "../../vocabulary/errors.ts";
import { InternalEvents } from "../../vocabulary/events.ts";
import type { VideoDecodeService } from "../video-decode-service.ts";
import { CancellationToken } from "./cancellation.ts";
import type { DecodedImageUnit, TargetOutputFormat } from "./decoded-image.ts";
import { gatherImages } from "./gather-images.ts";
import { DecodeProjectController } from "./project-controller.ts";
import type { ProjectModelStateImpl } from "./project-model-state.ts";

const TAG = "[TrackVideoDecodeServiceV2]";

/** Keeps the films and pictures near the played time ready, playing and in step with it. */
export class TrackVideoDecodeServiceImplV2 implements VideoDecodeService {
  private readonly main: DecodeProjectController;
  private readonly templates = new Map<string, DecodeProjectController>();
  private readonly stopListening: () => void;

  constructor(
    events: InternalEventEmitter,
    private readonly model: ProjectModelStateImpl,
    private readonly pool: MediaCache,
    private readonly outputFormat: TargetOutputFormat,
    private readonly warmupSeconds: number,
  ) {
    this.main = this.createController();
    this.stopListening = listen(events, {
      [InternalEvents.PLAY_START_INERNAL_EVENT]: ({ playbackOffset }) => {
        for (const controller of this.controllers) controller.playStart(playbackOffset);
      },
      [InternalEvents.PLAY_TICK_UPDATE_PLAYBACKTIME_EVENT]: ({ playing, playbackTime }) => {
        if (!playing) this.seek(playbackTime);
        else for (const controller of this.controllers) controller.playContinuousTick(playbackTime);
      },
      [InternalEvents.PLAY_STOP_INERNAL_EVENT]: () => this.onPlayStop(),
      [InternalEvents.PLAY_REST_INTERNAL_EVENT]: ({ playbackTime }) => {
        for (const controller of this.controllers) controller.warmUp(playbackTime);
      },
    });
  }

  loadDecodeProjects(projects: DecodeProjects): void {
    logger.i(TAG, "loadDecodeProjects", projects);
    this.main.loadDecodeProject(projects.main);
    for (const [key, controller] of this.templates) {
      if (projects.templates.has(key)) continue;
      logger.i(TAG, `clear template ${key}`);
      controller.destroy();
      this.templates.delete(key);
    }
    for (const [key, project] of projects.templates) {
      const controller = this.templates.get(key) ?? this.createController(key);
      this.templates.set(key, controller);
      controller.loadDecodeProject(project);
    }
  }

  /** The decode projects say it all. */
  loadDecodeTimelines(timelines: SingleDecodeTimelineWrapper[]): void {
    logger.i(TAG, "loadDecodeTimelines", timelines);
  }

  seek(time: number): void {
    for (const controller of this.controllers) controller.seekTo(time);
  }

  async fetchDecodedImageUnits(time: number, timeout: number): Promise<DecodedImageUnit[]> {
    const token = new CancellationToken();
    const deadline = setTimeout(() => token.cancel(), timeout * 1000);
    try {
      return await gatherImages(
        this.controllers.map((controller) => controller.fetchDecodedImageUnits(time, token)),
      );
    } catch (error) {
      if (!isVideoDecodeError(error, ErrorCode.CANCEL_ERROR_CODE))
        logger.e(TAG, "fetchDecodedImageUnits error:", errorToString(error));
      if (!token.cancelled) throw error;
      throw videoDecodeError(ErrorCode.TIMEOUT_ERROR_CODE, JSON.stringify(error));
    } finally {
      clearTimeout(deadline);
      token.cancel();
      token.clear();
    }
  }

  destroy(): void {
    this.stopListening();
    this.onPlayStop();
  }

  private get controllers(): DecodeProjectController[] {
    return [this.main, ...this.templates.values()];
  }

  private createController(templateKey?: string): DecodeProjectController {
    const { pool, model, outputFormat, warmupSeconds } = this;
    return new DecodeProjectController(pool, model, outputFormat, warmupSeconds, templateKey);
  }

  private onPlayStop(): void {
    for (const controller of this.controllers) controller.playStop();
  }
}

export function createTrackVideoDecodeService2(
  events: InternalEventEmitter,
  model: ProjectModelStateImpl,
  pool: MediaCache,
  outputFormat: TargetOutputFormat,
  warmupSeconds = 5,
): VideoDecodeService {
  return new TrackVideoDecodeServiceImplV2(events, model, pool, outputFormat, warmupSeconds);
}
