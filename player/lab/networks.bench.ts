// How the player gets over bad networks beside others that play the same streams over the same lines.
// `npm run bench -- networks live` runs those whose names hold the word.
import { createRequire } from "node:module";
import { liveFolder, openSourcePage } from "#testing";
import type { Player } from "./measure.ts";
import type { BreakResult } from "./measure-networks.ts";

type Measures = typeof import("./measure-networks.ts");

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
    `import("/dashboard/player/lab/measure-networks.ts").then((module) => module.${name}(...${JSON.stringify(values)}))`,
  );

try {
  const { resolve } = createRequire(import.meta.url);
  await page.addScriptTag({ path: resolve("hls.js/dist/hls.min.js") });

  const live = () => `${liveFolder("hls-short")}/index.m3u8`;
  await compareBreaks("MP4", () => "reel-small.mp4", "element");
  await compareBreaks("HLS on demand", () => "hls-small/index.m3u8", "hls.js");
  await compareBreaks("live HLS", live, "hls.js");
  // Nobody else plays it.
  await compareBreaks("live FLV", () => "live-flv/film.flv");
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
  table(`${kind}: seconds of standing still`, rows, peer);
}

interface Row {
  what: string;
  own: BreakResult;
  other?: BreakResult;
}

function table(title: string, rows: Row[], peer?: Player): void {
  const cell = (value: string) => value.padStart(8);
  const shown = (result: BreakResult | undefined) =>
    result ? cell(result.still?.toFixed(1) ?? "dead") + cell(`(${result.ahead.toFixed(0)})`) : "";
  console.log(
    `\n  ${title} (and buffered before)\n  ${cell("kernel")}${cell("")}${cell(peer ?? "")}`,
  );
  for (const { what, own, other } of rows) {
    const limit = (other?.still ?? Number.POSITIVE_INFINITY) + TOLERANCE_SEC;
    const isGood = own.still !== undefined && own.still < limit;
    failed ||= !isGood;
    console.log(`${isGood ? " " : "!"} ${shown(own)}${shown(other)}  ${what}`);
  }
}
