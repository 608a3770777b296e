import { expect, onTestFinished, test, vi } from "vitest";
import { KEvents, StreamType } from "#player/base";
import { MuxWorkerCommand, type MuxWorkerMessage } from "#player/pipeline";
import { mediaAddress } from "#testing/browser";
import type { KernelEvents } from "../bus/kernel-events.ts";
import type { KernelOptions } from "../context/config.ts";
import { LoaderStats } from "../net/request.ts";
import { PlayerContext } from "../owner/player-context.ts";
import { Fragment } from "../source/fragment.ts";
import { DemuxFeeder } from "./demux-feeder.ts";
import type { ReceivedPart } from "./feeder.ts";
import { MultipartFeeder } from "./multipart-feeder.ts";

function createContext(options: KernelOptions = {}): PlayerContext {
  const context = new PlayerContext(options, document.createElement("video"));
  onTestFinished(() => context.destroy());
  return context;
}

function partOf(frag: Fragment, fields: Partial<ReceivedPart> = {}): ReceivedPart {
  const context = { url: "", responseType: "arraybuffer", frag } as const;
  return { context, stats: new LoaderStats(), ...fields };
}

async function fetchFilm(): Promise<Uint8Array<ArrayBuffer>> {
  return new Uint8Array(await (await fetch(mediaAddress("film.ts"))).arrayBuffer());
}

test.each([true, false])("a film goes through the pipeline, worker: %s", async (webWorker) => {
  const context = createContext({ webWorker });
  const heard: string[] = [];
  const segments: KernelEvents["parsingData"][] = [];
  for (const event of [KEvents.DEMUXER_DETECTED, KEvents.PARSED_DATA, KEvents.LOAD_END])
    context.evt.on(event, () => heard.push(event));
  context.evt.on(KEvents.PARSING_DATA, (data) => segments.push(data));
  const feeder = new DemuxFeeder(context, StreamType.MAIN);
  onTestFinished(() => feeder.destroy());
  feeder.init();

  const frag = new Fragment();
  feeder.onFragLoaded(partOf(frag, { data: await fetchFilm() }));
  feeder.end();
  feeder.end();
  // What is under way now belongs to a place that has been left.
  feeder.reset(true);
  frag.start = 100;
  feeder.onFragLoaded(partOf(frag, { data: await fetchFilm(), discontinuity: true }));
  feeder.end();
  await expect.poll(() => heard.at(-1)).toBe(KEvents.LOAD_END);

  const [old, current] = [true, undefined].map((expired) =>
    segments.filter((data) => data.expired === expired).flatMap((data) => data.segments),
  );
  if (webWorker) {
    expect(old?.length).toBeGreaterThan(0);
    expect(heard.filter((event) => event === KEvents.LOAD_END)).toHaveLength(1);
  }
  expect(current?.at(-1)?.endPTS).toBeCloseTo(110, 0);
  expect(heard.filter((event) => event === KEvents.DEMUXER_DETECTED)).toHaveLength(1);
});

test("the first pictures don't wait for all of a large part, whose rest a jump makes void", async () => {
  const context = createContext({ webWorker: false });
  const feeder = new DemuxFeeder(context, StreamType.MAIN);
  onTestFinished(() => feeder.destroy());
  feeder.init();
  const ends: (number | undefined)[] = [];
  context.evt.on(KEvents.PARSING_DATA, ({ segments, expired }) => {
    if (expired) return;
    ends.push(segments.at(-1)?.endPTS);
    feeder.reset(true);
  });
  feeder.onFragProgress(partOf(new Fragment(), { data: await fetchFilm(), progress: true }));
  expect(ends).toHaveLength(1);
  expect(ends[0]).toBeLessThan(8);
});

test("a worker that fails is an error that the recovery rules know", () => {
  const context = createContext({ src: "a.flv" });
  const worker = context.stat.muxWorker;
  const errors: unknown[] = [];
  context.evt.on(KEvents.ERROR, (error) => errors.push(error));
  const feeder = new DemuxFeeder(context, StreamType.MAIN);
  feeder.init();
  worker?.dispatchEvent(new ErrorEvent("error", { message: "broken" }));
  feeder.destroy();
  worker?.dispatchEvent(new ErrorEvent("error", { message: "too late" }));
  expect(errors).toMatchObject([{ type: "muxError", details: 304, reason: "broken", fatal: true }]);
});

test("a worker that failed before it was needed is replaced", () => {
  const context = createContext({ src: "a.flv" });
  const worker = context.stat.muxWorker;
  if (!worker) throw new Error("no worker");
  const post = vi.spyOn(worker, "postMessage");
  worker.dispatchEvent(new ErrorEvent("error"));
  const feeder = new DemuxFeeder(context, StreamType.MAIN);
  onTestFinished(() => feeder.destroy());
  feeder.init();
  expect(post).not.toHaveBeenCalled();
});

/** The pushes of a playlist's fragments: "T" starts a track, "D" a time base, "C" continues. */
function pushesOf(isLive: boolean, parts: (Partial<Fragment> & { follows?: true })[]): string[] {
  const context = createContext({ src: "a.m3u8", isLive });
  const worker = context.stat.muxWorker;
  if (!worker) throw new Error("no worker");
  const post = vi.spyOn(worker, "postMessage");
  const feeder = new MultipartFeeder(context, StreamType.MAIN);
  feeder.init();
  for (const { follows, ...fields } of parts) {
    const frag = Object.assign(new Fragment(), { duration: 2 }, fields);
    feeder.onFragLoaded(partOf(frag, { remuxContiguous: follows }));
  }
  feeder.destroy();
  const messages: MuxWorkerMessage[] = post.mock.calls.map(([message]) => message);
  return messages.flatMap((message) => {
    if (message.cmd !== MuxWorkerCommand.PUSH) return [];
    const { trackSwitch, discontinuity, contiguous, timeOffset } = message;
    const flags = `${trackSwitch ? "T" : ""}${discontinuity ? "D" : ""}${contiguous ? "C" : ""}`;
    return [`${flags}${timeOffset}`];
  });
}

test.each([
  ["one after the other", false, [{ sn: 5 }, { sn: 6, start: 2 }], ["TD0", "C2"]],
  ["a gap", false, [{ sn: 5 }, { sn: 7, start: 4 }], ["TD0", "4"]],
  ["a gap of a live stream", true, [{ sn: 5 }, { sn: 7, start: 4 }], ["TD0", "D4"]],
  ["a gap to be closed", false, [{ sn: 5 }, { sn: 7, start: 4, follows: true }], ["TD0", "C2"]],
  ["another level", false, [{ sn: 5 }, { sn: 6, level: 1, start: 2 }], ["TD0", "T2"]],
  [
    "a new time base",
    false,
    [{ sn: 5 }, { sn: 6, cc: 1, start: 3, startDTS: 2.9 }],
    ["TD0", "DC3"],
  ],
] as const)("fragments: %s", (_, isLive, parts, pushes) => {
  expect(pushesOf(isLive, [...parts])).toEqual(pushes);
});
