import { expect, test } from "vitest";
import { CodecType, Decoder, KEvents, VideoRendererType } from "#player/base";
import { createDecodeStage, type DecodeStage } from "#player/testing/decode-stage";
import { createInlineFeeder } from "#player/testing/feeder";
import { mediaAddress, secondOfColour } from "#testing/browser";
import { VideoDecProxy } from "./video-dec-proxy.ts";

/** Starts the core and gives it the whole film, as the kernel does. */
async function play(stage: DecodeStage, film: string, bitDepth = 8): Promise<VideoDecProxy> {
  const answer = await fetch(mediaAddress(film));
  const feeder = createInlineFeeder({ typeSupported: { hevc: false } });
  feeder.load(new Uint8Array(await answer.arrayBuffer())).end();
  stage.cOutput.updateRendererType(VideoRendererType.canvas);
  const core = new VideoDecProxy(stage.context);
  core.init(CodecType.hevc, bitDepth);
  stage.context.evt.emit(KEvents.VIDEO_RENDERER_CHANGE, { enabled: true, type: "canvas" });
  core.decoderChange(Decoder.wasm, 0);
  for (const data of feeder.payloads(KEvents.PARSING_DATA)) core.onParsingData(data);
  for (const data of feeder.payloads(KEvents.RAW_DATA)) core.appendData(data);
  core.endOfData();
  return core;
}

const secondShown = (stage: DecodeStage) => {
  const [red, green, blue] = stage.pixelAt(0.05, 0.1);
  return secondOfColour(red, green, blue);
};

test("a seek shows the picture of that time, the last one included", async () => {
  const stage = createDecodeStage("film.mp4");
  const core = await play(stage, "film-hevc.mp4");
  const answers = stage.collect(KEvents.DECODER_SEEK);
  const rend = stage.collect(KEvents.RENDERER_SEEK);
  const ready = stage.collect(KEvents.DEC_VIDEO_READY);
  await expect.poll(() => ready.length).toBeGreaterThan(0);
  const log: unknown[] = [];
  let id = 0;
  const ev = (
    [
      "rendererDraw",
      "rendererBufUpdate",
      "decVideoReady",
      "decoderWaiting",
      "rendererSeek",
      "decoderSeek",
      "rendererBufExpired",
    ] as const
  ).map((n) => [n, stage.collect(n)] as const);
  for (const sec of [7.5, 2.5, 2.6, 9.98, 0, 10, 4.5]) {
    const start = performance.now();
    stage.video.currentTime = sec;
    core.seek(sec, ++id);
    await expect
      .poll(() => [...answers, ...rend].some((a) => a.id === id && a.hitCache), { timeout: 5000 })
      .toBe(true)
      .catch((e) => log.push("no answer"));
    const wait = performance.now() - start;
    await new Promise((r) => setTimeout(r, 800));
    log.push([
      sec,
      secondShown(stage),
      ev.map(([n, l]) => `${n} ${l.length} ${JSON.stringify(l.at(-1))}`).join(" | "),
      Math.round(wait),
      rend.at(-1)?.hitCache,
      stage.pixelAt(0.05, 0.1),
    ]);
  }
  core.destroy();
  expect(stage.errors).toEqual([]);
  expect(log).toEqual([]);
});
test.each([
  ["film-hevc.mp4", 8, {}],
  ["film-hevc-10bit.mp4", 10, {}],
  ["film-hevc.mp4", 8, { mainThreadDecoding: true, mainThreadRendering: true }],
])("%s of %s bits is shown in step with the sound, %o", async (film, bits, options) => {
  const stage = createDecodeStage("film.mp4", options);
  const ready = stage.collect(KEvents.DEC_VIDEO_READY);
  const drawn = stage.collect(KEvents.RENDERER_DRAW);
  const waits = stage.collect(KEvents.DECODER_WAITING);
  const img = stage.collect(KEvents.DECODER_IMG);
  const core = await play(stage, film, bits);
  await expect.poll(() => ready.length).toBeGreaterThan(0);
  await stage.video.play();
  await expect.poll(() => stage.video.currentTime).toBeGreaterThan(3.5);
  const report = JSON.stringify([
    stage.errors,
    ready.length,
    waits.length,
    img.length,
    img.at(-1)?.droped,
    drawn.length,
    drawn.at(-1),
    stage.context.stat,
    stage.pixelAt(0.05, 0.1),
    stage.video.currentTime,
  ]);
  expect(secondShown(stage), report).toBe(Math.floor(stage.video.currentTime));
  core.destroy();
  expect(stage.errors).toEqual([]);
});
