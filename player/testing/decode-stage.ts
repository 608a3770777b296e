import { inject, onTestFinished } from "vitest";
import { DefaultLogger } from "#logging";
import {
  DestroyableList,
  EngineEmitter,
  type ErrorRecord,
  KEvents,
  playerSettings,
  VideoRendererType,
} from "#player/base";
import {
  CanvasOutput,
  type DecConfig,
  type DecodeContext,
  type DecodeEvents,
  type FileLoader,
} from "#player/decode";
import { mediaAddress } from "#testing/browser";

/** What stands around a canvas core in place of a kernel: an element that plays, and a bus. */
export interface DecodeStage {
  context: DecodeContext;
  video: HTMLVideoElement;
  cOutput: CanvasOutput;
  errors: ErrorRecord[];
  /** Collects the payloads of an event from now on. */
  collect<Event extends keyof DecodeEvents>(event: Event): DecodeEvents[Event][];
  /** A pixel of what the canvas shows; its place from 0 to 1. */
  pixelAt(x: number, y: number): [red: number, green: number, blue: number, alpha: number];
}

const defaults: DecConfig & DecodeContext["config"] = {
  videoDropFramePolicy: "auto",
  videoFrameBufferSize: 0,
  videoDecBlockPolicy: "waiting",
  maxVideoDecThreads: 8,
  mainThreadDecoding: false,
  mainThreadRendering: false,
  decLibConnectionTimeout: 5000,
  decLibLoadingMaxRetry: 2,
  decLibLoadingRetryDelay: 300,
};

/** `clock` names the clip that the element plays. */
export function createDecodeStage(
  clock: string,
  options: Partial<DecConfig & DecodeContext["config"]> = {},
): DecodeStage {
  playerSettings.decoderUrl = `${inject("webService").staticAddress}/decoders/`;
  const config = { ...defaults, ...options };
  const video = document.createElement("video");
  video.crossOrigin = "anonymous";
  video.muted = true;
  video.src = mediaAddress(clock);
  document.body.append(video);
  const evt = new EngineEmitter<DecodeEvents>();
  const cOutput = new CanvasOutput(DefaultLogger, config);
  const owned = new DestroyableList();
  const errors: ErrorRecord[] = [];
  evt.on(KEvents.ERROR, (error) => errors.push(error));
  evt.on(KEvents.DECODER_WAITING, () => {
    // The element's own pictures don't wait for the canvas.
    if (cOutput.rendererType === VideoRendererType.canvas) video.pause();
  });
  evt.on(KEvents.STEP, ({ time }) => {
    if (time >= 0) video.currentTime = time / 1000;
  });
  evt.on(KEvents.VIDEO_RENDERER_CHANGE, (change) => {
    if (change) cOutput.updateRendererType(change.type);
    const canvas = cOutput.pageCanvas;
    if (!canvas || canvas.isConnected) return;
    canvas.style.cssText = "width: 640px; height: 360px";
    document.body.append(canvas);
  });

  onTestFinished(() => {
    owned.destroy();
    cOutput.destroy();
    video.remove();
  });
  const context: DecodeContext = {
    id: 1,
    video,
    logger: DefaultLogger,
    evt,
    config,
    cOutput,
    get currentTime() {
      return video.currentTime;
    },
    timer: {
      addInterval: (callback, ms) => Number(setInterval(callback, ms)),
      removeInterval: (id) => clearInterval(id),
    },
    stat: { frameBufLen: 0, mainThreadRendering: config.mainThreadRendering },
    isSimdSupported: true,
    isThreadsSupported: true,
    getDecConfig: () => config,
    updateVideoPlaybackQuality: () => undefined,
    createFileLoader,
    registerLibraryReload: () => ({ destroy: () => undefined }),
  };
  return {
    context,
    video,
    cOutput,
    errors,
    collect(event) {
      const payloads: DecodeEvents[typeof event][] = [];
      evt.on(event, (payload) => payloads.push(payload));
      return payloads;
    },
    pixelAt(x, y) {
      const canvas = cOutput.pageCanvas;
      if (!canvas) throw new Error("there is no canvas");
      const { width, height } = canvas;
      const copy = new OffscreenCanvas(width, height).getContext("2d");
      copy?.drawImage(canvas, 0, 0);
      const place = [Math.floor(x * width), Math.floor(y * height)] as const;
      const [red = 0, green = 0, blue = 0, alpha = 0] =
        copy?.getImageData(...place, 1, 1).data ?? [];
      return [red, green, blue, alpha];
    },
  };
}

function createFileLoader(): FileLoader {
  const aborting = new AbortController();
  const { signal } = aborting;
  return {
    async load(request, { onEnd, onError }) {
      try {
        const answer = await fetch(request.url, { signal });
        const isText = request.responseType === "text";
        const data = await (isText ? answer.text() : answer.arrayBuffer());
        if (answer.ok) onEnd(request, data);
        else onError(request, { fatal: true, code: answer.status, errMessage: "no file" });
      } catch (failure) {
        if (!signal.aborted) throw failure;
      }
    },
    destroy: () => aborting.abort(),
  };
}
