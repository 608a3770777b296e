// How smoothly a library of 1,000 entries scrolls: `npm run bench -- library`.
import { build } from "vite";
import { type AssetRecord, ProjectQueryAllItemType } from "#app/contract";
import { openApplication } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

/**
 * Names run from "Film 0" to "Film 999"; the first shows that the list has arrived, the last ends
 * the scrolling.
 */
const library = Array.from(
  { length: 1000 },
  (_, index): AssetRecord => ({
    task_id: `${index}`,
    type: ProjectQueryAllItemType.PROJECT_EXPORT,
    name: `Film ${index}`,
    format: "mp4",
    status: "COMPLETE",
    time: 0,
    duration: 10,
  }),
);

// openApplication serves a page that is already built, so the build has to come first.
await build({ logLevel: "warn" });
const application = await openApplication();
const { page } = application;
await signUp(application, "bench@example.com");
// Answers the page's requests from the array, cut by skip and limit, so the service needs no 1,000
// real entries. It must be in place before "Assets" is clicked.
await page.route(/\/assets\?/, (route) => {
  const query = new URL(route.request().url()).searchParams;
  const skip = Number(query.get("skip"));
  const items = library.slice(skip, skip + Number(query.get("limit")));
  return route.fulfill({ json: { items }, headers: { "Access-Control-Allow-Origin": "*" } });
});
await page.getByRole("button", { name: "Assets", exact: true }).click();
await page.getByText("Film 0", { exact: true }).waitFor();

const frames = await page.evaluate(async () => {
  const box = document.querySelector("main > div");
  if (!box) throw new Error("The library has no box that scrolls");
  const times: number[] = [];
  // The callback of requestAnimationFrame receives the frame's time, so the difference between two
  // of them is how long a frame took.
  let last = await new Promise<number>(requestAnimationFrame);
  while (!box.textContent?.includes("Film 999")) {
    // One step of 100 pixels per frame, until the last entry has been rendered.
    box.scrollTop += 100;
    const now = await new Promise<number>(requestAnimationFrame);
    times.push(now - last);
    last = now;
  }
  return times;
});
const slow = frames.filter((time) => time > 33.4).length;
console.log(`${frames.length} frames, the longest ${Math.max(...frames).toFixed()} ms`);
console.log(`${slow} above 33 ms (goal: none)`);
await application.close();
process.exit();
