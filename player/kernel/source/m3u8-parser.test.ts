import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { StreamType } from "#player/base";
import { readHlsManifest } from "./hls-manifest.ts";
import { M3u8Parser, parseLevelSlice } from "./m3u8-parser.ts";

const base = "https://a.example/live/index.m3u8";

const parse = (...lines: string[]) =>
  M3u8Parser.parseLevelPlaylist(DefaultLogger, ["#EXTM3U", ...lines].join("\r\n"), base, 2);

test("a master playlist gives its variants and renditions", () => {
  const master = `#EXTM3U
#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="aac",NAME="English",LANGUAGE="en",DEFAULT=YES,URI="en.m3u8"
#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="other",LANGUAGE="fr"
#EXT-X-MEDIA:TYPE=SUBTITLES,GROUP-ID="text",NAME="German",URI="../de.m3u8"
#EXT-X-STREAM-INF:BANDWIDTH=2000000,AVERAGE-BANDWIDTH=1500000,RESOLUTION=1280x720,CODECS="avc1.66.30, mp4a.40.2",AUDIO="aac"
720.m3u8?a=1,2
#EXT-X-STREAM-INF:BANDWIDTH=800500,CODECS="avc1.4D4028"

https://b.example/360.m3u8
`;
  expect(M3u8Parser.parseMasterPlaylist(master, base)).toMatchObject([
    {
      url: ["https://a.example/live/720.m3u8?a=1,2"],
      maxBitrate: 2000,
      bitrate: 1500,
      width: 1280,
      height: 720,
      vCodecType: "h264",
      videoCodec: "avc1.42001e",
      audioCodec: "mp4a.40.2",
      codec: "",
      attrs: { AUDIO: "aac" },
    },
    { url: ["https://b.example/360.m3u8"], bitrate: 800.5, videoCodec: "avc1.4D4028" },
  ]);
  const groups = [{ id: "aac", codec: "mp4a.40.2" }];
  expect(M3u8Parser.parseMasterPlaylistMedia(master, base, "AUDIO", groups)).toMatchObject([
    { url: ["https://a.example/live/en.m3u8"], name: "English", lang: "en", default: true, id: 0 },
    { url: [""], name: "fr", default: false, id: 1, audioCodec: "mp4a.40.2" },
  ]);
  expect(M3u8Parser.parseMasterPlaylistMedia(master, base, "SUBTITLES")).toMatchObject([
    { url: ["https://a.example/de.m3u8"], audioCodec: "" },
  ]);
});

test("a variant without pictures is none of the levels of a film", () => {
  const levelsOf = (...lists: string[]) =>
    readHlsManifest(
      lists.map((list, i) => `#EXT-X-STREAM-INF:${list}\n${i}.m3u8`).join("\n"),
      base,
    )?.levels.map(({ url }) => url[0]?.at(-6));
  const sound = 'BANDWIDTH=64000,CODECS="mp4a.40.5"';
  expect(levelsOf(sound, "BANDWIDTH=900000", 'BANDWIDTH=500000,CODECS="avc1.4D4028"')).toEqual([
    "1",
    "2",
  ]);
  expect(levelsOf(sound, sound)).toEqual(["0", "1"]);
});

test("what a manifest names for each of several hosts is there once, with backup addresses", () => {
  const named = ["a", "b"].map((host) => [
    `#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="${host}",NAME="English",URI="https://${host}.example/en"`,
    `#EXT-X-MEDIA:TYPE=SUBTITLES,GROUP-ID="${host}-texts",NAME="English",URI="https://${host}.example/texts"`,
    ...["low", "high"].map(
      (name, index) =>
        `#EXT-X-STREAM-INF:BANDWIDTH=${index + 1}00000,AUDIO="${host}",SUBTITLES="${host}-texts"\n` +
        `https://${host}.example/${name}`,
    ),
  ]);
  const other = '#EXT-X-STREAM-INF:BANDWIDTH=100000,AUDIO="a"\nhttps://a.example/other';
  const embedded = "#EXT-X-STREAM-INF:BANDWIDTH=100000\nhttps://b.example/embedded";
  const manifest = readHlsManifest([...named.flat(), other, embedded].join("\n"), base);
  const both = (name: string) => [`https://a.example/${name}`, `https://b.example/${name}`];
  expect(manifest?.levels.map(({ url }) => url)).toEqual([
    both("low"),
    both("high"),
    ["https://a.example/other"],
    ["https://b.example/embedded"],
  ]);
  expect(manifest?.audioTracks?.map(({ url }) => url)).toEqual([both("en")]);
  expect(manifest?.subtitleTracks?.map(({ url }) => url)).toEqual([both("texts")]);
});

test("a live playlist gives numbered fragments with their times, dates and discontinuities", () => {
  const level = parse(
    "#EXT-X-VERSION:3",
    "#EXT-X-TARGETDURATION:6.5",
    "#EXT-X-MEDIA-SEQUENCE: 100",
    "#EXT-X-DISCONTINUITY-SEQUENCE:5",
    "#EXTINF:4,A title, with comma",
    "a b.ts",
    "skipped.ts",
    "#EXTINF:4.5,",
    "#EXT-X-CUE:1:2",
    "b.ts",
    "#EXT-X-DISCONTINUITY",
    "#EXT-X-PROGRAM-DATE-TIME:2024-01-01T00:00:10Z",
    "#EXTINF:4",
    "c.ts",
    "#EXTINF:4,",
    "/d.ts",
  );
  const date = Date.parse("2024-01-01T00:00:10Z");
  expect(level).toMatchObject({
    startSN: 100,
    endSN: 103,
    live: true,
    targetduration: 6,
    version: 3,
    totalduration: 16.5,
    averagetargetduration: 4.125,
    needSidxRanges: false,
  });
  expect(level.fragments).toMatchObject([
    {
      sn: 100,
      start: 0,
      cc: 5,
      level: 2,
      title: "A title, with comma",
      url: "https://a.example/live/a b.ts",
    },
    { sn: 101, start: 4, cc: 5, programDateTime: date - 4500, title: null },
    { sn: 102, start: 8.5, cc: 6, programDateTime: date },
    { sn: 103, start: 12.5, programDateTime: date + 4000, url: "https://a.example/d.ts" },
  ]);
  expect(level.fragments[0]?.programDateTime).toBe(date - 8500);
  expect(level.fragments[1]?.tagList).toEqual([
    ["INF", "4.5"],
    ["EXT-X-CUE", "1:2"],
  ]);
});

test("fragments whose greatest length was rounded down to 0 have one all the same", () => {
  const { targetduration } = parse("#EXT-X-TARGETDURATION:0", "#EXTINF:0.4,", "a.ts");
  expect(targetduration).toBeGreaterThanOrEqual(0.4);
  expect(parse("#EXTINF:0.4,", "a.ts").targetduration).toBe(0);
});

test("byte ranges follow each other, and the initialisation has its own", () => {
  const level = parse(
    "#EXT-X-PLAYLIST-TYPE:vod",
    '#EXT-X-MAP:URI="film.mp4",BYTERANGE="700@0"',
    "#EXTINF:2,",
    "#EXT-X-BYTERANGE:1000@700",
    "film.mp4",
    "#EXTINF:2,",
    "#EXT-X-BYTERANGE:500",
    "film.mp4",
    "#EXT-X-ENDLIST",
  );
  expect(level).toMatchObject({ type: "VOD", live: false, needSidxRanges: false });
  expect(level.initSegment).toMatchObject({ sn: "initSegment", byteRange: [0, 700] });
  expect(level.fragments.map(({ byteRange }) => byteRange)).toEqual([
    [700, 1700],
    [1700, 2200],
  ]);
});

test("each fragment has the initialisation, with its key, that was named last", () => {
  const level = parse(
    '#EXT-X-KEY:METHOD=AES-128,URI="k",IV=0x2',
    '#EXT-X-MAP:URI="a.mp4"',
    "#EXTINF:2 ,",
    "1.m4s ",
    '#EXT-X-KEY:METHOD=AES-128,URI="k"',
    "#EXTINF:2,",
    '#EXT-X-MAP:URI="b.mp4"',
    "2.m4s",
    '#EXT-X-MAP:URI="a.mp4"',
    "#EXTINF:2,",
    "3.m4s",
    "#EXT-X-ENDLIST ",
  );
  const headers = level.fragments.map(({ initSegment }) => initSegment);
  expect(level.fragments.map(({ relurl }) => relurl)).toEqual(["1.m4s", "2.m4s", "3.m4s"]);
  expect(headers.map((header) => header?.relurl)).toEqual(["a.mp4", "b.mp4", "a.mp4"]);
  expect(headers.map((header) => header?.encrypted)).toEqual([true, false, true]);
  expect(headers[2]).toBe(headers[0]);
  expect(level.live).toBe(false);
});

test("a key serves the fragments after it, and a short vector is filled up", () => {
  const level = parse(
    '#EXT-X-KEY:METHOD=AES-128,URI="k1",IV=0x1',
    "#EXTINF:2,",
    "a.ts",
    '#EXT-X-KEY:METHOD=AES-128,URI="k2"',
    "#EXTINF:2,",
    "b.ts",
    "#EXT-X-KEY:METHOD=NONE",
    "#EXTINF:2,",
    "c.ts",
  );
  const [first, second, third] = level.fragments;
  expect(first?.decryptdata?.uri).toBe("https://a.example/live/k1");
  expect([...(first?.decryptdata?.iv ?? [])]).toEqual([...Array(15).fill(0), 1]);
  expect(second?.decryptdata?.iv?.at(-1)).toBe(1);
  expect([first, second, third].map((fragment) => fragment?.encrypted)).toEqual([
    true,
    true,
    false,
  ]);
});

test("MP4 fragments without an initialisation need an index of their ranges", () => {
  expect(parse("#EXTINF:2,", "a.m4s")).toMatchObject({
    needSidxRanges: true,
    initSegment: { relurl: "a.m4s" },
  });
  expect(parse("#EXTINF:2,", "a.m4s", "#EXTINF:2,", "b.ts").needSidxRanges).toBe(false);
});

test("a playlist that came with its level is parsed once", () => {
  const level = parse();
  level.index = 2;
  level.m3u8Slice = "#EXTM3U\n#EXTINF:2,\na.ts\n#EXT-X-ENDLIST";
  expect(parseLevelSlice(DefaultLogger, level, StreamType.AUDIO)?.fragments).toMatchObject([
    { level: 2, type: "audio", url: "https://a.example/live/a.ts" },
  ]);
  expect(parseLevelSlice(DefaultLogger, level, StreamType.AUDIO)).toBeUndefined();
});
