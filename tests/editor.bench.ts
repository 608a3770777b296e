// How fast the editor is with a film of three hours, 30,000 words and 500 cuts, in the built page. Most of its
// few minutes go by until the small pictures of the film are made.
import { build } from "vite";
import { type ProjectRecord, WordState } from "#app/contract";
import { Aims, makeClip, median } from "#testing";
import { openApplication } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

/**
 * At 360 ms a word, 30,000 words fill 10,800 s, the three hours of the film.
 */
const [WORDS, CUTS] = [30_000, 500];
const OPENINGS = 5;
const EDITS = 7;

// Comes first, so that the pages opened below are those of the present sources.
await build({ logLevel: "warn" });
const film = await makeClip("film-3h.mp4");
const application = await openApplication();
const { page, service } = application;
page.setDefaultTimeout(120_000);
await signUp(application, "bench@example.com");
const { origin } = new URL(page.url());
/**
 * Needs the sign-up before it: the token is read from the page's localStorage.
 */
const projectId = await addLongProject();

const times = {
  click: [] as number[],
  address: [] as number[],
  delete: [] as number[],
  undo: [] as number[],
  correct: [] as number[],
  save: [] as number[],
  saveInPlay: [] as number[],
};
// Its time is dropped, so what happens only at the first opening does not enter the medians.
await openByAddress();
for (let run = 0; run < OPENINGS; run++) {
  times.click.push(await openByClick());
  times.address.push(await openByAddress());
}
for (let run = 0; run < EDITS; run++) {
  // Takes word20, word23 and so on to word38, a fresh one each time. None is among the words
  // deleted beforehand, the first of which is word59.
  const word = page.getByText(`word${20 + 3 * run}`, { exact: true });
  await word.click();
  times.delete.push(await press("Delete"));
  times.save.push(await save());
  times.undo.push(await press("Control+z"));
  await word.dblclick();
  await page.getByRole("textbox", { name: "Correct" }).fill("corrected");
  times.correct.push(await press("Enter"));
  await page.getByRole("button", { name: "Play", exact: true }).click();
  await page.waitForTimeout(1000);
  times.saveInPlay.push(await save());
  await page.getByRole("button", { name: "Pause", exact: true }).click();
}
await application.close();

const aims = new Aims();
aims.heading("Milliseconds, each the median");
aims.atMost(2000, median(times.click), "from the click on the project to the film's first picture");
aims.atMost(2000, median(times.address), "the same in a window of its own, from its first request");
aims.atMost(
  100,
  median(times.delete),
  "from the key that deletes a word to the page's next picture",
);
aims.atMost(100, median(times.undo), "from the key that undoes it");
aims.atMost(100, median(times.correct), "from the key that confirms a correction");
aims.atMost(34, median(times.save), "at most between two pictures of the page while it saves");
aims.atMost(34, median(times.saveInPlay), "the same while the film plays");
process.exit(aims.print() ? 0 : 1);

/** Adds the project, and waits for the small pictures of its film: to make them keeps the machine busy. */
async function addLongProject(): Promise<string> {
  const words = Array.from({ length: WORDS }, (_, index) => {
    const begin_time = 360 * index;
    return { text: `word${index}`, begin_time, end_time: begin_time + 250 };
  });
  const id = await service.addProject("bench@example.com", film, words);
  const token = await page.evaluate(() => localStorage.getItem("lumora-token"));
  const headers = { Authorization: `Bearer ${token}`, "Content-Type": "application/json" };
  const address = `${service.address}/projects/${id}`;
  const read = async (): Promise<ProjectRecord> => (await fetch(address, { headers })).json();

  const { transcription } = await read();
  const spoken = transcription?.segments.flatMap((segment) => segment.words.filter(isSpoken)) ?? [];
  for (let index = 1; index <= CUTS; index++) {
    // Spreads the cuts evenly: 30,000 / 500 = 60, so these are the words at 59, 119 and so on up
    // to 29,999. Entries without text are left out before, or the places would shift.
    const word = spoken[(index * WORDS) / CUTS - 1];
    if (word) word.state = WordState.DELETED;
  }
  const text = Buffer.from(JSON.stringify(transcription)).toString("base64");
  const body = JSON.stringify({ transcription: text });
  await fetch(address, { method: "PATCH", headers, body });
  while (!(await read()).waveform_url) await new Promise((resolve) => setTimeout(resolve, 1000));
  return id;
}

function isSpoken({ text }: { text: string }): boolean {
  return text !== "";
}

async function openByAddress(): Promise<number> {
  await page.goto(`${origin}/dashboard/editor/${projectId}`);
  // Loading an address starts the page's clock anew, so the time read there is already the
  // duration.
  return firstPicture();
}

/** As users do, who look at their library before. */
async function openByClick(): Promise<number> {
  await page.goto(`${origin}/dashboard/asset`);
  const card = page.getByText("film-3h").first();
  await card.waitFor();
  await page.waitForTimeout(1500);
  // Notes the time of the click on the page's clock. The object lives in the page, so the click
  // must lead to the editor without loading a new document, which would also restart the clock.
  const begin = await page.evaluateHandle(() => {
    const click = { time: 0 };
    addEventListener("click", ({ timeStamp }) => (click.time = timeStamp), { capture: true });
    return click;
  });
  await card.click();
  return (await firstPicture()) - (await begin.evaluate(({ time }) => time));
}

/** Answers when the preview shows the film, on the page's clock. */
async function firstPicture(): Promise<number> {
  await page.getByText("Export", { exact: true }).waitFor();
  return page.evaluate(async () => {
    // The label is missing too before the editor is there; only after Export has appeared does its
    // absence mean that the preview is ready.
    while (document.querySelector('[aria-label="Loading the preview"]'))
      await new Promise(requestAnimationFrame);
    return performance.now();
  });
}

/**
 * Answers the milliseconds from a key to the page's next picture. The listener is in place before
 * the key is pressed.
 */
async function press(key: string): Promise<number> {
  const next = await page.evaluateHandle(() => {
    const picture = new Promise<number>((resolve) => {
      addEventListener(
        "keydown",
        ({ key, timeStamp }) => {
          // Control+z first sends a keydown for Control alone, which must not start the
          // measurement.
          if (key === "Control") return;
          // A frame callback runs before its picture is drawn; the timeout inside it comes after.
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - timeStamp)));
        },
        { capture: true },
      );
    });
    // Wrapped in an object, because evaluateHandle waits for a bare promise, and this one settles
    // only after the key that is pressed below.
    return { picture };
  });
  await page.keyboard.press(key);
  return next.evaluate(({ picture }) => picture);
}

/** Answers the longest time that the page shows the same picture until the project is saved. */
async function save(): Promise<number> {
  const saving = await page.evaluateHandle(() => {
    let isSaved = false;
    document.addEventListener("lumora-saved", () => {
      isSaved = true;
    });
    const longest = (async () => {
      let [last, most] = [performance.now(), 0];
      // Pictures 16, 33 and 83 ms after the start give gaps of 16, 17 and 50, so 50 is answered.
      // The loop starts before the key and looks for the save only after a picture, so the gap in
      // which the save ends is counted too.
      while (!isSaved) {
        await new Promise(requestAnimationFrame);
        most = Math.max(most, performance.now() - last);
        last = performance.now();
      }
      return most;
    })();
    return { longest };
  });
  await page.keyboard.press("Control+s");
  return saving.evaluate(({ longest }) => longest);
}
