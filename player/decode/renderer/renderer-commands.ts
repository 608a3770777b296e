/*
 * Runs a CanvasRenderer at the far end of a message channel. The init command builds the renderer,
 * and later commands reach it through obeyRenderer(), which knows nothing of the channel. Reports
 * go the other way: the renderer emits on an emitter that it shares with the listeners here, and
 * these post the events to the scope. Commands that come before the init command are dropped, as
 * there is no renderer to obey them.
 */
import { createWorkerLogger, DEFAULT_LOG_LEVEL, type Logger } from "#logging";
import { EngineEmitter, KEvents, playerSettings } from "#player/base";
import type { RendererEvents } from "../contracts.ts";
import { type RendererMessage, VideoWorkerCommand, type WorkerScope } from "../worker-messages.ts";
import { CanvasRenderer } from "./canvas-renderer.ts";

/** Events that are answered with a copy of their payload. */
const copied = [
  KEvents.STEP,
  KEvents.RENDERER_BUF_UPDATE,
  KEvents.DEC_VIDEO_READY,
  KEvents.DECODER_WAITING,
  KEvents.RENDERER_SEEK,
  KEvents.RENDERER_DRAW,
  KEvents.ERROR,
  KEvents.RENDERER_INIT_COMPLETE,
  KEvents.RENDERER_WAITING,
  KEvents.RENDERER_WAITING_END,
] as const;

/** Answers the function that obeys the page's commands in a worker. Replies go to `scope`. */
export function createRendererCommands(scope: WorkerScope): (message: RendererMessage) => void {
  const emitter = new EngineEmitter<RendererEvents>();
  let logger: Logger | undefined;
  let renderer: CanvasRenderer | undefined;

  // The listeners stand before a renderer exists, so what it emits while it is being set up is
  // posted too.
  for (const event of copied) emitter.on(event, (data) => scope.postMessage({ event, data }));
  emitter.on(KEvents.SCREENSHOT, (data) => {
    // The pixels change hands instead of being copied, which for 1920 by 1080 would be 1920 * 1080
    // * 4 = 8294400 bytes. The image can't be read here afterwards. A failed screenshot has no
    // image and transfers nothing.
    const transfer = "image" in data ? [data.image.data.buffer] : [];
    scope.postMessage({ event: KEvents.SCREENSHOT, data }, { transfer });
  });

  return (message) => {
    if (message.cmd === VideoWorkerCommand.INIT_RENDERER) {
      const { id, config, canvas, sync, contextId, hasExternalLogger } = message;
      const level = config.logLevel ?? DEFAULT_LOG_LEVEL;
      logger ??= createWorkerLogger({
        scope,
        level,
        contextId,
        hasExternalLogger,
        threadName: "vr",
      });
      // A worker has module state of its own, so a setting made on the page doesn't reach this
      // one.
      playerSettings.decoderUrl = message.decoderUrl;
      renderer = new CanvasRenderer(logger, emitter);
      renderer.init(id, config, canvas, sync);
    } else if (renderer) {
      obeyRenderer(renderer, message);
    }
    // Comes after the renderer's destroy(), so that what it emits during that call is still
    // posted.
    if (message.cmd === VideoWorkerCommand.DESTROY) emitter.removeAllListeners();
  };
}

/** Carries out one command, wherever the renderer runs. */
export function obeyRenderer(
  renderer: CanvasRenderer,
  message: Exclude<RendererMessage, { cmd: typeof VideoWorkerCommand.INIT_RENDERER }>,
): void {
  switch (message.cmd) {
    case VideoWorkerCommand.APPEND_DATA:
      renderer.append(message.frame);
      break;
    case VideoWorkerCommand.UPDATE_STATE:
      renderer.updateState(message);
      break;
    case VideoWorkerCommand.MEDIA_INFO:
      renderer.updateMediaInfo(message.mediaInfo);
      break;
    case VideoWorkerCommand.SEEK:
      renderer.seek(message.time, message.id);
      break;
    case VideoWorkerCommand.STEP:
      renderer.step(message.type);
      break;
    case VideoWorkerCommand.RESET:
      renderer.reset(message.decId, message.seeking);
      break;
    case VideoWorkerCommand.END_OF_DATA:
      renderer.endOfData(message.isEnd);
      break;
    case VideoWorkerCommand.DEC_DROP_FRAME:
      renderer.decDropFrameInfo(message.data);
      break;
    case VideoWorkerCommand.SCREENSHOT:
      renderer.screenshot(message.options);
      break;
    case VideoWorkerCommand.DESTROY:
      renderer.destroy();
  }
}
