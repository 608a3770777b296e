/*
 * Plays films in a browser and reads the colours that come out on the canvas, for the plugin as a
 * whole and for both renderers on their own. `coloursOn` lays the canvas over blue, so a
 * see-through pixel reads as blue and the opaque part of the test films as orange. Checks on a
 * running player poll, because pictures arrive in their own time.
 */
import { expect, test, vi } from "vitest";
import { mediaAddress } from "#testing/browser";
import { showPlayer } from "../../testing/show-player.ts";
import type { WebPlayer } from "../../web-player.ts";
import type { AlphaRenderContext } from "./alpha-renderer.ts";
import { AlphaRenderer2d } from "./alpha-renderer-2d.ts";
import { AlphaRendererWebgl } from "./alpha-renderer-webgl.ts";
import { AlphaVideoPlugin } from "./alpha-video-plugin.ts";

/** What shows at these heights (0 to 1) of a canvas that lies on a blue page, in the middle by default. */
function coloursOn(
  canvas: HTMLCanvasElement,
  heights: number[],
  x = Math.floor(canvas.width / 2),
): string[] {
  const page = new OffscreenCanvas(canvas.width || 1, canvas.height || 1).getContext("2d");
  if (!page) return expect.unreachable();
  page.fillStyle = "blue";
  page.fillRect(0, 0, canvas.width, canvas.height);
  page.drawImage(canvas, 0, 0);
  return heights.map((height) => {
    const y = Math.floor(height * canvas.height);
    const [red = 0, , blue = 0] = page.getImageData(x, y, 1, 1).data;
    // The margins leave room for lossy video; any other colour is given as numbers, so a failed
    // check shows what was there.
    if (red > 230 && blue < 30) return "orange";
    return red < 10 && blue > 245 ? "blue" : `${red}, ${blue}`;
  });
}

function pixelsOf(video: HTMLVideoElement | undefined): ImageData {
  // Takes the whole packed frame at its own size, alpha part included.
  const { videoWidth, videoHeight } = video ?? expect.unreachable();
  const copy = new OffscreenCanvas(videoWidth, videoHeight).getContext("2d");
  if (video) copy?.drawImage(video, 0, 0);
  return copy?.getImageData(0, 0, videoWidth, videoHeight) ?? expect.unreachable();
}

const canvasOf = (player: WebPlayer) =>
  player.videoLayer?.querySelector("canvas") ?? expect.unreachable();

test.each(["see-through.flv", "see-through-small.flv"])(
  "the page shows through %s, which says itself how it is packed",
  async (name) => {
    const { player, plugin, container } = showPlayer(AlphaVideoPlugin, { muted: true });
    // Of the picture's own shape.
    container.style.width = "450px";
    player.src = mediaAddress(name);
    await player.play();
    // The upper part of the film is see-through and its edge lies between 27% and 35% of the
    // height, so the two middle samples enclose it.
    const heights = [0.05, 0.27, 0.35, 0.95];
    const shown = ["blue", "blue", "orange", "orange"];
    await expect.poll(() => coloursOn(canvasOf(player), heights)).toEqual(shown);
    // Nothing of one picture shows where it meets the other.
    expect(coloursOn(canvasOf(player), heights, 0)).toEqual(shown);
    expect(plugin.active).toBe(true);
    expect(player.video?.checkVisibility()).toBe(false);

    // Another engine for the same film.
    player.config = {};
    await player.play();
    const draw = vi.spyOn(WebGLRenderingContext.prototype, "drawArrays");
    // The spy still draws; more than five calls show that drawing goes on with the new engine.
    await expect.poll(() => draw.mock.calls.length).toBeGreaterThan(5);
    draw.mockRestore();

    player.src = mediaAddress("film.flv");
    await player.play();
    // The ordinary film has to run before the plugin's state says anything about it.
    await expect.poll(() => player.currentTime).toBeGreaterThan(0);
    expect(plugin.active).toBe(false);
    expect(player.video?.checkVisibility()).toBe(true);
  },
);

test("a paused film shows its first picture, and each that somebody seeks", async () => {
  // Set before the player exists, so the very first draw is counted too.
  const draw = vi.spyOn(WebGLRenderingContext.prototype, "drawArrays");
  const { player } = showPlayer(AlphaVideoPlugin, {
    src: mediaAddress("film.mp4"),
    preload: "auto",
    plugins: { AlphaVideoPlugin: { active: true } },
  });
  for (const seconds of [0, 7, 1, 9, 3]) {
    const before = draw.mock.calls.length;
    // The first round doesn't seek: it waits for the picture that shows by itself.
    if (seconds) player.currentTime = seconds;
    await expect.poll(() => draw.mock.calls.length).toBeGreaterThan(before);
  }
  draw.mockRestore();
});

test("a see-through film shows again once the graphics processor is back", async () => {
  const src = mediaAddress("see-through.flv");
  const { player } = showPlayer(AlphaVideoPlugin, { src, muted: true, preload: "auto" });
  const canvas = canvasOf(player);
  const middle = () => coloursOn(canvas, [0.7]);
  await expect.poll(middle).toEqual(["orange"]);
  // A canvas answers with the context it already has, so this is the renderer's own.
  const loss = canvas.getContext("webgl")?.getExtension("WEBGL_lose_context");
  const isLost = new Promise((resolve) => canvas.addEventListener("webglcontextlost", resolve));
  loss?.loseContext();
  await isLost;
  // It can only be restored once everybody has heard of the loss.
  await new Promise((resolve) => setTimeout(resolve));
  loss?.restoreContext();
  // A restored context has none of its old shaders or textures, so orange shows that they were
  // built anew.
  await expect.poll(middle).toEqual(["orange"]);
});

test("an ordinary film leaves the few drawing contexts of the browser to others", async () => {
  const { player } = showPlayer(AlphaVideoPlugin, { src: mediaAddress("film.flv"), muted: true });
  await player.play();
  await expect.poll(() => player.currentTime).toBeGreaterThan(0);
  player.src = "";
  // A canvas has one kind of context for life.
  expect(canvasOf(player).getContext("2d")).not.toBeNull();
});

test.each([
  ["WebGL", AlphaRendererWebgl, "see-through.flv", "1:1"],
  ["WebGL", AlphaRendererWebgl, "see-through-small.flv", "2:1"],
  ["a plain canvas", AlphaRenderer2d, "see-through.flv", "1:1"],
  ["a plain canvas", AlphaRenderer2d, "see-through-small.flv", "2:1"],
] as const)("with %s the picture fits as the page asks", async (_, Renderer, name, type) => {
  const { player, container } = showPlayer(AlphaVideoPlugin, {
    src: mediaAddress(name),
    preload: "auto",
    muted: true,
    plugins: { AlphaVideoPlugin: { active: false } },
  });
  await player.play();
  // Until a frame was presented, the element may have nothing to draw.
  await new Promise((resolve) => player.requestVideoFrameCallback(resolve));
  const view = container.appendChild(document.createElement("canvas"));
  Object.assign(view.style, { display: "block", width: "200px", height: "320px" });
  // With a width of 0 the renderer takes the frame's size from the element itself.
  const context: Omit<AlphaRenderContext, "objectFit"> = {
    player,
    view,
    logger: player.logger,
    videoWidth: 0,
    videoHeight: 0,
    type,
  };
  // Each fit gets a new renderer on the same canvas, which hands out the same context again.
  const draw = async (objectFit: string) => {
    const renderer = new Renderer({ ...context, objectFit });
    expect(await renderer.draw()).toBe(true);
    return coloursOn(view, [0.2, 0.28, 0.45, 0.73, 0.78]);
  };
  // The canvas is taller in shape than the picture. `contain` centres it: 0.73 is still inside and
  // 0.78 below it, so it covers between 46% and 56% of the height (0.5 + 0.46 / 2 = 0.73). `fill`
  // and `cover` reach the bottom, so there 0.78 is orange.
  expect(await draw("contain")).toEqual(["blue", "blue", "orange", "orange", "blue"]);
  expect(await draw("fill")).toEqual(["blue", "blue", "orange", "orange", "orange"]);
  expect(await draw("cover")).toEqual(["blue", "blue", "orange", "orange", "orange"]);

  // An engine that decodes by itself hands its pictures over as pixels.
  vi.spyOn(player, "canvas", "get").mockReturnValue(document.createElement("canvas"));
  // `draw` asks for a screenshot as soon as the player has a canvas; the pixels are taken here,
  // once, from the frame that the element shows now.
  vi.spyOn(player, "screenshot").mockResolvedValue(pixelsOf(player.video));
  expect(await draw("contain")).toEqual(["blue", "blue", "orange", "orange", "blue"]);
});
