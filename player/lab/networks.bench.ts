// How the player gets over bad networks beside others that play the same streams over the same lines.
// `npm run bench -- networks live` runs those whose names hold the word.
import { createRequire } from "node:module";
import { liveFolder, openSourcePage } from "#testing";
import type { Player } from "./measure.ts";
import type { Result } from "./measure-networks.ts";
import type { Phase } from "./measure-playlists.ts";

type Measures = typeof import("./measure-networks.ts") & typeof import("./measure-playlists.ts");

const BREAKS_SEC = [0.5, 1.5, 5, 20];
/** A machine that is busy makes this much of a difference. */
const TOLERANCE_SEC = 1;

const wanted = process.argv[2] ?? "";
const { page, close } = await openSourcePage();
let failed = false;

/** Calls a function of the page's module. */
const measure = <Name extends keyof Measures>(
  name: Name,
  ...values: Parameters<Measures[Name]>
): Promise<Awaited<ReturnType<Measures[Name]>>> =>
  page.evaluate(
    `Promise.all([
      import("/dashboard/player/lab/measure-networks.ts"),
      import("/dashboard/player/lab/measure-playlists.ts"),
    ]).then((modules) => Object.assign({}, ...modules).${name}(...${JSON.stringify(values)}))`,
  );

try {
  const { resolve } = createRequire(import.meta.url);
  await page.addScriptTag({ path: resolve("hls.js/dist/hls.min.js") });

  const live = () => `${liveFolder("hls-short")}/index.m3u8`;
  await compareBreaks("MP4", () => "reel-small.mp4", "element");
  await compareBreaks("HLS on demand", () => "hls-small/index.m3u8", "hls.js");
  await compareBreaks("live HLS", live, "hls.js");
  await compareDelays();
  // Nobody else plays it.
  await compareBreaks("live FLV", () => "live-flv/film.flv");
  await compareSeeks("seeks into fragments without a key picture");
  await compareLadders("ladder of eight levels");
} finally {
  await close();
}
process.exit(failed ? 1 : 0);

/** Early and late in the film. All films of a kind play at the same time, on the same machine. */
async function compareBreaks(kind: string, name: () => string, peer?: Player): Promise<void> {
  if (!kind.includes(wanted)) return;
  const cases = (["early", "late"] as const).flatMap((moment) =>
    BREAKS_SEC.map((length) => ({ moment, length })),
  );
  const rows = await Promise.all(
    cases.map(async ({ moment, length }) => {
      const [own, other] = await Promise.all([
        measure("measureBreak", "kernel", name(), moment, length),
        peer && measure("measureBreak", peer, name(), moment, length),
      ]);
      return { what: `${length} s without network, ${moment} in the film`, own, other };
    }),
  );
  table(`${kind}: seconds of standing still (and buffered before)`, rows, peer);
}

/** By players that know nothing of the network, and by one that remembers a fast one. */
async function compareLadders(kind: string): Promise<void> {
  if (!kind.includes(wanted)) return;
  const slow = { rate: 40_000 };
  const cases: [what: string, phases: Phase[], remembered?: number][] = [
    ["40 kB/s for 12 s, then fast", [{ ...slow, sec: 12 }, {}]],
    ["the same after a fast film", [{ ...slow, sec: 12 }, {}], 6000],
    ["fast, then 40 kB/s for 12 s", [{ rate: 1_500_000, sec: 8 }, { ...slow, sec: 12 }, {}]],
    ["400 kB/s", [{ rate: 400_000 }]],
  ];
  const rows = await Promise.all(
    cases.map(async ([what, phases, remembered]) => {
      const [own, other] = await Promise.all(
        (["kernel", "hls.js"] as const).map((player) =>
          measure("measureLadder", player, "hls-ladder/index.m3u8", phases, remembered),
        ),
      );
      return { what, own, other };
    }),
  );
  table(`${kind}: seconds of standing still (and lines of the picture)`, rows, "hls.js");
}

async function compareSeeks(kind: string): Promise<void> {
  if (!kind.includes(wanted)) return;
  const rows: Row[] = [];
  for (const name of ["hls-sparse", "hls-sparse-fmp4", "hls-sparse-levels"])
    for (const sec of [4.5, 7.5, 9.5]) {
      const path = `${name}/index.m3u8`;
      const own = { sec: await measure("measureExactSeek", "kernel", path, sec) };
      const other = { sec: await measure("measureExactSeek", "hls.js", path, sec) };
      rows.push({ what: `${name} to ${sec} s`, own, other });
    }
  table(`${kind}: seconds until the picture of that time shows`, rows, "hls.js");
}

/** A playlist may list much more than its last seconds. */
async function compareDelays(): Promise<void> {
  if (!"live HLS".includes(wanted)) return;
  const since = Date.now() - 400_000;
  const rows: Row[] = [];
  for (const listed of [10, 180]) {
    const name = `${liveFolder("hls-ts", { since, listed })}/index.m3u8`;
    const [own, other] = await Promise.all([
      measure("measureDelay", "kernel", name, 10),
      measure("measureDelay", "hls.js", name, 10),
    ]);
    rows.push({ what: `with a list of ${listed} s`, own, other });
  }
  table("live HLS: seconds behind the edge", rows, "hls.js");
}

interface Row {
  what: string;
  own: Result;
  other?: Result;
}

function table(title: string, rows: Row[], peer?: Player): void {
  const shown = ({ sec, beside }: Result) => {
    const buffered = beside === undefined ? "" : `(${beside.toFixed(0)})`;
    return (sec?.toFixed(1) ?? "dead").padStart(8) + buffered.padStart(5);
  };
  const heads = ["kernel", peer ?? ""].map((name) => name.padStart(8).padEnd(13));
  console.log(`\n  ${title}\n  ${heads.join("")}`);
  for (const { what, own, other } of rows) {
    const limit = (other?.sec ?? Number.POSITIVE_INFINITY) + TOLERANCE_SEC;
    const isGood = own.sec !== undefined && own.sec < limit;
    failed ||= !isGood;
    const figures = shown(own) + (other ? shown(other) : "".padStart(13));
    console.log(`${isGood ? " " : "!"} ${figures}  ${what}`);
  }
}
