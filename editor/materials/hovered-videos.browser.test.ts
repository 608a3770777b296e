import { expect, onTestFinished, test, vi } from "vitest";
import { setEngineSource } from "#editor-kernel";
import { packagedEngine } from "#platform/render-engine";
import { convertRelativePathToExternal } from "../preview/engine/stored-files.ts";
import { keepHoveredVideo, playedAddressOf } from "./hovered-videos.ts";

test("hovered videos are kept as long as there is room, and always saved by their addresses", async () => {
  setEngineSource(packagedEngine);
  const sizes = new Map([
    ["https://host/sea.mp4", 40],
    ["https://host/city.mp4", 40],
    ["https://host/sky.mp4", 10],
  ]);
  const answer = async (address: string | URL | Request) => {
    const megabytes = sizes.get(String(address)) ?? 0;
    return new Response("film", { headers: { "Content-Length": `${megabytes * 1024 ** 2}` } });
  };
  const spy = vi.spyOn(globalThis, "fetch").mockImplementation(answer);
  onTestFinished(() => spy.mockRestore());

  const videos = [...sizes.keys()].map((url) => ({
    id: url,
    url,
    cover_url: "",
    width: 640,
    height: 360,
    duration: 8,
  }));
  for (const video of videos) await keepHoveredVideo(video);
  const paths = videos.map(playedAddressOf);
  expect(paths).toEqual(["sea.mp4", "https://host/city.mp4", "sky.mp4"]);
  expect(paths.map(convertRelativePathToExternal)).toEqual([...sizes.keys()]);
  const [{ url: _, ...sea }] = videos;
  expect(playedAddressOf({ ...sea, url: "https://other/sea.mp4" })).toBe("https://other/sea.mp4");
});
