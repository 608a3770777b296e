// How long the service takes for what users wait for: `npm run bench -- workflows`.
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { BMVideoProjectModel } from "#draft";
import { runProgram } from "./jobs/start-program.ts";
import { speak } from "./speech/speak.ts";
import { TestClient } from "./test-client.ts";

/**
 * All measurements share this client and its one account. They run one after another at the end,
 * so none competes with another for the machine, and the captioned project of the first is what
 * the last one exports.
 */
const client = new TestClient();
await client.start();
const token = await client.signUp("bench@example.com");

/** A film in which somebody tells little stories for ten minutes. */
async function makeTalk(): Promise<Buffer> {
  // Five people, four deeds and three reasons give 60 different sentences. Said five times over,
  // they make 300.
  const people = ["My brother", "The old teacher", "A small team", "Our new neighbour", "The cook"];
  const deeds = ["opens the window", "writes a long letter", "needs more time", "likes the idea"];
  const reasons = ["because it is late", "when the rain stops", "before the train leaves"];
  const stories = people.flatMap((person) =>
    deeds.flatMap((deed) => reasons.map((reason) => `${person} ${deed} ${reason}.`)),
  );
  const { signal } = new AbortController();
  const [sound, film] = [join(client.dataFolder, "talk.wav"), join(client.dataFolder, "talk.mp4")];
  await speak(Array(5).fill(stories.join(" ")).join(" "), "en", sound, signal);
  // The plain picture has no end of its own, so "-t 600" is what stops ffmpeg. The film lasts ten
  // minutes even if the speech is shorter.
  const picture = ["-f", "lavfi", "-i", "color=s=640x360:r=25"];
  const args = ["-v", "error", ...picture, "-i", sound, "-t", "600", film];
  await runProgram("ffmpeg", args, signal);
  return readFile(film);
}

/**
 * Asks every 100 ms until the job has ended either way, so the time can be too long by about one
 * pause and one request. The status goes into the text because a job that fails early would
 * otherwise pass for a fast one.
 */
async function secondsOfJob(path: string): Promise<string> {
  const start = performance.now();
  let status = "";
  while (!/COMPLETED|FAILED/.test(status)) {
    await pause(100);
    status = (await client.ask(`GET ${path}`, undefined, token)).data.status;
  }
  return `${((performance.now() - start) / 1000).toFixed(1)} s (${status})`;
}

/** Answers the project. */
async function captionTalk(): Promise<string> {
  // Speaking, filming and storing are over before the clock starts in secondsOfJob.
  const { id } = await client.store("talk.mp4", await makeTalk(), token);
  const form = { project_id: id, file_name: "talk.mp4" };
  const { data } = await client.ask("POST uploads/project", form, token);
  await client.ask("POST captions", { project_id: id }, token);
  const seconds = await secondsOfJob(`captions/${id}`);
  const minutes = (data.media_info.duration / 60).toFixed(1);
  console.log(`${minutes} minutes of speech captioned in ${seconds}, goal: 30 s for 10`);
  return id;
}

/** How long others wait for the service while a film of so many clips is exported. */
async function exportCuts(project: string, count: number): Promise<void> {
  const { data } = await client.ask(`GET projects/${project}`, undefined, token);
  const trackAssets = Array.from({ length: count }, (_, index) => {
    // Each clip shows a fiftieth of a second from the very place where it stands in the film: clip
    // 0 runs from 0 to 0.02 s. 20,000 clips end at 400 s, within the 600 s of the recording; more
    // than 30,000 would run past it.
    const displayRange = { startTime: index / 50, endTime: (index + 1) / 50 };
    const base = { id: index + 1, duration: 600, clipRange: displayRange, displayRange };
    return { path: data.video_url, base: { base, volume: 1, speed: 1 } };
  });
  const bytes = BMVideoProjectModel.encode({ trackAssets }).finish();
  // The draft is binary, and JSON carries only text.
  const bm_draft = Buffer.from(bytes).toString("base64");
  await client.ask(`PATCH projects/${project}`, { bm_draft }, token);

  const leaving = new AbortController();
  const form = { resolution: "480P", quality: "small", format: "mp4", vcodec: "h264" };
  // Not awaited here, as the requests below must run while the export does.
  const exported = fetch(`${client.service.address}/projects/${project}/exports`, {
    method: "POST",
    headers: { "Content-Type": "application/json", Authorization: `Bearer ${token}` },
    body: JSON.stringify({ ...form, subtitle_format: "", frame_rate: "25", export_name: "Cuts" }),
    signal: leaving.signal,
  });
  let longest = 0;
  // One request at a time for ten seconds. The worst answer counts, not the average, since a
  // single long block is what a user notices.
  for (const end = performance.now() + 10_000; performance.now() < end; ) {
    const start = performance.now();
    await client.ask("GET account", undefined, token);
    longest = Math.max(longest, performance.now() - start);
    await pause(10);
  }
  // The promise resolves with the response's headers. The abort then drops a body that nobody
  // reads.
  const { status } = await exported;
  leaving.abort();
  console.log(
    `The longest answer while ${count} clips are exported (${status}) took ${longest.toFixed()} ms, goal: 100 ms`,
  );
}

async function filmScript(): Promise<void> {
  const sentence = "Our little boat has room for four people and a dog.";
  const { data: examples } = await client.ask("GET scripts/examples", undefined, token);
  const [{ assets }] = examples.en;
  // The stock is made when it is first asked for.
  for (const { url } of assets) await fetch(url);
  const form = {
    aspect_ratio: "9:16",
    files: assets.map(({ key }: { key: string }) => ({ file_bs_key: key })),
    script_items: [
      {
        title: "Boat",
        script: Array(9).fill(sentence).join(" "),
        language_code: "en",
        description: "",
      },
    ],
  };
  const { data } = await client.ask("POST scripts/jobs", form, token);
  const path = `scripts/jobs/${data.project_id}`;
  const seconds = await secondsOfJob(path);
  // secondsOfJob returns only text, so the finished job is asked once more for its film.
  const [film] = (await client.ask(`GET ${path}`, undefined, token)).data.script_results;
  console.log(`A film of ${film.duration} s made from a script in ${seconds}, goal: 30 s for 30`);
}

// exportCuts needs the project that captionTalk returns. The client is ended even when a
// measurement throws.
try {
  const project = await captionTalk();
  await filmScript();
  await exportCuts(project, 20_000);
} finally {
  await client.end();
}
