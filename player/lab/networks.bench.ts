// How the player gets over bad networks beside others that play the same streams over the same lines.
// It prints one table. `npm run bench -- networks live` measures only what has the word in its name.
import { createRequire } from "node:module";
import { liveFolder, makeClip, makePlaylist, openSourcePage } from "#testing";
import type { Player } from "./measure.ts";
import type { Result } from "./measure-networks.ts";
import type { Phase } from "./measure-playlists.ts";

type Measures = typeof import("./measure-networks.ts") & typeof import("./measure-playlists.ts");
/** Calls a function of the page's modules; answers nothing when a player gets stuck. */
type Measure = <Name extends keyof Measures>(
  name: Name,
  ...values: Parameters<Measures[Name]>
) => Promise<Awaited<ReturnType<Measures[Name]>> | undefined>;

/** No measure takes longer unless its player is stuck. */
const LIMIT_MS = 100_000;

/** A line of the table. Each has several cases, which are measured one by one. */
interface Row {
  what: string;
  own: (Result | undefined)[];
  others?: (Result | undefined)[];
  peer?: Player;
}

interface Comparison {
  name: string;
  /** Ours and the others play in windows of their own. */
  run(own: Measure, others: Measure): Promise<Row[]>;
}

const BREAKS_SEC = [0.5, 1.5, 5, 20];
/** A machine that is busy makes this much of a difference. */
const TOLERANCE_SEC = 1;

const slow = { rate: 40_000 };

/** What stands together is measured at the same time: films that wait don't disturb each other. */
const rounds: Comparison[][] = [
  [
    compareBreaks("MP4", () => "reel-small.mp4", "element"),
    compareBreaks("HLS on demand", () => "hls-small/index.m3u8", "hls.js"),
  ],
  [
    compareBreaks("live HLS", () => `${liveFolder("hls-short")}/index.m3u8`, "hls.js"),
    // Nobody else plays it.
    compareBreaks("live FLV", () => "live-flv/film.flv"),
  ],
  [
    { name: "live HLS, seconds behind the edge", run: compareDelays },
    { name: "seeks", run: compareSeeks },
  ],
  [
    // By players that know nothing of the network, and by one that remembers a fast one.
    compareLadder("40 kB/s for 12 s, then fast", [{ ...slow, sec: 12 }, {}]),
    compareLadder("the same after a fast film", [{ ...slow, sec: 12 }, {}], 6000),
    compareLadder("fast, then 40 kB/s for 12 s", [
      { rate: 1_500_000, sec: 8 },
      { ...slow, sec: 12 },
      {},
    ]),
    compareLadder("400 kB/s", [{ rate: 400_000 }]),
  ],
];

/** They are made before anything is measured: that is hard work for the machine. */
const sparse = ["hls-sparse", "hls-sparse-fmp4", "hls-sparse-levels"];
await Promise.all(["film.flv", "reel-small.mp4"].map(makeClip));
for (const name of ["hls-small", "hls-short", "hls-ts", "hls-ladder", ...sparse])
  await makePlaylist(name);

const wanted = process.argv[2] ?? "";
const { page: firstPage, close } = await openSourcePage();
const rows: Row[] = [];
try {
  for (const round of rounds) {
    const chosen = round.filter(({ name }) => name.includes(wanted));
    const windows = await Promise.all(chosen.map(() => Promise.all([openWindow(), openWindow()])));
    rows.push(...(await Promise.all(chosen.map(({ run }, i) => run(...windows[i])))).flat());
  }
} finally {
  await close();
}
process.exit(printTable(rows) ? 0 : 1);

/** Players of the same window share what they remember, and their time. */
async function openWindow(): Promise<Measure> {
  const browser = firstPage.context().browser();
  if (!browser) throw new Error("The browser is gone");
  const page = await browser.newPage({ viewport: { width: 800, height: 600 } });
  await page.goto(firstPage.url());
  const { resolve } = createRequire(import.meta.url);
  await page.addScriptTag({ path: resolve("hls.js/dist/hls.min.js") });
  const modules = `Promise.all([
    import("/dashboard/player/lab/measure-networks.ts"),
    import("/dashboard/player/lab/measure-playlists.ts"),
  ]).then((modules) => Object.assign({}, ...modules))`;
  await page.evaluate(`${modules}.then(() => undefined)`);
  return (name, ...values) =>
    page.evaluate(
      `${modules}.then((all) => Promise.race([
        all.${name}(...${JSON.stringify(values)}),
        new Promise((resolve) => setTimeout(resolve, ${LIMIT_MS})),
      ]))`,
    );
}

/** Early and late in the film. */
function compareBreaks(kind: string, address: () => string, peer?: Player): Comparison {
  const run = (ownWindow: Measure, otherWindow: Measure) =>
    Promise.all(
      (["early", "late"] as const).map(async (moment): Promise<Row> => {
        const watch = (measure: Measure, player: Player) =>
          Promise.all(
            BREAKS_SEC.map((length) => measure("measureBreak", player, address(), moment, length)),
          );
        const [own, others] = await Promise.all([
          watch(ownWindow, "kernel"),
          peer && watch(otherWindow, peer),
        ]);
        const lengths = BREAKS_SEC.join(", ");
        const what = `${kind} stands still for breaks of ${lengths} s, ${moment} (s buffered)`;
        return { what, own, others, peer };
      }),
    );
  return { name: kind, run };
}

function compareLadder(network: string, phases: Phase[], remembered?: number): Comparison {
  const run = async (ownWindow: Measure, otherWindow: Measure): Promise<Row[]> => {
    const watch = async (measure: Measure, player: Player) => [
      await measure("measureLadder", player, "hls-ladder/index.m3u8", phases, remembered),
    ];
    const [own, others] = await Promise.all([
      watch(ownWindow, "kernel"),
      watch(otherWindow, "hls.js"),
    ]);
    const what = `Ladder of eight levels, ${network}: first picture + standing still (lines)`;
    return [{ what, own, others, peer: "hls.js" }];
  };
  return { name: `ladder, ${network}`, run };
}

function compareSeeks(ownWindow: Measure, otherWindow: Measure): Promise<Row[]> {
  const times = [4.5, 7.5, 9.5];
  return Promise.all(
    sparse.map(async (name): Promise<Row> => {
      const watch = async (measure: Measure, player: Player) => {
        const results: Result[] = [];
        for (const sec of times)
          results.push({
            sec: await measure("measureExactSeek", player, `${name}/index.m3u8`, sec),
          });
        return results;
      };
      const [own, others] = await Promise.all([
        watch(ownWindow, "kernel"),
        watch(otherWindow, "hls.js"),
      ]);
      const what = `Seeks into fragments without a key picture (${name}), to ${times.join(", ")} s`;
      return { what, own, others, peer: "hls.js" };
    }),
  );
}

/** A playlist may list much more than its last seconds. */
async function compareDelays(ownWindow: Measure, otherWindow: Measure): Promise<Row[]> {
  const since = Date.now() - 400_000;
  const lengths = [10, 180];
  const watch = (measure: Measure, player: Player) =>
    Promise.all(
      lengths.map((listed) => {
        const name = `${liveFolder("hls-ts", { since, listed })}/index.m3u8`;
        return measure("measureDelay", player, name, 10);
      }),
    );
  const [own, others] = await Promise.all([
    watch(ownWindow, "kernel"),
    watch(otherWindow, "hls.js"),
  ]);
  const what = `Live HLS is behind its edge with lists of ${lengths.join(", ")} s`;
  return [{ what, own, others, peer: "hls.js" }];
}

/** As Markdown, in seconds. Answers whether the player does as well as the others. */
function printTable(rows: Row[]): boolean {
  console.log("\n| Seconds | ours | beside it |\n|---|---|---|");
  let isGood = true;
  for (const { what, own, others, peer } of rows) {
    const isWorse = own.some((result, index) => {
      const sec = result?.sec;
      const limit = others?.[index]?.sec ?? Number.POSITIVE_INFINITY;
      return sec === undefined || sec >= limit + TOLERANCE_SEC;
    });
    isGood &&= !isWorse;
    const beside = others ? `${others.map(show).join(", ")} ${peer}` : "";
    console.log(
      `| ${what} | ${own.map(show).join(", ")}${isWorse ? " **worse**" : ""} | ${beside} |`,
    );
  }
  return isGood;
}

function show({ sec, first, beside }: Result = { sec: undefined }): string {
  if (sec === undefined) return "never";
  const time =
    first === undefined ? sec.toFixed(1) : `${first.toFixed(1)} + ${(sec - first).toFixed(1)}`;
  return beside === undefined ? time : `${time} (${beside.toFixed(0)})`;
}
