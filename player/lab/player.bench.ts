// How fast the player is beside a media element that plays the same address by itself.
import { openSourcePage } from "#testing";
import type { Player } from "./measure.ts";

type Measures = typeof import("./measure.ts");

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
  await compareLoads("reel.mp4", 50);
  await compareLoads("hls-ts/index.m3u8", 50);
  const longest = await compareLoads("film-3h.mp4", 100);
  report("milliseconds at most that the page stands still for it", longest, longest < 50);

  await compareSeeks("in what is buffered", "reel.mp4", [3, 9, 1, 7, 5, 11, 2, 8, 4]);
  await compareSeeks("elsewhere in a minute", "reel.mp4", [50, 5, 35, 55, 20, 45, 10, 58, 30]);
  const clips = Array.from({ length: 15 }, (_, index) => ((index + 1) * 3001.7) % 10_700);
  await compareSeeks("elsewhere in three hours", "film-3h.mp4", clips);

  const [early = 0, late = 0] = await measure("measureMemory", "film-3h.mp4", [10, 20]);
  report("megabytes more after 20 minutes than after 10", late - early, late - early < 5);
} finally {
  await close();
}
process.exit(failed ? 1 : 0);

/** In turns, so that both meet the same machine. Answers the longest that the page stood still. */
async function compareLoads(name: string, allowance: number): Promise<number> {
  const costs: Record<Player, number[]> = { element: [], kernel: [] };
  let longest = 0;
  for (let round = 0; round < ROUNDS; round++)
    for (const player of ["element", "kernel"] as const) {
      const load = await measure("measureLoad", player, name);
      costs[player].push(load.cost);
      if (player === "kernel" && round > 0) longest = Math.max(longest, load.longest);
    }
  compare(`from load to picture, ${name}`, costs, median(costs.element) + allowance);
  return longest;
}

async function compareSeeks(where: string, name: string, times: number[]): Promise<void> {
  const costs = {
    element: await measure("measureSeeks", "element", name, times),
    kernel: await measure("measureSeeks", "kernel", name, times),
  };
  compare(`from a seek to its picture, ${where}`, costs, 150);
}

function compare(what: string, costs: Record<Player, number[]>, limit: number): void {
  const [element, kernel] = [median(costs.element), median(costs.kernel)];
  report(`milliseconds ${what} (the element: ${element.toFixed(0)})`, kernel, kernel < limit);
}

function report(name: string, value: number, isGood: boolean): void {
  failed ||= !isGood;
  console.log(`${isGood ? " " : "!"} ${value.toFixed(1).padStart(8)}  ${name}`);
}

function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
