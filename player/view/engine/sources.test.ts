import { expect, test } from "vitest";
import { extensionOf, isLiveFeed, toHostPlayerSource, toKernelSource } from "./sources.ts";

const resolutions = {
  liveStreamId: "7",
  multiResolutionPlayUrls: [
    { name: "High", type: "HIGH", urls: [{ url: "high.flv" }], defaultSelect: true },
    { name: "Gone", type: "GONE", urls: [] },
    { name: "Low", type: "LOW", urls: [{ url: "low.flv" }] },
  ],
};
const madeManifest = {
  version: "1",
  adaptationSet: {
    representation: [
      {
        id: 0,
        url: "high.flv",
        name: "High",
        bitrate: 0,
        qualityType: "HIGH",
        defaultSelect: true,
      },
      { id: 2, url: "low.flv", name: "Low", bitrate: 0, qualityType: "LOW" },
    ],
  },
};

test("a live feed becomes what the kernel plays", () => {
  expect(toKernelSource(resolutions, false)).toEqual(madeManifest);
  const both = { ...resolutions, hlsPlayUrl: "live.m3u8" };
  expect(toKernelSource(both, false)).toEqual(madeManifest);
  expect(toKernelSource(both, true)).toEqual([{ src: madeManifest }, { src: "live.m3u8" }]);
  expect(toKernelSource({ liveStreamId: "7", hlsPlayUrl: "live.m3u8" }, true)).toBe("live.m3u8");
  expect(toKernelSource({ liveStreamId: "7", playUrls: [{ url: "a" }] }, false)).toBeUndefined();
  for (const other of ["film.mp4", {}, { liveStreamId: "7" }, { hlsPlayUrl: "live.m3u8" }])
    expect(isLiveFeed(other)).toBe(false);
});

test("a host app's player is told whether the source is live", () => {
  const live = {
    version: "1",
    adaptationSet: { representation: [{ url: "a.flv", bitrate: 9, qualityType: "HIGH" }] },
  };
  const vod = { adaptationSet: [{ representation: [{ url: "a.mp4" }] }] };
  const ofLive = { isLive: true, src: { liveStreamId: "", liveAdaptiveManifest: [live] } };
  expect(toHostPlayerSource(live)).toEqual(ofLive);
  expect(toHostPlayerSource(JSON.stringify(live))).toEqual(ofLive);
  expect(toHostPlayerSource(vod)).toEqual({ isLive: false, src: vod });
  expect(toHostPlayerSource(resolutions)).toEqual({ isLive: true, src: resolutions });
  expect(toHostPlayerSource("a.mp4")).toEqual({ isLive: false, src: [{ url: "a.mp4" }] });
  expect(toHostPlayerSource("http://x.org/a.FLV?x=1")).toMatchObject({ isLive: true });
  for (const nothing of ["", undefined, { adaptationSet: [] }])
    expect(toHostPlayerSource(nothing)).toBeUndefined();
  expect(extensionOf("/folder.d/film")).toBe("");
});
