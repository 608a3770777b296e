// What the benchmark runs inside of the page.
import type Hls from "hls.js";
import { VeskPlayerKernel } from "#player/kernel";

declare global {
  interface Window {
    /** The benchmark adds its script to the page. */
    Hls: typeof Hls;
  }
}

/** Who loads and seeks: the media element by itself, a player of the field, or our own pipeline. */
export type Player = "element" | "hls.js" | "kernel";

/** Of one of the test media, or of whatever has an address already. */
const addressOf = (name: string) => new URL(name, new URL("/test-media/", location.href)).href;
export const wait = (milliseconds: number) =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));

export function createPlayer(player: Player, name: string) {
  const video = document.createElement("video");
  video.muted = true;
  video.preload = "auto";
  video.crossOrigin = "anonymous";
  document.body.append(video);
  const { end, ...others } = startPlayer(player, video, addressOf(name));
  return {
    video,
    ...others,
    end() {
      end();
      video.remove();
    },
  };
}

/** `playingDate`: when the picture that shows was on the air, in ms since 1970. */
function startPlayer(player: Player, video: HTMLVideoElement, address: string) {
  if (player === "kernel") {
    const kernel = new VeskPlayerKernel(video);
    let zeroDate = Number.NaN;
    kernel.on("levelUpdated", (info) => {
      zeroDate = (info?.utcs[0] ?? Number.NaN) - 1000 * (info?.times[0] ?? 0);
    });
    const playingDate = () => zeroDate + 1000 * video.currentTime;
    return { load: () => kernel.load(address), end: () => kernel.destroy(), playingDate };
  }
  if (player === "hls.js") {
    const hls = new window.Hls();
    const load = () => {
      hls.loadSource(address);
      hls.attachMedia(video);
    };
    return { load, end: () => hls.destroy(), playingDate: () => Number(hls.playingDate) };
  }
  const load = () => {
    video.src = address;
  };
  const end = () => {
    video.removeAttribute("src");
    video.load();
  };
  return { load, end, playingDate: () => Number.NaN };
}

export const nextPicture = (video: HTMLVideoElement) =>
  new Promise((resolve) => video.requestVideoFrameCallback(resolve));

/** A player whose first picture shows. */
export async function openFilm(player: Player, name: string) {
  const { load, ...film } = createPlayer(player, name);
  const shown = nextPicture(film.video);
  load();
  await shown;
  return film;
}

/** Milliseconds from a load to its first picture, and the longest that the page stood still. */
export async function measureLoad(player: Player, name: string) {
  const tasks: number[] = [];
  const observer = new PerformanceObserver((list) =>
    tasks.push(...list.getEntries().map(({ duration }) => duration)),
  );
  observer.observe({ type: "longtask" });
  const { video, load, end } = createPlayer(player, name);
  const shown = nextPicture(video);
  const begin = performance.now();
  load();
  await shown;
  const cost = performance.now() - begin;
  await wait(300);
  observer.disconnect();
  end();
  return { cost, longest: Math.max(0, ...tasks) };
}

/** Milliseconds from each seek to its picture. */
export async function measureSeeks(player: Player, name: string, times: number[]) {
  const { video, end } = await openFilm(player, name);
  await wait(1000);
  const costs: number[] = [];
  for (const time of times) {
    const sought = new Promise((resolve) =>
      video.addEventListener("seeked", resolve, { once: true }),
    );
    const begin = performance.now();
    video.currentTime = time;
    await Promise.all([sought, nextPicture(video)]);
    costs.push(performance.now() - begin);
    await wait(150);
  }
  end();
  return costs;
}

/** Megabytes of the page and its workers after so many minutes of a film, which plays 16 times as fast. */
export async function measureMemory(name: string, minutes: number[]) {
  const { video, end } = await openFilm("kernel", name);
  video.playbackRate = 16;
  await video.play();
  const sizes: number[] = [];
  for (const minute of minutes) {
    while (video.currentTime < minute * 60) await wait(100);
    sizes.push(await readMemory());
  }
  end();
  return sizes;
}

/** Kernels that are destroyed at any moment of a load, and one whose source changes as quickly. */
export async function comeAndGo(count: number, names: string[]): Promise<void> {
  const addresses = Array.from({ length: count }, (_, i) => addressOf(names[i % names.length]));
  const pauses = [0, 20, 120, 350];
  const lasting = new VeskPlayerKernel(document.createElement("video"));
  for (const [i, address] of addresses.entries()) {
    const kernel = new VeskPlayerKernel(document.createElement("video"));
    kernel.load(address);
    lasting.load(address);
    await wait(pauses[i % pauses.length]);
    kernel.destroy();
  }
  lasting.destroy();
  await wait(500);
}

async function readMemory(): Promise<number> {
  const measure: unknown = Reflect.get(performance, "measureUserAgentSpecificMemory");
  if (typeof measure !== "function") throw new Error("The page isn't isolated");
  const { bytes } = await measure.call(performance);
  return bytes / 2 ** 20;
}
