// How fast the preview is, in a real page with pictures of 640 by 360 and the GPU in software.
import { openSourcePage, secondOfColour } from "#testing";
import type { SeenFrame } from "./lab/measure-cuts.ts";

type Measures = typeof import("./lab/measure.ts") & typeof import("./lab/measure-cuts.ts");

const { page, close } = await openSourcePage();
let failed = false;

try {
  const modules = ["measure", "measure-cuts"].map(
    (name) => `import("/dashboard/editor-kernel/lab/${name}.ts")`,
  );
  /** Calls a function of the page's modules. */
  const measure = <Name extends keyof Measures>(
    name: Name,
    ...values: Parameters<Measures[Name]>
  ): Promise<Awaited<ReturnType<Measures[Name]>>> =>
    page.evaluate(
      `Promise.all([${modules}]).then((modules) => Object.assign({}, ...modules).${name}(...${JSON.stringify(values)}))`,
    );

  const { fps, stops, drift, renderCostAvg } = await measure("measurePlaying");
  report("frames a second with overlay and caption", fps, fps > 24);
  report("stops after the start", stops, stops === 0);
  report("seconds that the pictures lag behind in 8 s", -drift, Math.abs(drift) < 0.2);
  report("milliseconds for a frame", renderCostAvg, renderCostAvg < 40);

  const seeks = await measure("measureSeeks");
  report("milliseconds from a seek to its frame, median", median(seeks), median(seeks) < 150);
  report("the slowest seek", Math.max(...seeks), Math.max(...seeks) < 300);

  const small = median(await measure("measureLoads", 125, 500));
  const large = median(await measure("measureLoads", 500, 2000));
  report("milliseconds to take in 125 clips and 500 captions", small, small < 200);
  report("milliseconds to take in 500 clips and 2000 captions", large, large < 200);

  console.log("\n  A film of three hours with 500 clips");
  const { clicks, elements: clicked } = await measure("measureClicks");
  const costs = clicks.map(({ cost }) => cost);
  const click = median(costs);
  report("milliseconds from a seek into another clip to its frame, median", click, click < 150);
  report("the slowest seek", Math.max(...costs), Math.max(...costs) < 600);
  const wrong = clicks.filter(isWrong).length;
  report("seeks that showed another picture first", wrong, wrong === 0);
  report("media elements made for 60 seeks", clicked, clicked <= 8);
  for (const [place, distance] of [
    ["before", -2],
    ["under", 0],
    ["after", 2],
  ] as const) {
    const word = median(await measure("measureDeletedWords", distance));
    report(`milliseconds to delete a word ${place} the playhead`, word, word < 100);
  }
  for (const [cuts, length, leftOut, films] of [
    ["clips of 0.9 s that go on", 0.9, 0, 1],
    ["clips of 0.9 s with words left out", 0.9, 0.4, 1],
    ["clips of 0.25 s with words left out", 0.25, 0.4, 1],
    ["clips of 0.9 s from five such films by turns", 0.9, 0.4, 5],
  ] as const) {
    const { silence, clicks, frames, elements } = await measure(
      "measureCuts",
      length,
      leftOut,
      films,
    );
    report(`milliseconds of silence in 8 s of ${cuts}`, silence, silence === 0);
    report("and clicks", clicks, clicks === 0);
    let late = 0;
    const latest = Math.max(...frames.map((frame) => (late = isWrong(frame) ? late + 1 : 0)));
    report("and frames in a row with an old picture", latest, latest <= 3);
    // One that ends, one that plays and three that wait, of the pictures and of the sound.
    report("and media elements for them", elements, elements <= 10);
  }

  console.log("\n  Loading again and again");
  const devtools = await page.context().newCDPSession(page);
  const heap = async () => {
    await devtools.send("HeapProfiler.collectGarbage");
    return (await devtools.send("Runtime.getHeapUsage")).usedSize / 2 ** 20;
  };
  const before = { ...(await measure("reload", 20)), heap: await heap() };
  const after = { ...(await measure("reload", 200)), heap: await heap() };
  const elements = after.mediaElements - before.mediaElements;
  report("media elements made in 200 reloads", elements, elements === 0);
  const textures = after.textures - before.textures;
  report("textures left by 200 reloads", textures, textures <= 0);
  report("megabytes left by 200 reloads", after.heap - before.heap, after.heap - before.heap < 2);
} finally {
  await close();
}
process.exit(failed ? 1 : 0);

function report(name: string, value: number, isGood: boolean) {
  failed ||= !isGood;
  console.log(`${isGood ? " " : "!"} ${value.toFixed(1).padStart(8)}  ${name}`);
}

/** Whether a frame of the test film isn't that of its second. */
function isWrong({ second, colour: [red = 0, green = 0, blue = 0] }: SeenFrame): boolean {
  return secondOfColour(red, green, blue) !== second % 10;
}

function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
