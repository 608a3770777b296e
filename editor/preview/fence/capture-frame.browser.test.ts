import { expect, test } from "vitest";
import { mediaAddress, secondOfColour } from "#testing/browser";
import { captureFrame } from "./capture-frame.ts";

test("while the playhead is dragged, the picture of its last place is captured", async () => {
  const film = document.createElement("video");
  film.crossOrigin = "anonymous";
  film.src = mediaAddress("film-silent.mp4");
  for (const [index, gap] of [0, 10, 20, 30].entries()) {
    for (const time of [2.5, 8.5, 0.5]) {
      const passing = new AbortController();
      captureFrame(film, time, passing.signal).catch(() => {});
      await new Promise((resolve) => setTimeout(resolve, gap));
      passing.abort();
    }
    const picture = await captureFrame(film, index + 3.5, new AbortController().signal);
    const [red, green, blue] = picture.getContext("2d")?.getImageData(20, 150, 1, 1).data ?? [];
    expect(secondOfColour(red, green, blue)).toBe(index + 3);
  }
});
