/*
 * Plays films with subtitles in a real browser and reads the result from the video element's text
 * tracks. Most tests build a playlist or source in place, with WebVTT pieces as data addresses,
 * and wait until the expected cues appear. Requests are counted where loading once or again
 * matters, and some segments are delayed or held up to force an order of arrival. The last test
 * needs no player: it checks which style rules are kept.
 */
import { expect, test, vi } from "vitest";
import { inlined } from "#player/testing/inline-playlist";
import { createTestPlayer } from "#player/testing/kernel-player";
import { mediaAddress, mediaRequests, withFaults } from "#testing/browser";
import { keepCueStyles } from "./stream/cue-styles.ts";

/**
 * A missing track, or one without a cue list, gives an empty array, so that polling can start
 * before anything is loaded.
 */
const textOf = (video: HTMLVideoElement, track = 0) =>
  [...(video.textTracks[track]?.cues ?? [])].map((cue) => (cue instanceof VTTCue ? cue.text : ""));

/** The test film with subtitles that are shown from the start. */
const subtitled = (list: string) =>
  inlined(
    `#EXT-X-MEDIA:TYPE=SUBTITLES,GROUP-ID="text",NAME="English",DEFAULT=YES,URI="${list}"`,
    `#EXT-X-STREAM-INF:BANDWIDTH=300000,SUBTITLES="text"`,
    mediaAddress("hls-ts/index.m3u8"),
  );

/**
 * Gives two playlist lines, the duration and the address. The header line is added here, so
 * callers pass an empty line first to part it from the cue.
 */
const piece = (sec: number, ...lines: string[]) => [
  `#EXTINF:${sec},`,
  `data:text/vtt,${encodeURIComponent(["WEBVTT", ...lines].join("\n"))}`,
];

test("subtitles of a playlist are loaded once somebody wants to see them", async () => {
  const { kernel, video, heard } = createTestPlayer();
  kernel.load(mediaAddress("hls-levels/index.m3u8"));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  // The track is listed from the beginning, but stays hidden and empty until it is chosen.
  expect(video.textTracks[0]).toMatchObject({ mode: "hidden", kind: "subtitles" });
  expect(textOf(video)).toEqual([]);
  kernel.subtitleTrack = 0;
  await expect.poll(() => textOf(video)).toEqual(["Red comes first", "Later"]);
  expect(video.textTracks[0]?.mode).toBe("showing");
  // Switching off hides the track, and each change reports the index before it, with -1 for none.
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
  // The old cues must be gone as soon as refresh returns, not when the new ones arrive.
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
  // A seek is what could make a track of one piece load again; the count below has to stay at one.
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
  // The film's segments come 1.5 seconds late, so the subtitles are there before the film's clock
  // is known.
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
  // The map sets 60 seconds of the file equal to 1.48 of the stream, where the film begins. The
  // cue at 62 therefore belongs at 2.
  expect(video.textTracks[0]?.cues?.[0]?.startTime).toBeCloseTo(2, 1);
});

test("a film plays though its list of subtitles is missing, and asks for it again", async () => {
  // Without retries, each attempt to load the list makes exactly one request, so the counts below
  // show the attempts.
  const options = { box: "hls", levelLoadingMaxRetry: 0 } as const;
  const { kernel, video, heard } = createTestPlayer(options);
  // A random name keeps requests of other runs out of the count.
  const lost = `hls-ts/text-${Math.random()}.m3u8`;
  kernel.load(subtitled(mediaAddress(lost)));
  await expect.poll(() => video.readyState).toBeGreaterThan(2);
  await expect.poll(() => mediaRequests(lost)).toHaveLength(1);
  // Off and on again is a new wish for the subtitles, which has to lead to a second request.
  kernel.subtitleTrack = -1;
  kernel.subtitleTrack = 0;
  await expect.poll(() => mediaRequests(lost)).toHaveLength(2);
  video.currentTime = 9.5;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
  expect(heard("error")).toEqual([]);
});

test("a long piece of subtitles comes as soon as the pictures reach its start", async () => {
  // Holding up this segment keeps the pictures from getting far, while the second piece of
  // subtitles, from 2 to 10 seconds, should come all the same.
  const stream = (url: string) => (url.includes("index2") ? withFaults(url, { stall: 1 }) : url);
  const { kernel, video } = createTestPlayer({ box: "hls", preprocessUrl: { stream } });
  const pieces = [
    ...piece(2, "", "00:00.000 --> 00:01.000", "First"),
    ...piece(8, "", "00:03.000 --> 00:09.000", "Second"),
  ];
  kernel.load(subtitled(inlined("#EXT-X-TARGETDURATION:8", ...pieces, "#EXT-X-ENDLIST")));
  await expect.poll(() => textOf(video)).toEqual(["First", "Second"]);
  // They may be there before the first picture.
  expect(video.buffered.length && video.buffered.end(0)).toBeLessThan(5);
});

test("what several pieces of subtitles hold is shown once, and not searched for among all", async () => {
  const { kernel, video } = createTestPlayer({ box: "hls" });
  const all = vi.spyOn(TextTrack.prototype, "cues", "get");
  const cues = Array.from({ length: 200 }, (_, index) => {
    // Starts run from 0 to 9.95 seconds in steps of 0.05. Padding to six characters gives the two
    // digits of seconds that the format asks for, as in 00.050.
    const time = (index / 20).toFixed(3).padStart(6, "0");
    return ["", `00:${time} --> 00:12.000`, `Line ${index}`];
  });
  // Local time 0 is the film's start in all pieces, so the same cue gets the same times in each of
  // them.
  const map = `X-TIMESTAMP-MAP=LOCAL:00:00:00.000,MPEGTS:${1.48 * 90_000}`;
  // Five pieces with the same 200 cues hold 1000 in all, of which 200 may be shown.
  const pieces = [0, 2, 4, 6, 8].flatMap(() => piece(2, map, ...cues.flat()));
  kernel.load(subtitled(inlined("#EXT-X-TARGETDURATION:2", ...pieces, "#EXT-X-ENDLIST")));
  await expect.poll(() => video.buffered.length && video.buffered.end(0)).toBeGreaterThan(9.5);
  // Looking through the track's list for each of the 1000 cues would exceed this limit. The check
  // stands before textOf, which reads the list itself.
  expect(all.mock.calls.length).toBeLessThan(100);
  expect(new Set(textOf(video)).size).toBe(200);
  expect(textOf(video)).toHaveLength(200);
});

test("a subtitle that is cut at the end of its piece is shown until it ends", async () => {
  const { kernel, video } = createTestPlayer({ box: "hls" });
  const pieces = [
    ...piece(2, "", "00:01.950 --> 00:02.000", "Hello"),
    ...piece(2, "", "00:02.000 --> 00:04.000", "Hello"),
  ];
  kernel.load(subtitled(inlined("#EXT-X-TARGETDURATION:2", ...pieces, "#EXT-X-ENDLIST")));
  // Both cues have the same text but different times, 1.95 to 2 and 2 to 4. Leaving out repeated
  // cues must not go by the text alone.
  await expect.poll(() => textOf(video)).toEqual(["Hello", "Hello"]);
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
  // The kept rules come back in their order and as the browser writes them, with a semicolon after
  // the last declaration.
  expect(keepCueStyles(style).split("\n")).toEqual([
    "::cue { color: red; }",
    "video::cue(b:not(.x)), ::cue(i, u) { color: blue; }",
  ]);
});
