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

try {
  const { id } = await client.store("talk.mp4", await makeTalk(), token);
  const form = { project_id: id, file_name: "talk.mp4" };
  const { data } = await client.ask("POST uploads/project", form, token);
  const start = performance.now();
  await client.ask("POST captions", { project_id: id }, token);
  let status = "";
  while (!/COMPLETED|FAILED/.test(status)) {
    await new Promise((resolve) => setTimeout(resolve, 100));
    status = (await client.ask(`GET captions/${id}`, undefined, token)).data.status;
  }
  const seconds = ((performance.now() - start) / 1000).toFixed(1);
  const minutes = (data.media_info.duration / 60).toFixed(1);
  console.log(
    `${minutes} minutes of speech captioned in ${seconds} s (goal: 30 s for 10): ${status}`,
  );
} finally {
  await client.end();
}
