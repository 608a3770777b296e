// How fast the preview is, in a real page with pictures of 640 by 360 and the GPU in software.
import { Aims, median, openSourcePage, secondOfColour } from "#testing";
import type { SeenFrame } from "./lab/measure-cuts.ts";

type PlayedCuts = Awaited<ReturnType<Measures["measureCuts"]>>;
type Measures = typeof import("./lab/measure.ts") & typeof import("./lab/measure-cuts.ts");

const { page, close } = await openSourcePage();
const aims = new Aims();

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

  aims.heading("A short film");
  const { fps, stops, drift, renderCostAvg } = await measure("measurePlaying");
  aims.atLeast(24, fps, "frames a second with overlay and caption");
  aims.atMost(0, stops, "stops after the start");
  aims.atMost(0.2, Math.abs(drift), "seconds that the pictures lag behind in 8 s");
  aims.atMost(40, renderCostAvg, "milliseconds for a frame");
  const seeks = await measure("measureSeeks");
  aims.atMost(150, median(seeks), "milliseconds from a seek to its frame, median");
  aims.atMost(300, Math.max(...seeks), "the slowest seek");
  for (const [clips, captions] of [
    [125, 500],
    [500, 2000],
  ] as const) {
    const load = median(await measure("measureLoads", clips, captions));
    aims.atMost(200, load, `milliseconds to take in ${clips} clips and ${captions} captions`);
  }

  aims.heading("A film of three hours with 500 clips");
  const { clicks, elements: clicked } = await measure("measureClicks");
  const costs = clicks.map(({ cost }) => cost);
  aims.atMost(
    150,
    median(costs),
    "milliseconds from a seek into another clip to its frame, median",
  );
  aims.atMost(600, Math.max(...costs), "the slowest seek");
  aims.atMost(0, clicks.filter(isWrong).length, "seeks that showed another picture first");
  aims.atMost(8, clicked, "media elements made for 60 seeks");
  for (const [place, distance] of [
    ["before", -2],
    ["under", 0],
    ["after", 2],
  ] as const) {
    const word = median(await measure("measureDeletedWords", distance));
    aims.atMost(100, word, `milliseconds to delete a word ${place} the playhead`);
  }

  for (const [cuts, length, leftOut, films] of [
    ["clips of 0.9 s that go on", 0.9, 0, 1],
    ["clips of 0.9 s with words left out", 0.9, 0.4, 1],
    ["clips of 0.25 s with words left out", 0.25, 0.4, 1],
    ["clips of 0.9 s from five such films by turns", 0.9, 0.4, 5],
  ] as const) {
    aims.heading(`8 s of ${cuts}`);
    const played = await measure("measureCuts", length, leftOut, films);
    aims.atMost(0, played.silence, "milliseconds of silence");
    aims.atMost(0, played.clicks, "clicks");
    // Three frames, which nobody notices.
    aims.atMost(160, longestWait(played), "milliseconds at most without the right picture");
    // One that ends, one that plays and three that wait, of the pictures and of the sound.
    aims.atMost(10, played.elements, "media elements");
  }

  aims.heading("Loading again and again");
  const devtools = await page.context().newCDPSession(page);
  const heap = async () => {
    await devtools.send("HeapProfiler.collectGarbage");
    return (await devtools.send("Runtime.getHeapUsage")).usedSize / 2 ** 20;
  };
  const before = { ...(await measure("reload", 20)), heap: await heap() };
  const after = { ...(await measure("reload", 200)), heap: await heap() };
  const elements = after.mediaElements - before.mediaElements;
  aims.atMost(0, elements, "media elements made in 200 reloads");
  aims.atMost(0, after.textures - before.textures, "textures left by 200 reloads");
  aims.atMost(2, after.heap - before.heap, "megabytes left by 200 reloads");
} finally {
  await close();
}
process.exit(aims.print() ? 0 : 1);

/** Whether a frame of the test film isn't that of its second. */
function isWrong({ second, colour: [red = 0, green = 0, blue = 0] }: SeenFrame): boolean {
  return secondOfColour(red, green, blue) !== second % 10;
}

/** Milliseconds without a frame that shows the picture of its time. */
function longestWait({ span: [begin, end], frames }: PlayedCuts): number {
  const times = frames.flatMap((frame) => (isWrong(frame) ? [] : frame.shownAt));
  return Math.max(...[...times, end].map((time, index) => time - (times[index - 1] ?? begin)));
}
