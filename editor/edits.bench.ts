// How long edits take on a film of three hours, before the preview gets the new draft.
import { openSourcePage } from "#testing";

type Measures = typeof import("./testing/measure-edits.ts");

/** Milliseconds. The preview needs the rest of the hundred in which an edit is to be seen. */
const MOST = 40;

const { page, close } = await openSourcePage();
let failed = false;
try {
  const times: ReturnType<Measures["measureEdits"]> = await page.evaluate(
    `import("/dashboard/editor/testing/measure-edits.ts").then((module) => module.measureEdits(3000, 500))`,
  );
  for (const [name, runs] of Object.entries(times)) {
    const median = runs.toSorted((a, b) => a - b)[runs.length >> 1];
    const isGood = median < MOST;
    failed ||= !isGood;
    console.log(`${isGood ? " " : "!"} ${median.toFixed(1).padStart(8)}  milliseconds to ${name}`);
  }
} finally {
  await close();
}
process.exit(failed ? 1 : 0);
