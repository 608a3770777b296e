import { beforeEach, expect, test, vi } from "vitest";
import { DefaultLogger } from "#logging";
import { MediaCapabilities } from "./capabilities.ts";
import { isSrcEmpty, preParse, type SourceWish } from "./media-src.ts";

const wish: SourceWish = { logger: DefaultLogger, addressOf: () => "blob:made" };

// The installed browser plays H.264 and AV1 through buffers, and no HEVC.
const representation = (videoCodec: string, url = `${videoCodec}.mp4`) => ({
  representation: [{ url, videoCodec, width: 1280, height: 720 }],
});

beforeEach(() => {
  MediaCapabilities.playHEVCTest = undefined;
});

test.each([
  ["", true],
  ["  ", true],
  ["{}", true],
  ["[]", true],
  ["12", true],
  ["null", false],
  ["abc", false],
  ["https://a.example/", false],
  [undefined, true],
  [{}, true],
  [{ segments: [] }, false],
  [new Blob(), false],
])("whether %j is an empty source: %s", (src, isEmpty) => {
  expect(isSrcEmpty(src)).toBe(isEmpty);
});

test("an address tells the container, and may be relative to the page's", () => {
  expect(preParse(" https://a.example/x.mp4?b ", wish)).toMatchObject([
    {
      box: "mp4",
      srcType: "others",
      isLive: false,
      nativeFirst: false,
      mediaLevels: { def: 0, levels: [{ url: ["https://a.example/x.mp4?b"] }] },
    },
  ]);
  expect(preParse("/videos/a.m3u8", wish)).toMatchObject([
    { src: `${location.origin}/videos/a.m3u8`, box: "hls", multipart: true, isLive: undefined },
  ]);
  expect(preParse(" ", wish)).toEqual([{ src: " ", box: "unknown", srcType: "others" }]);
});

test("the element plays what only it can, and what it is wished to", () => {
  const nativeFirst = (name: string, wished?: boolean) =>
    preParse(`https://a.example/${name}`, { ...wish, nativeFirst: wished })[0]?.nativeFirst;
  expect(nativeFirst("a.mp4", true)).toBe(true);
  expect(nativeFirst("a.flv", true)).toBe(false);
  expect(nativeFirst("a.webm", false)).toBe(true);
  expect(nativeFirst("a.ts")).toBe(false);
});

test("local data keep their object, also inside lists and codec maps", () => {
  const film = new File(["film"], "film.mp4");
  expect(preParse(film, wish)).toMatchObject([
    { srcType: "file", box: "mp4", mediaLevels: { levels: [{ fileName: "film.mp4" }] } },
  ]);
  const [inMap] = preParse({ h264: film }, wish);
  const [inList] = preParse([{ src: film }], wish);
  expect([inMap?.src, inList?.src]).toEqual([film, film]);
  expect(inMap?.mediaLevels?.levels[0]?.url).toEqual(["blob:made"]);
});

test("of alternatives the unplayable go, and the wished kind comes first", () => {
  for (const probe of ["isMSECodecSupported", "isVideoCodecSupported"] as const)
    vi.spyOn(MediaCapabilities, probe).mockImplementation((codec = "h264") => codec === "h264");
  const list = [
    { src: "https://a.example/a", type: 'video/mp4; codecs="av01.0.08M.08"' },
    // Needs our own decoder.
    { src: "https://a.example/b", type: 'video/mp4; codecs="hvc1.1.6.L120.90"' },
    { src: "https://a.example/c.flv" },
    { src: "https://a.example/d.mp4", type: 'video/mp4; codecs="avc1.4D4028"' },
  ];
  const names = (nativeFirst?: boolean) =>
    preParse(list, { ...wish, nativeFirst }).map(({ src }) =>
      `${src}`.slice("https://a.example/".length),
    );
  expect(names()).toEqual(["c.flv", "d.mp4", "b"]);
  expect(names(true)).toEqual(["d.mp4", "b", "c.flv"]);
});

test.each(["https://a.example/film", new Blob()])(
  "a source without a name (%s) is played as its type tells",
  (src) => {
    const read = (type: string, nativeFirst?: boolean) =>
      preParse([{ src, type }], { ...wish, nativeFirst })[0];
    expect(read("video/webm")).toMatchObject({ box: "matroska", nativeFirst: true });
    expect(read("video/x-flv", true)).toMatchObject({ box: "flv", nativeFirst: false });
    expect(read("audio/wav")).toMatchObject({ box: "wav" });
    expect(read("application/x-mpegurl")).toMatchObject({ box: "hls", multipart: true });
  },
);

test("what has a player of its own is an alternative too", () => {
  const list = [{ src: "https://a.example/a.sdp" }, { src: "https://a.example/a_64x36.yuv" }];
  expect(preParse(list, wish)).toMatchObject([{ box: "webrtc" }, { box: "yuv" }]);
});

test("of several codecs the best that plays here is taken, and H.264 when it is forced", () => {
  const source = {
    hevc: "https://a.example/hevc.mp4",
    h264: "https://a.example/h264.mp4",
    av1: { adaptationSet: [representation("av1")] },
  };
  const [best] = preParse(source, wish);
  expect(best).toMatchObject({
    codecType: "av1",
    mixCodecInput: ["hevc", "h264", "av1"],
    mixCodecAvailable: { hevc: "unsupported", h264: "buildin", av1: "buildin" },
  });
  const [forced] = preParse(source, { ...wish, codecType: "h264" });
  expect(forced?.codecType).toBe("h264");
  // Nothing else is there, and our own decoder may play it.
  const [alone] = preParse({ hevc: source.hevc }, wish);
  expect(alone).toMatchObject({ codecType: "hevc", mediaLevels: { levels: [{}] } });
});

test("a manifest with several codecs is filtered by what plays here", () => {
  const manifest = { adaptationSet: [representation("hevc"), representation("avc")] };
  expect(preParse(JSON.stringify(manifest), wish)).toMatchObject([
    { srcType: "vesk", codecType: "h264", mediaLevels: { levels: [{ url: ["avc.mp4"] }] } },
  ]);
  expect(manifest.adaptationSet).toHaveLength(2);
});
