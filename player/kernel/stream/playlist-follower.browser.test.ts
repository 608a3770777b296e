import { expect, onTestFinished, test } from "vitest";
import { KEvents, type StreamType } from "#player/base";
import { PlayerContext } from "../owner/player-context.ts";
import { PlaylistLevel } from "../source/level.ts";
import { M3u8Parser } from "../source/m3u8-parser.ts";
import { PlaylistFollower } from "./playlist-follower.ts";
import type { TrackStream } from "./track-stream.ts";

const src = "https://media.example/live.m3u8";

/** On the first of two levels, of which a live playlist has come. */
function follow(fragmentSec: number) {
  const options = { src, webWorker: false, levelNoUpdateRetry: 0 };
  const context = new PlayerContext(options, document.createElement("video"));
  const { lctx, logger } = context;
  const levels = [new PlaylistLevel(src), new PlaylistLevel(src)];
  lctx.levels = levels;
  const stream: TrackStream = {
    level: levels[0],
    index: 0,
    lastLoadedFrag: undefined,
    seek: (sec) => sec,
    levelUpdated() {},
    setDownloadEnabled() {},
    setIndex() {},
    destroy() {},
  };
  const asked: number[] = [];
  const manifest = {
    loadManifest() {},
    loadLevel: (_level: PlaylistLevel, _type: StreamType, index: number) => asked.push(index),
    destroy() {},
  };
  const tracks = { streamOf: () => stream, startFrom() {} };
  const follower = new PlaylistFollower(context, manifest, tracks);
  const lines = ["#EXTM3U", "#EXT-X-TARGETDURATION:2", `#EXTINF:${fragmentSec},`, "a.ts"];
  const details = M3u8Parser.parseLevelPlaylist(logger, lines.join("\n"), src, 0);
  follower.onLoaded("main", { details, level: 0 });
  onTestFinished(() => {
    follower.destroy();
    context.destroy();
  });
  return { context, follower, asked, details };
}

test("how far a live stream may fall behind follows from the length of its fragments", () => {
  const { context } = follow(2);
  const { stat } = context;
  expect(stat.autoPlaybackRateConf?.rule.at(-1)).toEqual({ rate: 1, lower: 0, upper: 6 });
  // Longer fragments of sound that comes apart are listed later.
  const sound = new PlaylistLevel(src);
  sound.averagetargetduration = 10;
  context.lctx.audioTracks = [sound];
  stat.avSeparated = true;
  expect(context.getLiveDelay()).toBe(30_000);
  context.setSrc("https://media.example/live.flv");
  expect(stat.autoPlaybackRateConf?.rule.at(-1)).toEqual({ rate: 1, lower: 0, upper: 5 });
});

test("a reload that was due for another level doesn't cut off a request", async () => {
  const { follower, asked } = follow(0.1);
  follower.request("main", 1);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(asked).toEqual([1]);
});

test.each([
  ["audio", true],
  ["subtitle", false],
] as const)(
  "%s that stands still ends a live stream, and so one without an address: %s",
  (type, fatal) => {
    const { context, follower, details } = follow(2);
    const errors: unknown[] = [];
    context.evt.on(KEvents.ERROR, (error) => errors.push(error));
    follower.onLoaded(type, { details, level: 0 });
    context.lctx.audioTracks = [new PlaylistLevel("")];
    context.lctx.subtitleTracks = [new PlaylistLevel("")];
    follower.request(type, 0);
    expect(errors).toMatchObject([
      { details: 402, fatal },
      { details: 102, fatal },
    ]);
  },
);
