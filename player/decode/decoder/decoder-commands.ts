import { createWorkerLogger, DEFAULT_LOG_LEVEL, type Logger } from "#logging";
import { EngineEmitter, KEvents } from "#player/base";
import type { DecoderEvents } from "../contracts.ts";
import {
  type DecoderMessage,
  planeBuffers,
  VideoWorkerCommand,
  type WorkerScope,
} from "../worker-messages.ts";
import { VideoDecInline } from "./video-dec-inline.ts";

/** Events that are answered with a copy of their payload. `DECODER_FRAME` stays inside. */
const copied = [
  KEvents.DEC_INIT_COMPLETE,
  KEvents.DECODER_SEEK,
  KEvents.RENDERER_BUF_EXPIRED,
  KEvents.DECODER_DATA_END,
  KEvents.DECODER_BUF_LOW,
  KEvents.DECODER_DROP_FRAME,
  KEvents.DECODER_MEDIA_INFO,
  KEvents.ERROR,
] as const;

/** Answers the function that obeys the page's commands in a worker. Replies go to `scope`. */
export function createDecoderCommands(scope: WorkerScope): (message: DecoderMessage) => void {
  const emitter = new EngineEmitter<DecoderEvents>();
  let logger: Logger | undefined;
  let decoder: VideoDecInline | undefined;

  for (const event of copied) emitter.on(event, (data) => scope.postMessage({ event, data }));
  emitter.on(KEvents.DECODER_IMG, (data) => {
    const transfer = planeBuffers(data.frame);
    scope.postMessage({ event: KEvents.DECODER_IMG, data }, { transfer });
  });

  return (message) => {
    if (message.cmd === VideoWorkerCommand.DESTROY) {
      // The page ends the worker right after this, and all that is in it. Browsers leave threads behind
      // when the library ends its own at the same moment.
      emitter.removeAllListeners();
      return;
    }
    if (message.cmd === VideoWorkerCommand.INIT_265) {
      const { config, contextId, hasExternalLogger } = message;
      const level = config.logLevel ?? DEFAULT_LOG_LEVEL;
      logger ??= createWorkerLogger({
        scope,
        level,
        contextId,
        hasExternalLogger,
        threadName: "vd",
      });
      decoder?.destroy();
      decoder = new VideoDecInline(logger, emitter);
    }
    // While the library is on its way there is nothing to seek in.
    if (!decoder && message.cmd === VideoWorkerCommand.SEEK)
      emitter.emit(KEvents.DECODER_SEEK, { hitCache: false, id: message.id });
    if (decoder) obeyDecoder(decoder, message);
  };
}

/** Carries out one command, wherever the decoder runs. */
export function obeyDecoder(decoder: VideoDecInline, message: DecoderMessage): void {
  switch (message.cmd) {
    case VideoWorkerCommand.INIT_265:
      void decoder.init(message);
      break;
    case VideoWorkerCommand.APPEND_DATA:
      decoder.appendData(message.data);
      break;
    case VideoWorkerCommand.UPDATE_STATE:
      decoder.updateState(message);
      break;
    case VideoWorkerCommand.MEDIA_INFO:
      decoder.updateMediaInfo(message.mediaInfo);
      break;
    case VideoWorkerCommand.RESET:
      decoder.reset(message.decId, message.seeking);
      break;
    case VideoWorkerCommand.SEEK:
      decoder.seek(message.time, message.id);
      break;
    case VideoWorkerCommand.END_OF_DATA:
      decoder.endOfData();
  }
}
