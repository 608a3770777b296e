/*
 * Follows one watermark through both fits, a resize, a turned container and the end of the player.
 * Places are measured from the container's corner, so it doesn't matter where the container lies
 * in the page.
 */
import { expect, test } from "vitest";
import { mediaAddress } from "#testing/browser";
import { showPlayer } from "../../testing/show-player.ts";
import { WatermarkPlugin } from "./watermark-plugin.ts";

test("a watermark covers the player, or exactly the picture once its size is known", async () => {
  const mark = document.createElement("p");
  mark.setAttribute("vesk-player-watermark", "");
  Object.assign(mark.style, { height: "100%" });
  const { player, plugin, container } = showPlayer(
    WatermarkPlugin,
    { preload: "auto" },
    (container) => {
      // Higher than the usual 360, so that the film leaves room above and below.
      container.style.height = "480px";
      // The plugin looks for the mark while it is installed, so it must be there before the player
      // is made.
      container.append(mark);
    },
  );
  const place = () => {
    const { left, top } = container.getBoundingClientRect();
    const box = mark.getBoundingClientRect();
    return [box.left - left, box.top - top, box.width, box.height];
  };
  expect(player.videoLayer?.contains(mark)).toBe(true);
  expect(place()).toEqual([0, 0, 640, 480]);

  plugin.fit = "video";
  // No source is set, so the picture has no size and the watermark stays hidden.
  expect(mark.checkVisibility()).toBe(false);
  player.src = mediaAddress("film.mp4");
  await expect.poll(() => mark.checkVisibility()).toBe(true);
  // The picture is 360 high at a width of 640, which leaves (480 - 360) / 2 = 60 above it.
  expect(place()).toEqual([0, 60, 640, 360]);
  container.style.width = "320px";
  // At a width of 320 it is 180 high, and (480 - 180) / 2 = 150. The observer reports only after
  // layout, hence the polling.
  await expect.poll(place).toEqual([0, 150, 320, 180]);
  // On its side with the whole player, it lies on the same picture.
  container.style.transform = "rotate(90deg)";
  // Setting the same fit again computes the place while the container is turned. It is turned back
  // before measuring, because the measured box includes the transform.
  plugin.fit = "video";
  container.style.transform = "";
  expect(place()).toEqual([0, 150, 320, 180]);
  plugin.fit = "fill";
  expect(place()).toEqual([0, 0, 320, 480]);

  player.destroy();
  expect(mark.isConnected).toBe(false);
});
