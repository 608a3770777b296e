import { expect, onTestFinished, test } from "vitest";
import { type ErrorRecord, KEvents } from "#player/base";
import { mediaAddress } from "#testing/browser";
import { PlayerContext } from "../owner/player-context.ts";
import { PlaylistLevel } from "../source/level.ts";
import { PlaylistLoader } from "./playlist-loader.ts";

test.each([
  ["level", true],
  ["audioTrack", true],
  ["subtitleTrack", false],
] as const)("a film on demand ends without its %s: %s", async (type, fatal) => {
  const options = { src: "film.m3u8", levelLoadingMaxRetry: 0 };
  const context = new PlayerContext(options, document.createElement("video"));
  const loader = new PlaylistLoader(context);
  onTestFinished(() => {
    loader.destroy();
    context.destroy();
  });
  const errors: ErrorRecord[] = [];
  context.evt.on(KEvents.ERROR, (error) => errors.push(error));
  context.stat.isLive = false;
  context.lctx.levels = [new PlaylistLevel("")];
  const unreadable = ["none.m3u8", "hls-ts/text.vtt"];
  if (type !== "level") unreadable.push("hls-levels/index.m3u8");
  for (const name of unreadable) {
    const before = errors.length;
    loader.load({ url: mediaAddress(name), type, responseType: "text" });
    await expect.poll(() => errors.length).toBe(before + 1);
  }
  expect(errors.map((error) => error.fatal)).toEqual(unreadable.map(() => fatal));
});
