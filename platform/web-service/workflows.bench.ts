// How long the service takes for what users wait for: `npm run bench -- workflows`.
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { runProgram } from "./jobs/start-program.ts";
import { speak } from "./speech/speak.ts";
import { TestClient } from "./test-client.ts";

const client = new TestClient();
await client.start();
const token = await client.signUp("bench@example.com");

/** A film in which somebody tells little stories for ten minutes. */
async function makeTalk(): Promise<Buffer> {
  const people = ["My brother", "The old teacher", "A small team", "Our new neighbour", "The cook"];
  const deeds = ["opens the window", "writes a long letter", "needs more time", "likes the idea"];
  const reasons = ["because it is late", "when the rain stops", "before the train leaves"];
  const stories = people.flatMap((person) =>
    deeds.flatMap((deed) => reasons.map((reason) => `${person} ${deed} ${reason}.`)),
  );
  const { signal } = new AbortController();
  const [sound, film] = [join(client.dataFolder, "talk.wav"), join(client.dataFolder, "talk.mp4")];
  await speak(Array(5).fill(stories.join(" ")).join(" "), "en", sound, signal);
  const picture = ["-f", "lavfi", "-i", "color=s=640x360:r=25"];
  const args = ["-v", "error", ...picture, "-i", sound, "-t", "600", film];
  await runProgram("ffmpeg", args, signal);
  return readFile(film);
}

async function secondsOfJob(path: string): Promise<string> {
  const start = performance.now();
  let status = "";
  while (!/COMPLETED|FAILED/.test(status)) {
    await new Promise((resolve) => setTimeout(resolve, 100));
    status = (await client.ask(`GET ${path}`, undefined, token)).data.status;
  }
  return `${((performance.now() - start) / 1000).toFixed(1)} s (${status})`;
}

async function captionTalk(): Promise<void> {
  const { id } = await client.store("talk.mp4", await makeTalk(), token);
  const form = { project_id: id, file_name: "talk.mp4" };
  const { data } = await client.ask("POST uploads/project", form, token);
  await client.ask("POST captions", { project_id: id }, token);
  const seconds = await secondsOfJob(`captions/${id}`);
  const minutes = (data.media_info.duration / 60).toFixed(1);
  console.log(`${minutes} minutes of speech captioned in ${seconds}, goal: 30 s for 10`);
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
  const [film] = (await client.ask(`GET ${path}`, undefined, token)).data.script_results;
  console.log(`A film of ${film.duration} s made from a script in ${seconds}, goal: 30 s for 30`);
}

try {
  await captionTalk();
  await filmScript();
} finally {
  await client.end();
}
