import { beforeEach, expect, onTestFinished, test } from "vitest";
import { type CodecType, type Decoder, KEvents, VideoRendererType } from "#player/base";
import type { RawDataPayload } from "#player/pipeline";
import { createTestPlayer } from "#player/testing/kernel-player";
import { mediaAddress } from "#testing/browser";
import { type CanvasCore, type CanvasHost, softwareDecoding } from "../../software-decoding.ts";

/** Decodes nothing, but tells what it was asked for and says that it has pictures when it is told to. */
class TestCore implements CanvasCore {
  static last: TestCore;
  isCanvasRenderer = true;
  waiting = true;
  decBufLow = false;
  pausedOnWaiting?: boolean;
  units = 0;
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
    this.units += samples.length;
  }
  seek(sec: number) {
    this.calls.push(`seek ${sec}`);
  }
  start() {}
  onParsingData() {}
  endOfData() {}
  setMediaInfo() {}
  heartbeat() {}
  seekWithLoad() {}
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

beforeEach(() => {
  const real = { ...softwareDecoding };
  Object.assign(softwareDecoding, { VideoDecProxy: TestCore, CanvasOutput: TestOutput });
  onTestFinished(() => {
    for (const name of ["VideoDecProxy", "CanvasOutput"])
      Reflect.deleteProperty(softwareDecoding, name);
    Object.assign(softwareDecoding, real);
  });
});

test("the canvas shows what the element can't decode, and the sound waits for it", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("film-hevc.mp4"));
  // The parameter sets, and the pictures of ten seconds.
  await expect.poll(() => TestCore.last?.units).toBe(251);
  const core = TestCore.last;
  expect(core.calls).toEqual(["init hevc 8", "wasm from 0"]);
  expect(heard("videoRendererChange")).toMatchObject([
    { enabled: true, type: "canvas", canvas: expect.any(HTMLCanvasElement) },
  ]);
  // Without pictures "play" is only remembered.
  await video.play();
  expect([video.paused, core.pausedOnWaiting]).toEqual([true, false]);
  video.pause();
  expect(core.pausedOnWaiting).toBe(true);
  core.showPictures();
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  await video.play();
  video.currentTime = 7;
  await expect.poll(() => core.calls.at(-1)).toBe("seek 7");

  // Starved: the element waits without the viewer's doing.
  Object.assign(core, { waiting: true, pausedOnWaiting: false });
  core.host.evt.emit(KEvents.DECODER_WAITING, undefined);
  expect(video.paused).toBe(true);
  expect(core.pausedOnWaiting).toBe(false);

  kernel.load(mediaAddress("film.mp4"));
  expect(core.calls.at(-1)).toBe("destroy");
  await expect.poll(() => video.videoWidth).toBe(640);
  expect(heard("error")).toEqual([]);
});

test("without a decoder such a film is an error that says so", async () => {
  Reflect.deleteProperty(softwareDecoding, "VideoDecProxy");
  const { kernel, heard } = createTestPlayer();
  kernel.load(mediaAddress("film-hevc.mp4"));
  await expect.poll(() => heard("error")).toHaveLength(1);
  expect(heard("error")).toMatchObject([{ details: 108, reason: "buildin hevc dec no width." }]);
});
