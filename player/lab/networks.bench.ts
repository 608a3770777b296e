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
  watch(measure: Measure, player: Player): Promise<(Result | undefined)[]>;
}

interface Comparison {
  name: string;
  /** Who plays the same beside ours, in a window of its own. */
  peer?: Player;
  rows: Row[];
}

interface MeasuredRow {
  what: string;
  own: (Result | undefined)[];
  others?: (Result | undefined)[];
  peer?: Player;
}

const BREAKS_SEC = [0.5, 1.5, 5, 20];
/** A machine that is busy makes this much of a difference. */
const TOLERANCE_SEC = 1;

const slow = { rate: 40_000 };
const sparse = ["hls-sparse", "hls-sparse-fmp4", "hls-sparse-levels"];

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
    { name: "live HLS, seconds behind the edge", peer: "hls.js", rows: [compareDelays()] },
    { name: "seeks", peer: "hls.js", rows: sparse.map(compareSeeks) },
  ],
  [
    { name: "refusals", peer: "hls.js", rows: [compareRefusals()] },
    { name: "live HLS with sound apart", peer: "hls.js", rows: [compareStarts()] },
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
await Promise.all(["film.flv", "reel-small.mp4"].map(makeClip));
for (const name of ["hls-small", "hls-short", "hls-ts", "hls-ladder", "hls-levels", ...sparse])
  await makePlaylist(name);

const wanted = process.argv[2] ?? "";
const { page: firstPage, close } = await openSourcePage();
const rows: MeasuredRow[] = [];
try {
  for (const round of rounds) {
    const chosen = round.filter(({ name }) => name.includes(wanted));
    // All windows are open before the first film begins.
    const windows = await Promise.all(chosen.map(() => Promise.all([openWindow(), openWindow()])));
    const results = await Promise.all(chosen.map((each, i) => compare(each, ...windows[i])));
    rows.push(...results.flat());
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

function compare({ peer, rows }: Comparison, ours: Measure, theirs: Measure) {
  return Promise.all(
    rows.map(async ({ what, watch }): Promise<MeasuredRow> => {
      const both = [watch(ours, "kernel"), peer && watch(theirs, peer)] as const;
      const [own, others] = await Promise.all(both);
      return { what, own, others, peer };
    }),
  );
}

/** Early and late in the film. */
function compareBreaks(kind: string, address: () => string, peer?: Player): Comparison {
  const lengths = BREAKS_SEC.join(", ");
  const rows = (["early", "late"] as const).map(
    (moment): Row => ({
      what: `${kind} stands still for breaks of ${lengths} s, ${moment} (s buffered)`,
      watch: (measure, player) =>
        Promise.all(
          BREAKS_SEC.map((length) => measure("measureBreak", player, address(), moment, length)),
        ),
    }),
  );
  return { name: kind, peer, rows };
}

function compareLadder(network: string, phases: Phase[], remembered?: number): Comparison {
  const row: Row = {
    what: `Ladder of eight levels, ${network}: first picture + standing still (lines)`,
    watch: async (measure, player) => [
      await measure("measureLadder", player, "hls-ladder/index.m3u8", phases, remembered),
    ],
  };
  return { name: `ladder, ${network}`, peer: "hls.js", rows: [row] };
}

function compareSeeks(name: string): Row {
  const times = [4.5, 7.5, 9.5];
  return {
    what: `Seeks into fragments without a key picture (${name}), to ${times.join(", ")} s`,
    async watch(measure, player) {
      const results: Result[] = [];
      for (const time of times)
        results.push({
          sec: await measure("measureExactSeek", player, `${name}/index.m3u8`, time),
        });
      return results;
    },
  };
}

/** A playlist may list much more than its last seconds. */
function compareDelays(): Row {
  const lengths = [10, 180];
  return {
    what: `Live HLS is behind its edge with lists of ${lengths.join(", ")} s`,
    watch(measure, player) {
      const since = Date.now() - 400_000;
      return Promise.all(
        lengths.map((listed) => {
          const name = `${liveFolder("hls-ts", { since, listed })}/index.m3u8`;
          return measure("measureDelay", player, name, 10);
        }),
      );
    },
  };
}

function compareRefusals(): Row {
  const moments = ["early", "late"] as const;
  return {
    what: "HLS on demand, 404 for 3 s, early and late: seconds that stand still or are left out (s buffered)",
    watch: (measure, player) =>
      Promise.all(
        moments.map((moment) =>
          measure("measureRefusal", player, "hls-small/index.m3u8", moment, 3),
        ),
      ),
  };
}

/** Nothing but the media themselves tells how the lists belong together. */
function compareStarts(): Row {
  const lags = [2000, -2000];
  return {
    what: "Live HLS without dates, its sound's list 2 s behind and ahead: first picture",
    watch(measure, player) {
      const since = Date.now() - 21_000;
      return Promise.all(
        lags.map((soundLag) => {
          const folder = liveFolder("hls-levels", { since, undated: 1, soundLag });
          return measure("measureStart", player, `${folder}/index.m3u8`);
        }),
      );
    },
  };
}

/** As Markdown, in seconds. Answers whether the player does as well as the others. */
function printTable(rows: MeasuredRow[]): boolean {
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
