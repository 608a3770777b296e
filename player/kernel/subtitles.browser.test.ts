import { expect, test } from "vitest";
import { createTestPlayer } from "#player/testing/kernel-player";
import { mediaAddress, mediaRequests, withFaults } from "#testing/browser";
import { keepCueStyles } from "./stream/cue-styles.ts";

const textOf = (video: HTMLVideoElement, track = 0) =>
  [...(video.textTracks[track]?.cues ?? [])].map((cue) => (cue instanceof VTTCue ? cue.text : ""));

test("subtitles of a playlist are loaded once somebody wants to see them", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  expect(video.textTracks[0]).toMatchObject({ mode: "hidden", kind: "subtitles" });
  expect(textOf(video)).toEqual([]);
  kernel.subtitleTrack = 0;
  await expect.poll(() => textOf(video)).toEqual(["Red comes first", "Later"]);
  expect(video.textTracks[0]?.mode).toBe("showing");
  kernel.subtitleTrack = -1;
  expect(video.textTracks[0]?.mode).toBe("hidden");
  kernel.subtitleTrack = 0;
  expect(heard("subtitleTrackSwitched")).toEqual([
    { level: 0, prevLevel: -1 },
    { level: -1, prevLevel: 0 },
    { level: 0, prevLevel: -1 },
  ]);
  // What is shown stays so when the source is loaded anew, however often, and goes with it.
  kernel.refresh();
  kernel.refresh();
  expect(textOf(video)).toEqual([]);
  await expect.poll(() => textOf(video)).toEqual(["Red comes first", "Later"]);
  expect(video.textTracks[0]?.mode).toBe("showing");
  kernel.load(mediaAddress("hls-ts/index.m3u8"));
  expect(textOf(video)).toEqual([]);
  expect(heard("error")).toEqual([]);
});

test("a track in one piece is loaded once", async () => {
  const texts = mediaAddress("hls-levels/text.vtt");
  const { kernel, video } = createTestPlayer();
  const url = mediaAddress("hls-ts/index.m3u8");
  kernel.load({
    mediaType: 1,
    adaptationSet: [
      { mimeType: "video/mp4", duration: 10_000, representation: [{ url }] },
      { mimeType: "text/vtt", representation: [{ url: texts, defaultSelect: true }] },
    ],
  });
  await expect.poll(() => textOf(video)).toEqual(["Red comes first", "Later"]);
  video.currentTime = 8;
  await expect.poll(() => video.seeking).toBe(false);
  expect(await mediaRequests("hls-levels/text.vtt")).toHaveLength(1);
});

test("subtitles that come before the film are shown at the film's times", async () => {
  // The stream begins at 1.48 seconds of its own clock.
  const texts = `WEBVTT
X-TIMESTAMP-MAP=LOCAL:00:01:00.000,MPEGTS:${1.48 * 90_000}

01:02.000 --> 01:03.000
Two seconds in
`;
  const stream = (url: string) => (/\.ts/.test(url) ? withFaults(url, { delay: 1500 }) : url);
  const { kernel, video } = createTestPlayer({ preprocessUrl: { stream } });
  const subtitles = { url: `data:text/vtt,${encodeURIComponent(texts)}`, defaultSelect: true };
  kernel.load({
    mediaType: 1,
    adaptationSet: [
      {
        mimeType: "video/mp4",
        duration: 10_000,
        representation: [{ url: mediaAddress("hls-ts/index.m3u8") }],
      },
      { mimeType: "text/vtt", representation: [subtitles] },
    ],
  });
  await expect.poll(() => textOf(video)).toEqual(["Two seconds in"]);
  expect(video.textTracks[0]?.cues?.[0]?.startTime).toBeCloseTo(2, 1);
});

test("a subtitle file styles its cues and nothing else", () => {
  const style = `
    ::cue { color: red }
    video::cue(b:not(.x)), ::cue(i, u) { color: blue }
    body { display: none }
    ::cue, body { color: red }
    :is(::cue, body) { color: red }
    ::cue(b) { background: url(https://a.example/seen) }
    @media all { body { display: none } }
    @import "https://a.example/all.css";
  `;
  expect(keepCueStyles(style).split("\n")).toEqual([
    "::cue { color: red; }",
    "video::cue(b:not(.x)), ::cue(i, u) { color: blue; }",
  ]);
});
