// How fast the player is beside others that play the same address: the media element by itself, and
// for playlists a player of the field.
import { createRequire } from "node:module";
import { openSourcePage } from "#testing";
import type { Player } from "./measure.ts";

type Measures = typeof import("./measure.ts");
type Peer = Exclude<Player, "kernel">;
type Costs = Record<"peer" | "kernel", number[]>;

const ROUNDS = 9;
const { page, close } = await openSourcePage();
let failed = false;

/** Calls a function of the page's module. */
const measure = <Name extends keyof Measures>(
  name: Name,
  ...values: Parameters<Measures[Name]>
): Promise<Awaited<ReturnType<Measures[Name]>>> =>
  page.evaluate(
    `import("/dashboard/player/lab/measure.ts").then((module) => module.${name}(...${JSON.stringify(values)}))`,
  );

try {
  // As its users get it, with its worker. Vite would take that apart.
  const { resolve } = createRequire(import.meta.url);
  await page.addScriptTag({ path: resolve("hls.js/dist/hls.min.js") });

  await compareLoads("reel-720p.mp4", "element", 50);
  await compareLoads("hls-720p/index.m3u8", "hls.js", 50);
  const longest = await compareLoads("film-3h.mp4", "element", 100);
  report("milliseconds at most that the page stands still for it", longest, longest < 50);

  const near = [3, 9, 1, 7, 5, 11, 2, 8, 4];
  await compareSeeks("in what is buffered", "reel-720p.mp4", "element", near);
  await compareSeeks("in a buffered playlist", "hls-720p/index.m3u8", "hls.js", near);
  const far = [50, 5, 35, 55, 20, 45, 10, 58, 30];
  await compareSeeks("elsewhere in a minute", "reel-720p.mp4", "element", far);
  const clips = Array.from({ length: 15 }, (_, index) => ((index + 1) * 3001.7) % 10_700);
  await compareSeeks("elsewhere in three hours", "film-3h.mp4", "element", clips);

  console.log("\n  After 50 kernels and 50 changes of the source");
  const requests = new Set<unknown>();
  // Not the scripts of workers that end before they begin: the browser never tells their end.
  page.on("request", (request) => request.url().startsWith("http") && requests.add(request));
  page.on("requestfinished", (request) => requests.delete(request));
  page.on("requestfailed", (request) => requests.delete(request));
  const devtools = await page.context().newCDPSession(page);
  const countLeftovers = async () => {
    await devtools.send("HeapProfiler.collectGarbage");
    const { usedSize } = await devtools.send("Runtime.getHeapUsage");
    const { nodes, jsEventListeners } = await devtools.send("Memory.getDOMCounters");
    return { heap: usedSize / 2 ** 20, nodes, jsEventListeners };
  };
  const sources = ["reel-720p.mp4", "hls-720p/index.m3u8", "film.flv", "live-flv/film.flv"];
  await measure("comeAndGo", 10, sources);
  const before = await countLeftovers();
  await measure("comeAndGo", 50, sources);
  const after = await countLeftovers();
  report("requests that go on", requests.size, requests.size === 0);
  // One waits a while for the next film.
  report("workers left", page.workers().length, page.workers().length <= 1);
  const listeners = after.jsEventListeners - before.jsEventListeners;
  report("listeners left", listeners, listeners <= 0);
  report("elements left", after.nodes - before.nodes, after.nodes <= before.nodes);
  report("megabytes left", after.heap - before.heap, after.heap - before.heap < 2);

  console.log("\n  A film of three hours at 16 times its speed");
  const [early = 0, late = 0] = await measure("measureMemory", "film-3h.mp4", [10, 20]);
  report("megabytes more after 20 minutes than after 10", late - early, late - early < 5);
} finally {
  await close();
}
process.exit(failed ? 1 : 0);

/** In turns, so that both meet the same machine. Answers the longest that the page stood still. */
async function compareLoads(name: string, peer: Peer, allowance: number): Promise<number> {
  const costs: Costs = { peer: [], kernel: [] };
  let longest = 0;
  for (let round = 0; round < ROUNDS; round++) {
    costs.peer.push((await measure("measureLoad", peer, name)).cost);
    const load = await measure("measureLoad", "kernel", name);
    costs.kernel.push(load.cost);
    if (round > 0) longest = Math.max(longest, load.longest);
  }
  compare(`from load to picture, ${name}`, peer, costs, median(costs.peer) + allowance);
  return longest;
}

async function compareSeeks(
  where: string,
  name: string,
  peer: Peer,
  times: number[],
): Promise<void> {
  const costs = {
    peer: await measure("measureSeeks", peer, name, times),
    kernel: await measure("measureSeeks", "kernel", name, times),
  };
  compare(`from a seek to its picture, ${where}`, peer, costs, 150);
}

function compare(what: string, peer: Peer, costs: Costs, limit: number): void {
  const other = `${peer}: ${median(costs.peer).toFixed(0)}`;
  const own = median(costs.kernel);
  report(`milliseconds ${what} (${other})`, own, own < limit);
}

function report(name: string, value: number, isGood: boolean): void {
  failed ||= !isGood;
  console.log(`${isGood ? " " : "!"} ${value.toFixed(1).padStart(8)}  ${name}`);
}

function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
