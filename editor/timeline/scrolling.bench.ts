// The longest frame while the timeline of a three-hour film with 500 cuts is scrolled. Other work on the
// machine lengthens frames too, so the best of some runs counts.
import { openSourcePage } from "#testing";

type Measures = typeof import("./testing/measure-scrolling.tsx");

/** Milliseconds: two frames of a usual screen, and what the clock may be off. */
const MOST = 34;

const { page, close } = await openSourcePage();
let failed = false;
try {
  await page.setViewportSize({ width: 1440, height: 900 });
  // The theme comes with the widgets.
  await page.evaluate(`import("/dashboard/ui/index.ts")`);
  const times: Awaited<ReturnType<Measures["measureScrolling"]>> = await page.evaluate(
    `import("/dashboard/editor/timeline/testing/measure-scrolling.tsx").then((module) => module.measureScrolling(3000, 500))`,
  );
  for (const [level, runs] of Object.entries(times)) {
    const longest = Math.min(...runs);
    const isGood = longest < MOST;
    failed ||= !isGood;
    console.log(
      `${isGood ? " " : "!"} ${longest.toFixed(1).padStart(8)}  milliseconds at ${level}`,
    );
  }
} finally {
  await close();
}
process.exit(failed ? 1 : 0);
