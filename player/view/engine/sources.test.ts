/*
 * Pins down how sources are recognised and reshaped. The first test takes a live feed to what the
 * kernel plays, with and without mobile; the second sorts manifests, JSON text and plain addresses
 * into live or not. Both use `resolutions`, whose middle entry has no address.
 */
import { expect, test } from "vitest";
import { extensionOf, isLiveFeedSource, NativeSourceParser, toKernelSource } from "./sources.ts";

const resolutions = {
  liveStreamId: "7",
  multiResolutionPlayUrls: [
    { name: "High", type: "HIGH", urls: [{ url: "high.flv" }], defaultSelect: true },
    { name: "Gone", type: "GONE", urls: [] },
    { name: "Low", type: "LOW", urls: [{ url: "low.flv" }] },
  ],
};
/**
 * Low keeps id 2, its place in the list before Gone was dropped. `toEqual` ignores the
 * `defaultSelect: undefined` that the code leaves on it.
 */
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
  // A string, no id, an id without any address, an address without an id: each lacks something
  // that a feed needs.
  for (const other of ["film.mp4", {}, { liveStreamId: "7" }, { hlsPlayUrl: "live.m3u8" }])
    expect(isLiveFeedSource(other)).toBe(false);
});

test("a host app's player is told whether the source is live", () => {
  const live = {
    version: "1",
    adaptationSet: { representation: [{ url: "a.flv", bitrate: 9, qualityType: "HIGH" }] },
  };
  const vod = { adaptationSet: [{ representation: [{ url: "a.mp4" }] }] };
  const ofLive = { isLive: true, src: { liveStreamId: "", liveAdaptiveManifest: [live] } };
  expect(NativeSourceParser(live)).toEqual(ofLive);
  expect(NativeSourceParser(JSON.stringify(live))).toEqual(ofLive);
  expect(NativeSourceParser(vod)).toEqual({ isLive: false, src: vod });
  expect(NativeSourceParser(resolutions)).toEqual({ isLive: true, src: resolutions });
  expect(NativeSourceParser("a.mp4")).toEqual({ isLive: false, src: [{ url: "a.mp4" }] });
  expect(NativeSourceParser("http://x.org/a.FLV?x=1")).toMatchObject({ isLive: true });
  for (const nothing of ["", undefined, { adaptationSet: [] }])
    expect(NativeSourceParser(nothing)).toBeUndefined();
  // The dot belongs to a folder: a slash follows it before the address ends.
  expect(extensionOf("/folder.d/film")).toBe("");
});
