import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { StreamType } from "#player/base";
import { KernelStat } from "../context/kernel-stat.ts";
import { PlaylistLevel } from "../source/level.ts";
import { LevelContext } from "../source/level-context.ts";
import { detourAfter } from "./surroundings.ts";

const { MAIN, AUDIO } = StreamType;

interface Case {
  /** The track that has another address. */
  backed?: StreamType;
  hasBroughtMedia?: boolean;
  /** Each level has a host of its own. */
  areApart?: boolean;
}

/** Two levels, of which the first is played, and sound that comes apart. */
test.each<[string, status: number, StreamType, Case, sec?: number]>([
  ["trouble of a level", 500, MAIN, {}, 6],
  ["trouble of the sound, which all levels share", 500, AUDIO, {}],
  ["a network that is gone", 0, MAIN, {}],
  [
    "a host that has brought nothing, while another one has levels too",
    0,
    MAIN,
    { areApart: true },
    6,
  ],
  ["a level that isn't there", 404, MAIN, {}, 6],
  ["something missing in a level that is there", 404, MAIN, { hasBroughtMedia: true }],
  ["a backup address", 404, MAIN, { backed: MAIN }, 0],
  ["a backup address of the pictures, which doesn't help the sound", 500, AUDIO, { backed: MAIN }],
  ["a backup address of the sound", 500, AUDIO, { backed: AUDIO }, 0],
])("%s (status %i of %s): another source is tried", (_, status, track, level, expected) => {
  const { backed, hasBroughtMedia = false, areApart = false } = level;
  const createLevel = (type: StreamType, index: number) => {
    const address = areApart ? `https://${index}.example/a.m3u8` : "a.m3u8";
    const url = backed === type ? [address, "b.m3u8"] : [address];
    return Object.assign(new PlaylistLevel("a.m3u8"), { index, url, hasBroughtMedia });
  };
  const lctx = new LevelContext(DefaultLogger, true);
  lctx.levels = [0, 1].map((index) => createLevel(MAIN, index));
  lctx.audioTracks = [createLevel(AUDIO, 0)];
  const stat = Object.assign(new KernelStat(), { multipart: true });
  const ms = detourAfter(status, track, { lctx, stat });
  expect(ms / 1000).toBe(expected ?? Number.POSITIVE_INFINITY);
});
