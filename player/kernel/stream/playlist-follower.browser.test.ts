import { expect, test } from "vitest";
import { PlayerContext } from "../context/player-context.ts";
import { PlaylistLevel } from "../source/level.ts";
import { parseLevelPlaylist } from "../source/m3u8-parser.ts";
import { PlaylistFollower } from "./playlist-follower.ts";
import type { TrackStream } from "./track-stream.ts";

const playlist = `#EXTM3U
#EXT-X-TARGETDURATION:2
#EXTINF:2,
a.ts
#EXTINF:2,
b.ts`;

test("how far a live stream may fall behind follows from the length of its fragments", () => {
  const src = "https://media.example/live.m3u8";
  const context = new PlayerContext({ src, webWorker: false }, document.createElement("video"));
  const { lctx, logger, stat } = context;
  const level = new PlaylistLevel(src);
  lctx.levels = [level];
  const stream: TrackStream = {
    ...{ level, index: 0, lastLoadedFrag: undefined, seek: (sec) => sec },
    ...{ levelUpdated() {}, setDownloadEnabled() {}, setIndex() {}, destroy() {} },
  };
  const tracks = { streamOf: () => stream, startFrom() {} };
  const follower = new PlaylistFollower(context, undefined, tracks);
  follower.onLoaded("main", { details: parseLevelPlaylist(logger, playlist, src, 0), level: 0 });
  expect(stat.autoPlaybackRateConf?.rule.at(-1)).toEqual({ rate: 1, lower: 0, upper: 6 });
  follower.destroy();
  context.setSrc("https://media.example/live.flv");
  expect(stat.autoPlaybackRateConf?.rule.at(-1)).toEqual({ rate: 1, lower: 0, upper: 5 });
  context.destroy();
});
