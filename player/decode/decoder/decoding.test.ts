/*
 * Runs real films through `VideoDecInline` on the test's own thread and checks which pictures come
 * out, when and in what order. `start` sets up a decoder whose events fill the arrays of a
 * `Running`, `accessUnits` makes the pipeline cut a file into payloads, and the tests steer with
 * `updateState`, `seek` and `reset`. Decoding goes on after these calls return, so results are
 * mostly polled for. The films come from ffmpeg, which also supplies the expected pictures of the
 * exactness test.
 */
import { execFile } from "node:child_process";
import { createHash } from "node:crypto";
import { readFile } from "node:fs/promises";
import { promisify } from "node:util";
import { expect, onTestFinished, test } from "vitest";
import { DefaultLogger, LogLevel } from "#logging";
import {
  type CodecType,
  EngineEmitter,
  type ErrorRecord,
  KEvents,
  type WasmDecoder,
} from "#player/base";
import { HevcNalType, type RawDataPayload, VvcNalType } from "#player/pipeline";
import { readLibrary } from "#player/testing/decoder-libraries";
import { createInlineFeeder } from "#player/testing/feeder";
import { makeClip, makeMedia } from "#testing";
import type { DecLib, DecoderEvents, DroppedFrames } from "../contracts.ts";
import type { DecoderState } from "../worker-messages.ts";
import { VideoDecInline } from "./video-dec-inline.ts";

DefaultLogger.setLevel(LogLevel.NONE);

/**
 * Listeners go on pushing into these same arrays after `start` has returned. Tests may empty them
 * in place, but replacing one would cut it off from its listener.
 */
interface Running {
  decoder: VideoDecInline;
  emitter: EngineEmitter<DecoderEvents>;
  /** Times of the pictures so far, in ms. */
  times: number[];
  /**
   * The Y, U and V bytes of each picture in turn, which is the layout of ffmpeg's raw video.
   */
  planes: Uint8Array[];
  errors: ErrorRecord[];
  /** The pictures at which seeks have ended. */
  landed: (number | undefined)[];
  /**
   * Collects payloads from the moment of the call, so it has to be called before the event that a
   * test waits for.
   */
  heard<Event extends keyof DecoderEvents>(event: Event): DecoderEvents[Event][];
}

async function start(
  decoderType: WasmDecoder,
  codecType: CodecType = "hevc",
  lib: DecLib = readLibrary(decoderType),
): Promise<Running> {
  const emitter = new EngineEmitter<DecoderEvents>();
  const times: number[] = [];
  const planes: Uint8Array[] = [];
  const errors: ErrorRecord[] = [];
  const landed: Running["landed"] = [];
  // The planes are kept without a copy, so a decoder that wrote into them again later would spoil
  // the comparison with ffmpeg.
  emitter.on(KEvents.DECODER_IMG, ({ frame: { format, y, u, v } }) => {
    times.push(format.pts);
    planes.push(y.bytes, u.bytes, v.bytes);
  });
  emitter.on(KEvents.ERROR, (error) => errors.push(error));
  // The seek's answer comes after its picture, so the last time seen is where it landed. It is
  // undefined if no picture has come yet.
  emitter.on(KEvents.DECODER_SEEK, () => landed.push(times.at(-1)));
  const decoder = new VideoDecInline(DefaultLogger, emitter);
  onTestFinished(() => decoder.destroy());
  // The inner constant object keeps the two policies as literal types; written directly, they
  // would widen to `string`.
  const config = {
    ...({ videoDropFramePolicy: "auto", videoDecBlockPolicy: "waiting" } as const),
    videoFrameBufferSize: 0,
    maxVideoDecThreads: 1,
    mainThreadDecoding: true,
    mainThreadRendering: true,
  };
  const sync = { dateTime: Date.now(), perfTime: performance.now() };
  const heard = <Event extends keyof DecoderEvents>(event: Event) => {
    const payloads: DecoderEvents[Event][] = [];
    emitter.on(event, (payload) => payloads.push(payload));
    return payloads;
  };
  // The listeners are on by now, so errors during `init` are recorded too. Tests of libraries that
  // fail look at `errors` right after `start`.
  await decoder.init({ id: 1, lib, config, simd: true, threads: 1, sync, codecType, decoderType });
  return { decoder, emitter, times, planes, errors, landed, heard };
}

/** What the pipeline hands out for software decoding. */
async function accessUnits(file: string) {
  const feeder = createInlineFeeder({ typeSupported: { hevc: false } });
  feeder.load(new Uint8Array(await readFile(file))).end();
  return feeder.payloads(KEvents.RAW_DATA);
}

/** For the stand-in of a codec like VVC, which gets HEVC. */
function renameKeyUnits({ samples }: RawDataPayload): void {
  // Changes the units in place, and only their type, not their bytes. The cache takes in nothing
  // before a unit of a key type, so a film whose key units go unrecognised would give no pictures
  // at all.
  const { HEVC_NAL_IDR_W_RADL, HEVC_NAL_CRA_NUT } = HevcNalType;
  for (const unit of samples.flatMap(({ units }) => units))
    if (unit.type >= HEVC_NAL_IDR_W_RADL && unit.type <= HEVC_NAL_CRA_NUT)
      unit.type = VvcNalType.VVC_NAL_UNIT_CODED_SLICE_CRA;
}

/**
 * Playback stands at 0 with room for 1000 pictures. Tests that need the decoder to be still under
 * way at their next step lower `maxFrameBufLen` to 2.
 */
const state: DecoderState = {
  streamTime: 0,
  output: "canvas",
  active: true,
  playbackRate: 1,
  frameBufLen: 0,
  maxFrameBufLen: 1000,
};

/** Without the filters that our decoders leave out, so that all pictures are the same. */
const unfiltered = "log-level=error:no-deblock=1:no-sao=1";

// Each row names the decoder, codec, pixel format, width and number of pictures, then a filter for
// ffmpeg's side where the decoder's output is meant to differ from the film, as when 10 bits
// become 8. The row that is 333 wide also gets an odd height of 181.
test.each<[WasmDecoder, CodecType, string, number, number, string?]>([
  ["tz265", "hevc", "yuv420p", 320, 8],
  ["tz265", "hevc", "yuv420p", 320, 1],
  // Streams may become deeper half-way, and keep their decoder.
  ["tz265", "hevc", "yuv420p10le", 320, 3, "scale=sws_dither=none,format=yuv420p"],
  ["h265", "hevc", "yuv420p10le", 320, 8],
  ["h265", "hevc", "yuv444p", 333, 3],
  ["h265", "hevc", "gray", 320, 3],
  ["qrx4", "qrx4", "yuv420p", 320, 8],
  // Its stand-in turns luma over when it is asked to process the picture once more.
  ["qrx6", "qrx6", "yuv420p", 320, 8, "lutyuv=255-val:val:val"],
  ["qrx30", "qrx30", "yuv420p", 320, 8],
])("%s decodes %s of %s, %i wide and %i pictures long, exactly", async (...film) => {
  // ffmpeg's `null` filter passes pictures through unchanged.
  const [kind, codec, pixels, width, count, filter = "null"] = film;
  const file = await makeMedia("exact.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc2=s=320x180:r=25",
    "-frames:v",
    `${count}`,
    "-vf",
    `format=${pixels},scale=${width}:${width === 320 ? 180 : 181}`,
    "-c:v",
    "libx265",
    "-x265-params",
    unfiltered,
    "-tag:v",
    "hvc1",
  ]);
  const { decoder, planes, times, errors } = await start(kind, codec);
  for (const payload of await accessUnits(file)) {
    if (kind === "qrx30") renameKeyUnits(payload);
    decoder.appendData(payload);
  }
  decoder.updateState(state);
  // The end is often told when everything has gone into the decoder already.
  await new Promise((resolve) => setTimeout(resolve, 50));
  decoder.endOfData();
  await expect.poll(() => times.length).toBe(count);
  // At 25 pictures per second they are 40 ms apart, so eight have to come at 0, 40 and so on up to
  // 280, in the order in which they are shown.
  expect(times).toEqual(times.map((_, index) => index * 40));
  // Node's default limit of 1 MiB would be too small: eight pictures of 320 by 180 in 4:2:0 with
  // two bytes per sample take 1,382,400 bytes. The `buffer` encoding keeps the output from being
  // decoded as text.
  const { stdout } = await promisify(execFile)(
    "ffmpeg",
    ["-v", "error", "-i", file, "-vf", filter, "-f", "rawvideo", "-"],
    { encoding: "buffer", maxBuffer: 2 ** 28 },
  );
  // One comparison covers samples, row packing and plane sizes. For `gray` it holds only if the
  // chroma planes are empty, since ffmpeg writes luma alone.
  expect(Buffer.concat(planes).equals(stdout)).toBe(true);
  expect(errors).toEqual([]);
});

test("a decoder that falls behind leaves out what playback has passed", async () => {
  const { decoder, times, heard } = await start("tz265");
  const dropped = heard("decocerDropFrame");
  for (const payload of await accessUnits(await makeClip("film-hevc.mp4")))
    decoder.appendData(payload);
  decoder.updateState({ ...state, maxFrameBufLen: 2 });
  await expect.poll(() => times.length).toBeGreaterThan(10);
  // Playback jumps far ahead of a decoder that has only just begun. `findLateTarget` then finds a
  // target well over five access units away, so the groups before the target's own can go.
  decoder.updateState({ ...state, streamTime: 8300 });
  await expect.poll(() => times.at(-1)).toBeGreaterThan(8300);
  const left = dropped.flatMap(({ frames }) => frames.map(({ pts }) => pts));
  expect(left.length).toBeGreaterThan(100);
  // A set drops duplicates, so equal sizes prove that no picture was both left out and delivered,
  // nor delivered twice.
  expect(new Set([...left, ...times]).size).toBe(left.length + times.length);
  // The group of pictures that playback is in can only be decoded from its start.
  expect(times.some((time) => time > 8000 && time < 8300)).toBe(true);
});

test("pictures that were left out come back when they are sought", async () => {
  const { decoder, times, emitter } = await start("tz265");
  // With `keyint=-1` the 100 pictures form a single group. There is no older group to skip, so
  // only pictures that nothing refers to can be left out.
  const file = await makeMedia("one-group.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc2=s=320x180:r=25:d=4",
    "-pix_fmt",
    "yuv420p",
    "-c:v",
    "libx265",
    "-x265-params",
    `${unfiltered}:keyint=-1`,
    "-tag:v",
    "hvc1",
  ]);
  for (const payload of await accessUnits(file)) decoder.appendData(payload);
  decoder.updateState({ ...state, maxFrameBufLen: 2 });
  await expect.poll(() => times.length).toBeGreaterThan(10);
  decoder.updateState({ ...state, streamTime: 2800 });
  const { frames } = await new Promise<DroppedFrames>((resolve) =>
    emitter.on(KEvents.DECODER_DROP_FRAME, resolve),
  );
  // The last picture of the first report. Its access unit is still in the cache, but to show it
  // the decoder has to begin the group anew.
  const missing = frames.at(-1)?.pts ?? 0;
  decoder.seek(missing, 1);
  await expect.poll(() => times).toContain(missing);
});

test("past its end a film is decoded from its last key picture alone", async () => {
  const { decoder, times } = await start("tz265");
  for (const payload of await accessUnits(await makeClip("film-hevc.mp4")))
    decoder.appendData(payload);
  // This has to be known for the jump below: 10,030 lies past the last access unit, and
  // `findLateTarget` falls back to the last item only when all data is there.
  decoder.endOfData();
  decoder.updateState({ ...state, maxFrameBufLen: 2 });
  await expect.poll(() => times.length).toBeGreaterThan(10);
  decoder.updateState({ ...state, streamTime: 10_030 });
  await expect.poll(() => times.at(-1)).toBe(9960);
  // The film has 250 pictures, 40 ms apart. Staying below 150 shows that the middle was skipped
  // and not decoded in a hurry.
  expect(times.length).toBeLessThan(150);
});

test("seeks are answered from what is held, also past the last picture", async () => {
  const { decoder, landed, heard } = await start("tz265");
  const answers = heard("decoderSeek");
  const ends = heard("decoderDataEnd");
  for (const payload of await accessUnits(await makeClip("film-hevc.mp4"))) {
    // The sound of many films begins earlier than their pictures.
    for (const sample of payload.samples) {
      // Samples count in seconds, so this moves the first picture to 100 ms and the last from 9960
      // to 10,060.
      sample.dts += 0.1;
      sample.pts += 0.1;
    }
    decoder.appendData(payload);
  }
  decoder.endOfData();
  const [first, last] = [100, 10_060];
  // The times go back and forth on purpose, and two lie outside the film: 0 has to land on the
  // first picture at 100, and 20,000 on the last at 10,060.
  for (const [index, time] of [7500, 2500, 0, 10_000, 4500, 20_000].entries()) {
    decoder.seek(time, index);
    await expect.poll(() => answers.at(-1)).toEqual({ hitCache: true, id: index });
    const shown = Math.min(Math.max(first, time), last);
    // A picture lasts 40 ms, so less than 50 allows the one that shows at that time, but not one
    // two places away.
    expect(Math.abs((landed.at(-1) ?? 0) - shown)).toBeLessThan(50);
  }
  expect(ends.length).toBeLessThanOrEqual(3);
});

test("pictures that come anew from the start of a film are decoded from near the time sought", async () => {
  const { decoder, times, heard, emitter } = await start("tz265");
  const answers = heard("decoderSeek");
  // The renderer drops its pictures then.
  emitter.on(KEvents.RENDERER_BUF_EXPIRED, () => times.splice(0));
  // The first payload holds the parameter sets and the second the pictures. The film is split
  // after 30 samples so that decoding can begin before the rest arrives.
  const [config, film] = await accessUnits(await makeClip("film-hevc-late.ts"));
  const begin = [config, { ...film, samples: film.samples.slice(0, 30) }];
  const rest = { ...film, samples: film.samples.slice(30) };
  // Each row gives the seek's id, its time in ms and the second in which the first remaining
  // picture has to lie. The film begins in its third second, so a seek to 1300 ends up there.
  for (const [id, time, second] of [
    [1, 8300, 8],
    [2, 1300, 3],
  ]) {
    times.length = 0;
    decoder.seek(time, id);
    // The answer comes within `seek` itself. In the first round nothing is held yet; in the second
    // the cache begins near 3000 and was loaded for 8300, so it can't tell whether 1300 has a
    // picture.
    expect(answers.at(-1)).toEqual({ hitCache: false, id });
    decoder.reset(id + 1, true);
    decoder.updateState({ ...state, streamTime: time, maxFrameBufLen: 2 });
    for (const payload of begin) decoder.appendData(payload);
    // Waits until pictures from the film's beginning are out, so that the rest reaches a decoder
    // that is already at work and has to move on to the time sought.
    await expect.poll(() => times.length).toBeGreaterThan(0);
    decoder.appendData(rest);
    await expect.poll(() => answers.at(-1)).toEqual({ hitCache: true, id });
    expect(Math.floor(times[0] / 1000)).toBe(second);
  }
  // By now it is known that nothing comes before the first one.
  decoder.seek(2000, 3);
  await expect.poll(() => answers.at(-1)).toEqual({ hitCache: true, id: 3 });
});

test("pictures between two groups are decoded from the first of them", async () => {
  const { decoder, times } = await start("tz265");
  // Key pictures come every 25 pictures, at 0, 1000, 2000 ms and so on. Open groups with four B
  // pictures put those at 3840 to 3960 after the key picture of 4000 in decoding order, though
  // they are shown before it.
  const file = await makeMedia("open-groups.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc2=s=320x180:r=25:d=5",
    "-pix_fmt",
    "yuv420p",
    "-c:v",
    "libx265",
    "-tag:v",
    "hvc1",
    "-x265-params",
    `${unfiltered}:keyint=25:open-gop=1:bframes=4:b-adapt=0:scenecut=0`,
  ]);
  for (const payload of await accessUnits(file)) decoder.appendData(payload);
  decoder.seek(4500, 1);
  // Follows at once, without waiting for the first seek. The key picture at 4000 is shown later
  // than 3920, so `VideoDecCache.seek` has to go back one more, to 3000.
  decoder.seek(3920, 2);
  await expect.poll(() => times).toContain(3920);
});

test("whoever hears the end of a seek may seek again at once", async () => {
  const { decoder, times, emitter } = await start("tz265");
  for (const payload of await accessUnits(await makeClip("film-hevc.mp4")))
    decoder.appendData(payload);
  // The second seek starts inside the event of the first, so whatever the decoder does after
  // emitting must not undo it. The check of the id keeps the listener from seeking forever.
  emitter.on(KEvents.DECODER_SEEK, ({ id }) => {
    if (id === 1) decoder.seek(2500, 2);
  });
  decoder.seek(7500, 1);
  // The picture at 2480 lasts until 2520, so it is the one that shows at 2500.
  await expect.poll(() => times).toContain(2480);
});

test("damaged pictures cost themselves, and no more", async () => {
  const { decoder, times, errors, heard } = await start("tz265");
  const ends = heard("decoderDataEnd");
  for (const payload of await accessUnits(await makeClip("film-hevc.mp4"))) {
    // Only the second half of each unit is overwritten, so headers stay readable and units keep
    // their types. The bounds are in seconds and spare the picture at 2 s itself.
    for (const { units, pts } of payload.samples)
      if (pts > 2 && pts < 4) for (const { data } of units) data.fill(0x55, data.length / 2);
    decoder.appendData(payload);
  }
  decoder.endOfData();
  decoder.updateState(state);
  await expect.poll(() => ends.length).toBe(1);
  await expect.poll(() => times.at(-1)).toBeGreaterThan(9900);
  // 49 of the 250 pictures are damaged, those from 2040 to 3960 ms. That leaves 201, and the limit
  // allows for about ten more to be lost.
  expect(times.length).toBeGreaterThan(190);
  expect(errors.filter(({ fatal }) => fatal)).toEqual([]);
});

test("a library that keeps all its pictures back is given up", async () => {
  // Each decode call sets the flag that asks for another call, and no picture is ever handed out.
  // A loop that only followed the flag would never end.
  const script = `const VeskDec265 = async () => {
    const HEAPU8 = new Uint8Array(64);
    const nothing = () => 0;
    return {
      ...{ HEAPU8, getValue: nothing, _malloc: () => 8, _free: nothing },
      ...{ _de265_new_decoder: () => 1, _de265_free_decoder: nothing },
      ...{ _de265_set_parameter_bool: nothing, _de265_get_next_picture: nothing },
      _de265_decode: (decoder, more) => ((HEAPU8[more] = 1), 9),
    };
  };`;
  const module = new Uint8Array();
  // The digests are made from this very script and module, so the check of known files lets them
  // through and the failure comes from the decoding itself.
  const digests = [script, module].map((file) => createHash("sha256").update(file).digest("hex"));
  const lib = { js: { url: "", data: script }, wasm: { url: "", data: module }, digests };
  // No film is appended, so the error has to come up while the decoder is being set up.
  const { errors } = await start("h265", "hevc", lib);
  expect(errors).toMatchObject([{ fatal: true, reason: expect.stringContaining("full") }]);
});

test("nothing runs that isn't known", async () => {
  const lib = readLibrary("tz265");
  // One more line changes the script's digest. If the script were run all the same, the line would
  // leave a mark on `globalThis`, which the last expectation looks for.
  lib.js.data += "\nglobalThis.hasRun = true;";
  const { errors } = await start("tz265", "hevc", lib);
  expect(errors).toMatchObject([{ details: 601, fatal: true }]);
  expect(errors[0].reason).toContain("isn't one that this application knows");
  expect(globalThis).not.toHaveProperty("hasRun");
});
