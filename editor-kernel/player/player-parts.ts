import {
  createTrackAudioDecodeService,
  type TrackAudioDecodeServiceImpl,
} from "../decode/audio/service.ts";
import { TargetOutputFormat } from "../decode/video/decoded-image.ts";
import { ProjectModelStateImpl } from "../decode/video/project-model-state.ts";
import { createTrackVideoDecodeService2 } from "../decode/video/service.ts";
import type { VideoDecodeService } from "../decode/video-decode-service.ts";
import { createTrackVideoDecodeService } from "../decode/video-first/service.ts";
import type { BlockmereModule } from "../engine/binding.ts";
import { UIMediaStorage, WorkerMediaStorage } from "../engine/media-storage.ts";
import { MediaCache } from "../media/media-cache.ts";
import { AsyncRenderer } from "../render/async-renderer.ts";
import type { PreviewRenderer } from "../render/preview-renderer.ts";
import { Renderer } from "../render/renderer.ts";
import { InternalEventEmitter } from "../util/emitter.ts";
import { errorToString, logger } from "../util/log.ts";
import { InternalEvents } from "../vocabulary/events.ts";

export interface PlayerPartOptions {
  /** The started engine; whether it has a worker decides where frames are drawn. */
  blockmereModule: BlockmereModule;
  /** True plays the sound of the elements as it is: without fades and volumes of the draft. */
  disableWebAudioPlay?: boolean;
  /** False decodes with the first-generation service. */
  useNewMtvd2?: boolean;
  /** Seconds before its start at which a film is loaded. */
  mtvdWarmupSeconds?: number;
  /** The same for sound. */
  mtadWarmupSeconds?: number;
}

/** What one player owns for its whole life. */
export interface PlayerParts {
  events: InternalEventEmitter;
  model: ProjectModelStateImpl;
  audio: AudioContext;
  /** Every sound goes through it; absent when elements play by themselves. */
  outputGain: GainNode | undefined;
  pool: MediaCache;
  videoDecoder: VideoDecodeService;
  audioDecoder: TrackAudioDecodeServiceImpl;
  renderer: PreviewRenderer;
}

export function createPlayerParts(options: PlayerPartOptions): PlayerParts {
  const { blockmereModule: module, disableWebAudioPlay = false, useNewMtvd2 = true } = options;
  const worker = module.useWebWorker ? module.worker : undefined;
  const events = new InternalEventEmitter();
  const model = new ProjectModelStateImpl();

  const audio = new AudioContext();
  const outputGain = disableWebAudioPlay ? undefined : audio.createGain();
  outputGain?.connect(audio.destination);
  events.on(InternalEvents.AUDIO_NODE_CONNECT_INERNAL_EVENT, ({ node }) => {
    if (outputGain) node.connect(outputGain);
  });
  events.on(InternalEvents.AUDIO_NODE_DISCONNECT_INERNAL_EVENT, ({ refId, node }) => {
    try {
      if (outputGain) node.disconnect(outputGain);
    } catch (error) {
      logger.w("[PreviewPlayer]", `disconnect audio ${refId}`, errorToString(error));
    }
  });

  const pool = new MediaCache(
    (media) => (outputGain ? audio.createMediaElementSource(media) : undefined),
    worker ? new WorkerMediaStorage(worker) : new UIMediaStorage(module),
  );
  const format = worker ? TargetOutputFormat.ImageBitmap : TargetOutputFormat.VideoElement;
  const { mtvdWarmupSeconds, mtadWarmupSeconds } = options;
  return {
    events,
    model,
    audio,
    outputGain,
    pool,
    videoDecoder: useNewMtvd2
      ? createTrackVideoDecodeService2(events, model, pool, format, mtvdWarmupSeconds)
      : createTrackVideoDecodeService(events, pool, format),
    audioDecoder: createTrackAudioDecodeService(events, pool, mtadWarmupSeconds),
    renderer: worker ? new AsyncRenderer(worker, events) : new Renderer(module, events),
  };
}
