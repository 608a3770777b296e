import { execFile } from "node:child_process";
import { mkdtempSync, readdirSync, renameSync, rmSync, statSync, writeFileSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { promisify } from "node:util";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { type ProjectRecord, TaskErrorCode } from "#app/contract";
import { makeClip, makeMedia, SPOKEN_WORDS } from "#testing";
import { runProgram } from "../jobs/start-program.ts";
import { speak } from "../speech/speak.ts";
import { TestClient } from "../test-client.ts";

const client = new TestClient();
// Characters that mean something to ffmpeg.
const folder = mkdtempSync(join(tmpdir(), "it's [a] film, "));
let token: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
});
afterAll(async () => {
  await client.end();
  rmSync(folder, { recursive: true });
});

const get = async (path: string) => (await client.ask(`GET ${path}`, undefined, token)).data;

async function caption(film: string, options = {}) {
  const { id } = await client.store("film.mp4", await readFile(film), token);
  await client.ask("POST uploads/project", { project_id: id, file_name: "film.mp4" }, token);
  const { data } = await client.ask("POST captions", { project_id: id, options }, token);
  return { id, task: data.task_id };
}

/** A film in which somebody says the text, from that second on. */
async function film(text: string, language: string, start = 0) {
  const { signal } = new AbortController();
  const sound = join(folder, `${language}.wav`);
  const path = join(folder, `${language}.mp4`);
  await speak(text, language, sound, signal);
  const picture = ["-f", "lavfi", "-i", "color=s=64x64"];
  const late = ["-itsoffset", String(start), "-i", sound];
  await runProgram("ffmpeg", ["-v", "error", ...picture, ...late, "-shortest", path], signal);
  return path;
}

async function endOf(id: string) {
  return vi.waitFor(
    async () => {
      const progress = await get(`captions/${id}`);
      expect(progress.status).toMatch(/COMPLETED|FAILED/);
      return progress;
    },
    { timeout: 150_000, interval: 100 },
  );
}

test("a spoken film gets a transcript whose words fit the sound", async () => {
  const startJob = client.service.control.holdNextJob("captions");
  const { id, task } = await caption(await makeClip("spoken.mp4"));
  const seen = new Set<string>();
  // Whoever waits for each answer before the next question may miss a short step.
  const asking = setInterval(async () => seen.add((await get(`captions/${task}`)).status), 20);
  onTestFinished(() => clearInterval(asking));
  await expect.poll(() => seen.size).toBe(1);
  startJob();
  await expect.poll(() => seen.has("COMPLETED"), { timeout: 150_000 }).toBe(true);
  clearInterval(asking);
  expect([...seen]).toEqual(expect.arrayContaining(["ANALYZING", "PROCESSING"]));

  const project: ProjectRecord = await get(`projects/${id}`);
  const words = project.transcription?.segments.flatMap(({ words }) => words) ?? [];
  const spoken = words.filter(({ text }) => text);
  expect(spoken.map(({ text }) => text.toLowerCase())).toEqual(
    SPOKEN_WORDS.map(({ text }) => text.toLowerCase()),
  );
  const offsets = spoken.flatMap(({ begin_time, end_time }, index) => [
    Math.abs(begin_time - (SPOKEN_WORDS[index]?.begin_time ?? 0)),
    Math.abs(end_time - (SPOKEN_WORDS[index]?.end_time ?? 0)),
  ]);
  expect(Math.max(...offsets)).toBeLessThan(100);
  const duration = project.media_info?.duration ?? 0;
  expect(words.at(-1)).toMatchObject({ end_time: 1000 * duration, word_type: "SILENCE" });
});

test("a long talk without pauses is read as a whole, also when its sound begins late", async () => {
  const subjects = ["The editor", "My brother", "A small team", "The old bridge", "Our new camera"];
  const ends = ["needs more time", "opens every morning", "makes a lot of noise", "is a good idea"];
  const sentences = subjects.flatMap((subject) => ends.map((end) => `${subject} ${end}.`));
  const text = [...sentences, ...sentences].join(" ");
  const { id } = await caption(await film(text, "en", 3));
  expect(await endOf(id)).toMatchObject({ status: "COMPLETED" });

  const { transcription }: ProjectRecord = await get(`projects/${id}`);
  const words = transcription?.segments.flatMap(({ words }) => words) ?? [];
  expect(words[0]?.text).toBe("");
  expect(words[1]?.begin_time).toBeGreaterThan(2950);
  const heard = words.flatMap(({ text }) => text.toLowerCase() || []);
  const spoken = text.toLowerCase().replaceAll(".", "").split(" ");
  expect(Math.abs(heard.length - spoken.length)).toBeLessThan(0.05 * spoken.length);
  const missed = spoken.filter((word) => !heard.includes(word));
  expect(missed.length).toBeLessThan(0.05 * spoken.length);
});

test("the words wait neither for the pictures of the film nor for a copy, which follow", async () => {
  const { control } = client.service;
  const releases = [control.holdNextJob("overview"), control.holdNextJob("lightCopy")];
  const { id, task } = await caption(await makeClip("spoken.mp4"));
  expect(await endOf(task)).toMatchObject({ status: "COMPLETED" });
  const project = () => get(`projects/${id}`);
  expect(await project()).toMatchObject({ transcription: {}, is_medium_pending: true });
  expect(await project()).not.toHaveProperty("sprite");
  for (const release of releases) release();
  await expect.poll(project).toMatchObject({
    sprite: {},
    waveform_url: expect.any(String),
    is_medium_pending: false,
  });
  expect(await project()).not.toHaveProperty("medium_url");
});

test("captions don't wait for films that take longer than expected", async () => {
  const { control } = client.service;
  const releases = [];
  for (let film = 1; film <= 3; film++) {
    releases.push(control.holdNextJob("lightCopy"));
    const { task } = await caption(await makeClip("spoken.mp4"));
    expect(await endOf(task)).toMatchObject({ status: "COMPLETED" });
  }
  for (const release of releases) release();
});

test("a film whose pictures could not be made once is captioned, and gets them", async () => {
  client.service.control.failNextJob("overview", TaskErrorCode.STORAGE_FULL);
  const { id, task } = await caption(await makeClip("spoken.mp4"));
  expect(await endOf(task)).toMatchObject({ status: "COMPLETED" });
  await expect.poll(() => get(`projects/${id}`)).toHaveProperty("sprite");
});

test("an open editor gets what could not be made before, a while later", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  client.service.control.failNextJob("lightCopy", TaskErrorCode.STORAGE_FULL);
  const { id, task } = await caption(await makeClip("spoken.mp4"));
  expect(await endOf(task)).toMatchObject({ status: "COMPLETED" });
  const isPending = async () => (await get(`projects/${id}`)).is_medium_pending;
  await pause(500);
  expect(await isPending()).toBe(true);
  vi.setSystemTime(Date.now() + 61_000);

  // The disk may still be full, and no job can be noted.
  const log = vi.spyOn(console, "error").mockReturnValue();
  const records = join(client.dataFolder, "jobs");
  const jobs = readdirSync(records).length;
  renameSync(records, `${records}-away`);
  expect(await isPending()).toBe(true);
  renameSync(`${records}-away`, records);
  log.mockRestore();

  await expect.poll(isPending).toBe(false);
  expect(readdirSync(records)).toHaveLength(jobs);
});

test("a film that can't be read any more is refused as such", async () => {
  const film = await readFile(await makeClip("spoken.mp4"));
  const { id } = await client.store("film.mp4", film, token);
  await client.ask("POST uploads/project", { project_id: id, file_name: "film.mp4" }, token);
  const files = join(client.dataFolder, "files");
  for (const name of readdirSync(files)) {
    const path = join(files, name);
    if (statSync(path).size === film.length) writeFileSync(path, "damaged");
  }
  const { data } = await client.ask("POST captions", { project_id: id }, token);
  expect(await endOf(data.task_id)).toMatchObject({ error_code: TaskErrorCode.MEDIA_UNREADABLE });
});

test("a film that no page can show gets a light copy with the same times", async () => {
  const hevc = ["-c:v", "libx265", "-x265-params", "log-level=none", "-tag:v", "hvc1"];
  const wide = ["-t", "2", "-vf", "scale=2560:1440", "-preset", "ultrafast", "-c:a", "copy"];
  const phone = await makeMedia("phone.mov", [
    "-i",
    await makeClip("spoken.mp4"),
    ...hevc,
    ...wide,
  ]);
  const { id } = await caption(phone);
  expect(await endOf(id)).toMatchObject({ status: "COMPLETED" });
  await expect.poll(() => get(`projects/${id}`)).toHaveProperty("medium_url");
  const { medium_url = "", media_info }: ProjectRecord = await get(`projects/${id}`);
  expect(media_info).toMatchObject({ width: 2560, height: 1440 });
  const { stdout } = await promisify(execFile)("ffprobe", [
    "-v",
    "error",
    "-of",
    "csv=p=0",
    "-select_streams",
    "v",
    "-show_entries",
    "stream=codec_name,width,height:packet=pts_time,flags",
    medium_url,
  ]);
  const lines = stdout.trim().split("\n");
  expect(lines.pop()).toBe("h264,1920,1080");
  const times = lines.map((line) => Number.parseFloat(line)).sort((a, b) => a - b);
  expect(times).toEqual(Array.from({ length: 50 }, (_, frame) => frame / 25));
  const keys = lines.filter((line) => line.includes("K")).map((line) => Number.parseFloat(line));
  expect(keys).toEqual([0, 1]);
});

test("a film without English speech says so", async () => {
  const spanish = "Hoy vamos a preparar una receta muy sencilla con tomates y cebolla.";
  // What is heard in it are words that can be laid onto its sound, though badly.
  const german =
    "Guten Tag und herzlich willkommen. Heute zeige ich euch, wie man ein gutes Brot backt.";
  const tasks = await Promise.all([
    caption(await makeClip("film-silent.mp4")),
    caption(await makeClip("film.mp4")),
    caption(await makeClip("spoken.mp4"), { language: "fr" }),
    caption(await film(spanish, "es")),
    caption(await film(german, "de")),
  ]);
  const ends = await Promise.all(tasks.map(({ id }) => endOf(id)));
  expect(ends.map(({ error_code }) => error_code)).toEqual([2, 2, 6, 9, 9]);
});
