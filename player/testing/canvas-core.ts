import { onTestFinished } from "vitest";
import { type CodecType, type Decoder, KEvents, VideoRendererType } from "#player/base";
import { type CanvasCore, type CanvasHost, softwareDecoding } from "../kernel/software-decoding.ts";
import type { RawDataPayload } from "../pipeline/records/payloads.ts";
import type { VideoSample } from "../pipeline/records/samples.ts";

/** Decodes nothing, but tells what it was asked for and says that it has pictures when it is told to. */
export class TestCore implements CanvasCore {
  static last: TestCore;
  isCanvasRenderer = true;
  waiting = true;
  decBufLow = false;
  pausedOnWaiting?: boolean;
  samples: VideoSample[] = [];
  readonly calls: string[] = [];

  constructor(readonly host: CanvasHost) {
    TestCore.last = this;
  }

  init(codecType: CodecType, bitDepth: number) {
    this.calls.push(`init ${codecType} ${bitDepth}`);
  }
  decoderChange(decoder: Decoder, sec: number) {
    this.calls.push(`${decoder} from ${sec}`);
  }
  appendData({ samples }: RawDataPayload) {
    this.samples.push(...samples);
  }
  seek(sec: number) {
    this.calls.push(`seek ${sec}`);
  }
  start() {}
  onParsingData() {}
  endOfData() {}
  setMediaInfo() {}
  heartbeat() {}
  seekWithLoad() {
    this.samples = [];
  }
  step() {}
  screenshot() {}
  destroy() {
    this.calls.push("destroy");
  }

  showPictures() {
    this.waiting = false;
    this.host.evt.emit(KEvents.DEC_VIDEO_READY, undefined);
  }
}

class TestOutput {
  rendererType: VideoRendererType = VideoRendererType.video;
  readonly canvas = document.createElement("canvas");
  updateRendererType(type: VideoRendererType) {
    this.rendererType = type;
  }
  reset() {
    this.rendererType = VideoRendererType.video;
  }
  destroy() {}
}

/** Stands for the software decoders until the test is over. */
export function useTestCore(): void {
  const real = { ...softwareDecoding };
  const names = ["VideoDecProxy", "YuvRenderer", "CanvasOutput"];
  Object.assign(softwareDecoding, {
    ...{ VideoDecProxy: TestCore, YuvRenderer: TestCore, CanvasOutput: TestOutput },
  });
  onTestFinished(() => {
    for (const name of names) Reflect.deleteProperty(softwareDecoding, name);
    Object.assign(softwareDecoding, real);
  });
}
