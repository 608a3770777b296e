import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  CoreType,
  createErrorRecord,
  ErrorDetails,
  type ErrorRecord,
  ErrorTypes,
  KEvents,
} from "#player/base";
import type { RetryEvent } from "../context/retry-record.ts";
import { PlayerContext } from "../owner/player-context.ts";
import { Level } from "../source/level.ts";
import type { FallbackType } from "./fallback-type.ts";
import { FlvLiveReload } from "./flv-live-reload.ts";
import { createFallback, type SimpleFallbackType } from "./rules.ts";
import { SwapToNative } from "./swap-core.ts";

let context: PlayerContext;
let retries: RetryEvent[];
let passedOn: ErrorRecord[];

beforeEach(() => {
  context = new PlayerContext({ webWorker: false }, document.createElement("video"));
  context.setSrc("https://a.example/a.mp4");
  context.stat.coreType = CoreType.mse;
  context.lctx.levels = [new Level("main")];
  retries = [];
  passedOn = [];
  context.evt.on(KEvents.RETRY, (event) => retries.push(event));
  context.evt.on(KEvents.ERROR, (error) => {
    if (!error.preventFollowUp) passedOn.push(error);
  });
});

afterEach(() => context.destroy());

function register(...kinds: SimpleFallbackType[]) {
  const reload = vi.fn();
  for (const kind of kinds)
    context.fallback.register(kind, createFallback(kind, context).setRetryFunc(reload));
  return reload;
}

function fail(details: ErrorDetails, reason = "", extra: Partial<ErrorRecord> = {}): void {
  const isNetwork = details === ErrorDetails.LOAD_ERROR;
  const type = isNetwork ? ErrorTypes.NETWORK_ERROR : ErrorTypes.MEDIA_ERROR;
  context.evt.emit(KEvents.ERROR, createErrorRecord(type, details, reason, extra));
}

const used = (): (FallbackType | undefined)[] => retries.map(({ fallback }) => fallback);

test("an address is tried once, then the next rule, then the caller hears of it", () => {
  context.lctx.current?.url.push("backup");
  const reload = register("useBackup", "naluStartCode");
  context.video.currentTime = 7.5;
  reload.mockImplementation(() => {
    context.video.currentTime = 0;
  });
  fail(ErrorDetails.LOAD_ERROR, "x", { statusCode: 404 });
  expect(context.lctx.currentUrl).toBe("backup");
  expect(reload).toHaveBeenCalledOnce();
  expect(retries).toMatchObject([
    { type: "backup", core: "mse", pos: 7, code: 1004, errorData: { preventFollowUp: true } },
  ]);
  fail(ErrorDetails.LOAD_ERROR);
  expect(passedOn).toHaveLength(1);
});

test("a reload that could not be started leaves the error to the next rule", () => {
  context.stat.multipart = true;
  const rule = createFallback("useBackupMultipart", context).setRetryFunc(() => false);
  context.fallback.register("useBackupMultipart", rule);
  fail(ErrorDetails.LOAD_ERROR);
  expect(passedOn).toHaveLength(1);
  expect(rule.getAvailable()).toBe(true);
});

test("trouble with the sound changes its codec, not the pictures", () => {
  context.stat.audioCodec = "mp4a.40.2";
  register("swapRemuxType", "swapAudioCodecStr");
  fail(ErrorDetails.VIDEO_ERROR_3, "AUDIO renderer");
  expect(used()).toEqual(["swapAudioCodecStr"]);
  expect(context.stat.audioCodec).toBe("mp4a.40.5");
  fail(ErrorDetails.VIDEO_ERROR_3, "video decoder");
  expect(passedOn).toHaveLength(1);
});

test("pictures that can't be decoded are dropped up to the next key frame", () => {
  vi.spyOn(context.streamTime, "getKeyFrameTime").mockReturnValue({
    key: true,
    pts: 4,
    cts: 0,
    originPTS: 104,
  });
  register("dropVFrame");
  fail(ErrorDetails.VIDEO_ERROR_3, "video decoder");
  expect(context.lctx.current?.dropVideo).toEqual([{ keyframePTS: 104 }]);
  expect(used()).toEqual(["dropVFrame"]);
});

test("a live FLV stream is loaded anew only if it doesn't go on before its buffer is empty", async () => {
  context.setSrc("https://a.example/live.flv");
  context.stat.coreType = CoreType.mse;
  vi.spyOn(context, "bufferedSec", "get").mockReturnValue(0.3);
  const reload = vi.fn();
  const reconnect = vi.fn<(onBack: () => void) => void>();
  const rule = new FlvLiveReload(context, reconnect).setRetryFunc(reload);
  context.fallback.register("flvLiveReload", rule);
  for (let i = 0; i < 5; i++) fail(ErrorDetails.LOAD_ERROR);
  expect([reconnect.mock.calls.length, reload.mock.calls.length]).toEqual([3, 0]);
  await expect.poll(() => reload.mock.calls.length).toBe(1);

  fail(ErrorDetails.LOAD_ERROR);
  reconnect.mock.lastCall?.[0]();
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect([reconnect.mock.calls.length, reload.mock.calls.length]).toEqual([4, 1]);

  fail(ErrorDetails.LOAD_ERROR);
  fail(ErrorDetails.LOAD_ERROR, "gone", { statusCode: 404 });
  expect(reconnect).toHaveBeenCalledTimes(5);
});

test("a live FLV stream connects again so often, however often its rule is registered", async () => {
  context.setSrc("https://a.example/live.flv");
  context.stat.coreType = CoreType.mse;
  const reload = vi.fn();
  const rule = new FlvLiveReload(context).setRetryFunc(reload);
  const registration = context.fallback.register("flvLiveReload", rule);
  fail(ErrorDetails.LOAD_ERROR);
  fail(ErrorDetails.LOAD_ERROR);
  await expect.poll(() => reload.mock.calls.length).toBe(1);
  expect(used()).toHaveLength(2);
  registration.destroy();
  context.fallback.register("flvLiveReload", rule.setRetryFunc(reload));
  for (const calls of [2, 3]) {
    fail(ErrorDetails.LOAD_ERROR);
    await expect.poll(() => reload.mock.calls.length).toBe(calls);
  }
  fail(ErrorDetails.LOAD_ERROR);
  expect(passedOn).toHaveLength(1);

  context.setSrc("https://a.example/other.flv");
  context.stat.coreType = CoreType.mse;
  context.fallback.register("flvLiveReload", rule.setRetryFunc(reload));
  fail(ErrorDetails.LOAD_ERROR);
  expect(passedOn).toHaveLength(1);
});

test.each([
  [ErrorDetails.DEMUX_NOT_FOUND, "no demux", {}, true],
  [ErrorDetails.SOURCEBUFFER_ERROR, "", {}, true],
  [ErrorDetails.REMUX_ERROR, "damaged mp4", {}, true],
  [ErrorDetails.LOAD_ERROR, "Failed to fetch", { statusCode: 0 }, true],
  [ErrorDetails.LOAD_ERROR, "connectTimeout", { statusCode: 0 }, false],
  [ErrorDetails.LOAD_ERROR, "", { statusCode: 404 }, false],
  [ErrorDetails.VIDEO_ERROR_4, "CHUNK_DEMUXER_ERROR_APPEND_FAILED", {}, true],
])("error %s '%s' %j leaves the film to the element: %s", (details, reason, extra, isLeft) => {
  const reload = vi.fn();
  context.fallback.register("swapCore", new SwapToNative(context).setRetryFunc(reload));
  fail(details, reason, extra);
  expect(reload).toHaveBeenCalledTimes(isLeft ? 1 : 0);
  expect(context.stat.native).toBe(isLeft);
});

test("a film that has begun to come isn't left to the element for want of a network", () => {
  const reload = vi.fn();
  context.fallback.register("swapCore", new SwapToNative(context).setRetryFunc(reload));
  const url = "https://a.example/a.mp4";
  context.stat.knownHosts.add("a.example");
  fail(ErrorDetails.LOAD_ERROR, "Failed to fetch", { statusCode: 0, url });
  expect(passedOn).toHaveLength(1);
  fail(ErrorDetails.LOAD_ERROR, "Failed to fetch", { statusCode: 0, url: "https://b.example/" });
  expect(reload).toHaveBeenCalledOnce();
});

test("an element that would play the sound alone gets no film", () => {
  const reload = vi.fn();
  context.fallback.register("swapCore", new SwapToNative(context).setRetryFunc(reload));
  Object.assign(context.stat, { decoder: "wasm", codecType: "hevc" });
  fail(ErrorDetails.VIDEO_ERROR_3, "Failed to send audio packet for decoding");
  expect(reload).not.toHaveBeenCalled();
  expect(passedOn).toHaveLength(1);
});
