/*
 * Checks the container lookup and the manifest parsers on small hand-made inputs. The manifest
 * tests pass their input through the matching guard first, which both proves that it is recognised
 * and narrows its type for the parser; the one on detection calls the version 2 parser directly.
 * Expectations mostly use `toMatchObject`, so fields that aren't named may change without failing
 * a test.
 */
import { expect, test } from "vitest";
import { boxFromAddress, parseMime } from "./box.ts";
import {
  isFlvAbrManifest,
  isFlvMultipartManifest,
  parseFlvAbrManifest,
  parseFlvMultipartManifest,
} from "./flv-manifests.ts";
import { isManifestV1, parseManifestV1 } from "./manifest-v1.ts";
import { isManifestV2, parseManifestV2 } from "./manifest-v2.ts";

// Upper case, a query and a hash must not hide the extension, and just the last extension counts.
// `constructor` is a name that plain objects inherit, which a table lookup could find by mistake.
test.each([
  ["https://a.example/live.FLV?x=a.mp4#b", "flv"],
  ["/a.b/film.slice", "flv"],
  ["film.mp4.tmp", "unknown"],
  ["https://a.example/constructor", "unknown"],
  ["a.m3u8", "hls"],
])("%s holds %s", (address, box) => {
  expect(boxFromAddress(address)).toBe(box);
});

test("a MIME type tells the container, and the codec that stands right behind a comma", () => {
  expect(parseMime('video/mp4; codecs="avc1.4D4028, mp4a.40.2"')).toMatchObject({
    box: "mp4",
    vCodec: "h264",
  });
  // The same two codecs the other way round: the video codec now follows a comma and a space, and
  // isn't found.
  expect(parseMime('video/mp4; codecs="mp4a.40.2, avc1.4D4028"').vCodec).toBe("unknown");
  expect(parseMime("text/plain").box).toBe("unknown");
});

test("version 2 groups its video by codec, and gives every group the sound and the subtitles", () => {
  const manifest = {
    mediaType: 4,
    businessType: 5,
    stereoType: 1,
    programStartTime: 1000,
    videoId: "v",
    adaptationSet: [
      {
        mimeType: "video/mp4",
        duration: 8000,
        representation: [
          {
            url: "h.m3u8",
            backupUrl: ["h2.m3u8"],
            videoCodec: "hevc",
            avgBitrate: 0,
            maxBitrate: 2500,
          },
          { url: "a.m3u8", codecs: "avc1.4D4028,mp4a.40.2", id: 7, disableAdaptive: true },
          { url: "b.m3u8", videoCodec: "avc", defaultSelect: true, agc: false, comment: "tt=x" },
          { url: "q.m3u8", codecs: "hvc1.1", videoCodec: "qrx7" },
        ],
      },
      { mimeType: "audio/mp4", language: "en", representation: [{ url: "s.m3u8" }] },
      { mimeType: "text/vtt", representation: [{ url: "t.vtt" }, { url: "t.m3u8" }] },
      { mimeType: "image/png", representation: [{ url: "p.png" }] },
    ],
  };
  if (!isManifestV2(manifest)) throw new Error("not recognised");
  const groups = parseManifestV2(manifest);
  // Four representations give three groups, because a.m3u8 and b.m3u8 are both H.264, one by its
  // codec string and one by its name.
  expect(groups.map(({ codecType }) => codecType)).toEqual(["hevc", "h264", "qrx30"]);
  // The level has its duration in seconds, 8, while `meta` keeps the 8000 of the manifest.
  expect(groups[0]?.mediaLevels).toMatchObject({
    box: "hls_fmp4",
    isLive: true,
    isLiveShift: true,
    stereoType: 1,
    levels: [{ url: ["h.m3u8", "h2.m3u8"], bitrate: 2500, totalduration: 8 }],
    audioTracks: [{ url: ["s.m3u8"], lang: "en" }],
    meta: { videoId: "v", programStartTime: 1000, videoDuration: 8000, audioMimeType: "audio/mp4" },
  });
  // `def` is a position in the group. b.m3u8 is second there, hence 1, though its id is 2, its
  // index in the set.
  expect(groups[1]?.mediaLevels).toMatchObject({
    def: 1,
    levels: [
      { id: 7, videoCodec: "avc1.4D4028", enableAdaptive: false },
      { id: 2, meta: { comment: "tt=x", loudness: { agc: false } } },
    ],
  });
  // The file gets one fragment, with the duration borrowed from the video set; the playlist stays
  // live and empty until it is loaded.
  const [file, playlist] = groups[0]?.mediaLevels.subtitleTracks ?? [];
  expect(file).toMatchObject({ live: false, fragments: [{ url: "t.vtt", duration: 8 }] });
  expect(playlist).toMatchObject({ live: true, fragments: [] });
});

test("version 2 finds out by itself what it holds", () => {
  // One set with one representation and no MIME type, which therefore counts as video.
  const of = (representation: object, fields = {}) =>
    parseManifestV2({ adaptationSet: [{ representation: [representation], ...fields }] })[0]
      ?.mediaLevels;
  const m3u8Slice = "#EXTINF:2,\na.m4s\n#EXTINF:2,\nb.ts\n";
  expect(of({ url: "a.m3u8" })).toMatchObject({ box: "hls", isLive: undefined });
  expect(of({ url: "a.mp4" }, { duration: 1 })).toMatchObject({ box: "mp4", isLive: false });
  expect(of({ url: "a", m3u8Slice })).toMatchObject({ box: "hls_ts", levels: [{ m3u8Slice }] });
});

test("version 1 has addresses below one of its own, and bits a second", () => {
  const representation = [
    {
      url: "a.m3u8",
      baseUrl: "https://a.example/x/",
      bandwidth: 2_500_999,
      codecs: "avc1.1,mp4a.1",
    },
  ];
  const manifest = { adaptationSet: { representation } };
  if (!isManifestV1(manifest)) throw new Error("not recognised");
  // 2,500,999 bit/s is cut to 2500 kbit/s, and the sound codec is dropped although the manifest
  // names one.
  expect(parseManifestV1(manifest).levels).toMatchObject([
    { url: ["https://a.example/x/a.m3u8"], bitrate: 2500, videoCodec: "avc1.1", audioCodec: "" },
  ]);
  // Without a bandwidth the entry isn't accepted.
  expect(isManifestV1({ adaptationSet: { representation: [{ url: "a" }] } })).toBe(false);
});

test("a live FLV manifest has levels, of which those without a bitrate aren't chosen automatically", () => {
  const representation = [
    { url: "a", bitrate: 800, qualityType: "sd", name: "SD" },
    { url: "b", bitrate: 3000, averageBitrate: 2000, qualityType: "hd", defaultSelect: true },
    { url: "c", bitrate: 0, qualityType: "top" },
  ];
  const manifest = { version: 1, adaptationSet: { representation } };
  if (!isFlvAbrManifest(manifest)) throw new Error("not recognised");
  // For the second entry the average of 2000 becomes the bitrate, and 3000 stays as the maximum.
  expect(parseFlvAbrManifest(manifest)).toMatchObject({
    def: 1,
    levels: [
      { bitrate: 800, qualityLabel: "SD", enableAdaptive: true },
      { bitrate: 2000, maxBitrate: 3000 },
      { bitrate: 0, enableAdaptive: false },
    ],
  });
  // The same list without `version` is refused.
  expect(isFlvAbrManifest({ adaptationSet: { representation } })).toBe(false);
});

test("a recorded FLV stream is one level, whose parts know when their time base changed", () => {
  const segments = [1, 1, 2].map((periodId, i) => ({
    url: `${i}.flv`,
    time: 1,
    periodId,
    filesize: 1_000_000,
    startUtcTime: "1700000000000",
    duration: i === 0 ? "2000" : 4000,
  }));
  const manifest = { segments, hasAudio: 0 };
  if (!isFlvMultipartManifest(manifest)) throw new Error("not recognised");
  const parsed = parseFlvMultipartManifest(manifest, "https://a.example/");
  // `hasAudio` of 0 means no sound, while the missing `hasVideo` counts as true.
  expect(parsed).toMatchObject({ hasAudio: false, hasVideo: true });
  // The parts last 2, 4 and 4 seconds, so they start at 0, 2 and 6 and add up to 10. Three million
  // bytes are 24,000,000 bits; over 10 seconds and divided by 1024 that makes 2343.75. `cc` rises
  // where `periodId` goes from 1 to 2.
  expect(parsed.levels).toMatchObject([
    {
      live: false,
      endSN: 2,
      totalduration: 10,
      targetduration: 4,
      bitrate: 2343.75,
      fragments: [
        { cc: 0, start: 0, programDateTime: 1_700_000_000_000 },
        { cc: 0, start: 2 },
        { cc: 1, start: 6, url: "https://a.example/2.flv" },
      ],
    },
  ]);
});
