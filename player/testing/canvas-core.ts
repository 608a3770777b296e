import { beforeEach } from "vitest";
import { type CodecType, type Decoder, KEvents } from "#player/base";
import type { CanvasProvider, DecodeContext } from "../decode/index.ts";
import { canvasCores } from "../kernel/core/mse/canvas-cores.ts";
import type { RawDataPayload } from "../pipeline/records/payloads.ts";
import type { VideoSample } from "../pipeline/records/samples.ts";

/**
 * Stands for both canvas cores in tests that call `drawWithTestCores`. Decodes nothing, but tells what it was asked for
 * and says that it has pictures when it is told to.
 */
export class TestCore implements Pick<CanvasProvider, keyof CanvasProvider> {
  static last: TestCore;
  isCanvasRenderer = true;
  waiting = true;
  decBufLow = false;
  pausedOnWaiting: boolean | undefined;
  samples: VideoSample[] = [];
  readonly calls: string[] = [];

  constructor(readonly host: DecodeContext) {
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
  get canvas() {
    return this.host.cOutput?.pageCanvas;
  }
  start() {}
  stop() {}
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

/** For the whole test file: each runs in a page of its own. */
export function drawWithTestCores(): void {
  Object.assign(canvasCores, { compressed: TestCore, raw: TestCore });
  beforeEach(() => void Reflect.deleteProperty(TestCore, "last"));
}
