import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { type AssetRecord, LongToShortType, ProjectQueryAllItemType } from "#app/contract";
import { addSampleProject, makeClip } from "#testing";
import type { JobRecord } from "../jobs/job.ts";
import { Jobs } from "../jobs/jobs.ts";
import { FileStore } from "../object-storage/file-store.ts";
import { MultipartUploads } from "../object-storage/multipart.ts";
import { EVERYBODY, Objects, type StoredObject } from "../object-storage/objects.ts";
import { UnusedObjects } from "../object-storage/unused-objects.ts";
import { definePreparationJobs } from "../projects/prepare-film.ts";
import { type Project, Projects } from "../projects/projects.ts";
import { Collection } from "../records/collection.ts";
import { TestClient } from "../test-client.ts";
import { type Asset, Assets } from "./assets.ts";

const client = new TestClient();
let token: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
});
afterAll(() => client.end());

async function library(query = "", as = token): Promise<AssetRecord[]> {
  return (await client.ask(`GET assets?skip=0&limit=8${query}`, undefined, as)).data.items;
}

test("a project is in its owner's library from the start of its captions until it is deleted", async () => {
  const release = client.service.control.holdNextJob("captions");
  const project_id = await addSampleProject(client.service, "ada@example.com");
  const { data } = await client.ask("POST captions", { project_id }, token);
  await expect
    .poll(() => library())
    .toMatchObject([
      { task_id: data.task_id, project_id, type: 1, name: "spoken", status: "PROCESSING" },
    ]);
  await client.ask(`PATCH projects/${project_id}`, { project_name: "Renamed" }, token);
  expect(await library("&query_type=DRAFT")).toMatchObject([{ name: "Renamed" }]);
  expect(await library("&query_type=VIDEO")).toEqual([]);

  const other = await client.signUp("bob@example.com");
  expect(await library("", other)).toEqual([]);
  const foreign = await client.ask(`GET captions/${data.task_id}`, undefined, other);
  expect(foreign.data.status).toBe("FAILED");
  for (const call of [`PATCH assets/${data.task_id}`, `POST assets/${data.task_id}/delete`]) {
    expect(await client.ask(call, { name: "Mine" }, other)).toMatchObject({ status: 404 });
  }

  await client.ask(`POST projects/${project_id}/delete`, undefined, token);
  expect(await library()).toEqual([]);
  release();
  const gone = await client.ask(`GET captions/${data.task_id}`, undefined, token);
  expect(gone.data.status).toBe("FAILED");
});

test("captions that are asked for several times at once leave one entry, and none of a deleted project", async () => {
  const { control } = client.service;
  const project_id = await addSampleProject(client.service, "ada@example.com");
  const ask = (call: string) => client.ask(`POST ${call}`, { project_id }, token);
  control.holdNextJob("captions");
  await ask("captions");
  control.holdNextJob("captions");
  await Promise.all([ask("captions"), ask("captions")]);
  expect(await library()).toMatchObject([{ project_id }]);
  await Promise.all([ask("captions"), ask(`projects/${project_id}/delete`), ask("captions")]);
  expect(await library()).toEqual([]);
});

test("an entry shows what its job made, and takes it along except for a film that a project plays", async () => {
  const folder = mkdtempSync(join(tmpdir(), "assets-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const collection = <Item>(name: string) => new Collection<Item>(join(folder, name));
  const objects = new Objects(
    collection<StoredObject>("objects"),
    collection("upload-keys"),
    new FileStore(join(folder, "files")),
  );
  const [jobRecords, projectRecords] = [
    collection<JobRecord>("jobs"),
    collection<Project>("projects"),
  ];
  const unused = new UnusedObjects(objects, new MultipartUploads(objects), () => [
    ...jobRecords.values(),
    ...projectRecords.values(),
  ]);
  const jobs = new Jobs(jobRecords, join(folder, "work"), unused);
  const projects = new Projects(projectRecords, objects, jobs, unused);
  definePreparationJobs(jobs, projects, objects);
  const assets = new Assets(collection<Asset>("assets"), jobs, projects, objects);

  const film = await makeClip("film.mp4");
  const picture = { small: "s.png", medium: "m.png", big: "b.png" };
  jobs.define("captions", async ({ id, account, input }) => {
    if (input.projectId === "picture") return { pictures: [picture] };
    const { key } = await objects.add(account, id, "film.mp4", film);
    const facts = { format: "mp4", duration: 10, width: 640, height: 360, size: 1 };
    return { films: [{ key, cover: "cover.jpg", title: "Clip", ...facts }] };
  });
  const { PROJECT_EXPORT, SCRIPT_TO_VIDEO, AI_TOOLS_IMAGE_MATTING } = ProjectQueryAllItemType;
  const types = [
    PROJECT_EXPORT,
    LongToShortType.NO_CLIPPING,
    SCRIPT_TO_VIDEO,
    AI_TOOLS_IMAGE_MATTING,
  ];
  for (const type of types) {
    const projectId = type === AI_TOOLS_IMAGE_MATTING ? "picture" : "film";
    const task_id = jobs.start("captions", "ada", { projectId, duration: 1 });
    assets.add({ task_id, account: "ada", type, name: "Mine" });
  }
  const select = (skip = 0, limit = 8) => assets.select("ada", { oldestFirst: true, skip, limit });
  const describe = () => select().map((asset) => assets.describe(asset, "http://host"));
  const film_url = expect.stringContaining("/film.mp4?read=");
  const clips = [{ url: film_url, title: "Clip", duration: 10 }];
  await expect.poll(describe).toMatchObject([
    { status: "COMPLETE", name: "Mine", url: film_url, duration: 10, format: "mp4" },
    { status: "COMPLETE", extra: { long2short_results: clips } },
    { status: "COMPLETE", extra: { script_video_results: clips } },
    { status: "COMPLETE", format: "png", extra: { design_ai_result: {} } },
  ]);
  expect(select(1, 2)).toEqual(select().slice(1, 3));

  const [exported, clip] = select();
  if (!exported || !clip) throw new Error("The library is empty");
  const clipKey = `${clip.task_id}/film.mp4`;
  const project = await projects.create("ada", clipKey, "Clip");
  await assets.delete(exported);
  await assets.delete(clip);
  expect(select()).toHaveLength(2);
  expect(objects.get(`${exported.task_id}/film.mp4`)).toBeUndefined();
  expect(objects.get(clipKey)).toBeDefined();

  // Subtitles may be asked for again before the first ones are fetched.
  const write = async (text: string) => {
    const { key } = await objects.add("ada", "subtitles", "film.srt", Buffer.from(text));
    return objects.addressOf(key, "http://host");
  };
  const addresses = await Promise.all(["a", "b", "c"].map(write));
  expect(new Set([...addresses, await write("d")]).size).toBe(1);

  // Until then the project above stores pictures, too.
  await expect.poll(() => jobs.progress(project.overviewJob)?.status).toBe("COMPLETE");
  // A film may be deleted while a project is made of it.
  const { key } = await objects.add("ada", "upload", "film.mp4", film);
  vi.spyOn(objects, "add").mockImplementationOnce(async (...cover) => {
    await objects.delete(key);
    return objects.add(...cover);
  });
  await expect(projects.create("ada", key, "Clip")).rejects.toThrow("not uploaded");

  // Samples are everybody's, and nobody's to delete.
  const sample = await objects.add(EVERYBODY, "samples", "film.mp4", film);
  await projects.delete(await projects.create("ada", sample.key, "Sample"));
  expect(objects.fileOf("bob", sample.key).size).toBeGreaterThan(0);
  expect(() => objects.fileOf("bob", clipKey)).toThrow();
  await jobs.close();
});
