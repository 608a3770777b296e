import { createWorkerLogger, DEFAULT_LOG_LEVEL, type Logger } from "#logging";
import { EngineEmitter, KEvents, RawDataType } from "#player/base";
import { DemuxerInline } from "../demux/dispatcher.ts";
import type { PipelineEvents, RawDataPayload } from "../records/payloads.ts";
import {
  MuxWorkerCommand,
  type MuxWorkerMessage,
  type WorkerReply,
} from "../records/worker-messages.ts";

/** The thread that the commands run on, as far as they need it. */
interface MuxScope {
  postMessage(reply: WorkerReply, options?: { transfer: ArrayBuffer[] }): void;
}

/** Events that are answered with a copy of their payload. */
const copied = [
  KEvents.VIDEO_CODEC_DETECTED,
  KEvents.PARSING_INIT_SEGMENT,
  KEvents.PARSED_DATA,
  KEvents.LOAD_END,
  KEvents.ERROR,
  KEvents.DEMUXER_DETECTED,
  KEvents.MEDIA_DEMUX,
  KEvents.METADATA,
  KEvents.KEY_FRAME_INDEXS,
  KEvents.VIDEO_FRAME_INFO,
  KEvents.MP4_NOT_FASTSTART,
] as const;

/** Answers the function that obeys the page's commands. Replies go to `scope`. */
export function createMuxCommands(scope: MuxScope): (message: MuxWorkerMessage) => void {
  const emitter = new EngineEmitter<PipelineEvents>();
  let logger: Logger | undefined;
  let dispatcher: DemuxerInline | undefined;

  for (const event of copied) {
    emitter.on(event, (data) => scope.postMessage({ event, data }));
  }
  emitter.on(KEvents.PARSING_DATA, (data) => {
    const transfer = data.segments.map(({ payload }) => payload.buffer);
    scope.postMessage({ event: KEvents.PARSING_DATA, data }, { transfer });
  });
  emitter.on(KEvents.RAW_DATA, (data) => {
    const reply = { event: KEvents.RAW_DATA, data };
    try {
      scope.postMessage(reply, { transfer: unitBuffers(data) });
    } catch {
      scope.postMessage(reply);
    }
  });

  return (message) => {
    if (message.cmd === MuxWorkerCommand.INIT) {
      const { typeSupported, config, vendor, hasExternalLogger, contextId } = message;
      const level = config.logLevel ?? DEFAULT_LOG_LEVEL;
      logger ??= createWorkerLogger({
        scope,
        level,
        contextId,
        hasExternalLogger,
        threadName: "mux",
      });
      logger.i("mux-worker", "init", message);
      dispatcher = new DemuxerInline(emitter, typeSupported, config, vendor, logger);
      return;
    }
    if (message.cmd === MuxWorkerCommand.DESTROY) {
      // Bytes may still be on their way through the browser's cipher.
      emitter.close();
      return;
    }
    if (!dispatcher) throw new Error(`"${message.cmd}" came before "init"`);
    switch (message.cmd) {
      case MuxWorkerCommand.PUSH:
        dispatcher.pushMuxData(
          message.data,
          message.decryptdata,
          message.initSegment,
          message.timeOffset,
          message.contiguous,
          message.trackSwitch,
          message.discontinuity,
          message.accurateTimeOffset,
          message.fragEnd,
          message.transmuxData,
        );
        break;
      case MuxWorkerCommand.FLUSH:
        dispatcher.flush();
        break;
      case MuxWorkerCommand.FILL_SOUND:
        dispatcher.fillSound(message.until);
        break;
      case MuxWorkerCommand.LOAD_END:
        dispatcher.end();
        break;
      case MuxWorkerCommand.UPDATE_CONFIG:
        dispatcher.updateConfig(message.config);
    }
  };
}

/** The buffers of raw access units, each once: units are often cut from the same one. */
function unitBuffers(data: RawDataPayload): ArrayBuffer[] {
  if (data.type !== RawDataType.videoFrame) return [];
  const buffers = new Set<ArrayBuffer>();
  for (const { units } of data.samples) {
    for (const { data } of units) {
      if (data.buffer instanceof ArrayBuffer) buffers.add(data.buffer);
    }
  }
  return [...buffers];
}
