import { truncateSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { TaskErrorCode } from "#app/contract";
import { BMVideoProjectModel } from "#draft";
import { makeClip, makeMedia } from "#testing";
import { TestClient } from "../test-client.ts";

const client = new TestClient();
let token: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
});
afterAll(() => client.end());

const store = (filename: string, bytes: Buffer) => client.store(filename, bytes, token);

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString("base64");

const notFound = { status: 404, data: { detail: { code: "NOT_FOUND" } } };

test("an uploaded film becomes a project that keeps its draft until it is deleted", async () => {
  const film = await readFile(await makeClip("film.mp4"));
  const { id } = await store("My film.mp4", film);
  const form = { project_id: id, file_name: "My film.mp4" };
  const { data } = await client.ask("POST uploads/project", form, token);
  expect(data).toMatchObject({
    project_id: id,
    project_name: "My film",
    media_info: { width: 640, height: 360, frame_rate: 25, size: film.length },
  });
  expect(data.media_info.duration).toBeCloseTo(10, 0);
  // The page plays and shows these in elements that can't send its token.
  const played = await fetch(data.video_url);
  expect(film.equals(Buffer.from(await played.arrayBuffer()))).toBe(true);
  const cover = await fetch(data.cover_url);
  expect([cover.status, cover.headers.get("content-type")]).toEqual([200, "image/jpeg"]);
  expect((await fetch(data.video_url.replace(/\?.*/, ""))).status).toBe(403);

  const save = (changes: object) => client.ask(`PATCH projects/${id}`, changes, token);
  const bm_draft = Buffer.from(BMVideoProjectModel.encode({ majorVersion: 1 }).finish());
  const word = { begin_time: 0, end_time: 10, text: "Olá", state: "DELETED" };
  const segment = { begin_time: 0, end_time: 10, words: [word] };
  const transcription = { version: 1, model_type: "speech", segments: [segment], brolls: "{}" };
  await save({ bm_draft: bm_draft.toString("base64"), transcription: encode(transcription) });
  await save({ project_name: "Renamed" });
  // What can't be read never takes the place of the last good one, nor does a part of it.
  for (const changes of [
    { bm_draft: "" },
    { bm_draft: encode("no draft"), project_name: "Broken" },
    { transcription: encode({ ...transcription, segments: [word] }) },
    { transcription: `${encode(transcription)}?` },
  ]) {
    expect(await save(changes)).toMatchObject({ status: 400 });
  }
  await client.ask("POST uploads/project", form, token);
  await client.restart();
  const saved = await client.ask(`GET projects/${id}`, undefined, token);
  expect(saved.data).toMatchObject({
    bm_draft: bm_draft.toString("base64"),
    project_name: "Renamed",
    transcription,
  });

  const copy = { key: data.media_info.file_path, title: "Clip 1.5" };
  const { project_id } = (await client.ask("POST projects", copy, token)).data;
  const second = await client.ask(`GET projects/${project_id}`, undefined, token);
  expect(second.data).toMatchObject({ project_name: "Clip 1.5", file_name: "My film.mp4" });

  const other = await client.signUp("bob@example.com");
  for (const call of [`GET projects/${id}`, `POST projects/${id}/delete`]) {
    expect(await client.ask(call, undefined, other)).toMatchObject(notFound);
  }
  await client.ask(`POST projects/${id}/delete`, undefined, token);
  expect(await client.ask(`GET projects/${id}`, undefined, token)).toMatchObject(notFound);
  // The second project still plays the film, and takes it along.
  expect((await fetch(second.data.video_url)).status).toBe(200);
  await client.ask(`POST projects/${project_id}/delete`, undefined, token);
  expect((await fetch(second.data.video_url)).ok).toBe(false);
});

test("a save on an older state than the stored one is refused", async () => {
  const { id } = await store("film.mp4", await readFile(await makeClip("film.mp4")));
  await client.ask("POST uploads/project", { project_id: id, file_name: "film.mp4" }, token);
  const storedEdit = async () =>
    (await client.ask(`GET projects/${id}/edit`, undefined, token)).data.edit_id;
  const save = async (name: string, edit_id?: string, known_edits?: string[]) => {
    const draft = BMVideoProjectModel.encode({
      majorVersion: 1,
      videoEffects: [{ name }],
    }).finish();
    const bm_draft = Buffer.from(draft).toString("base64");
    const changes = { bm_draft, edit_id, known_edits };
    return (await client.ask(`PATCH projects/${id}`, changes, token)).status;
  };
  const first = await storedEdit();
  expect(await save("one", "one", [first])).toBe(200);
  expect(await save("two", "two", [first])).toBe(409);
  expect(await storedEdit()).toBe("one");
  // Sent again, since the answer had been lost.
  expect(await save("one", "one", [first, "one"])).toBe(200);

  // A name is no edit, and whoever names no state takes the place of any.
  await client.ask(`PATCH projects/${id}`, { project_name: "Renamed" }, token);
  expect(await storedEdit()).toBe("one");
  expect(await save("three")).toBe(200);
  expect(await save("four", "four", ["one"])).toBe(409);

  // Of two that stand on the same state one is refused, also while both are being written.
  const known = [await storedEdit()];
  const both = await Promise.all([save("five", "five", known), save("six", "six", known)]);
  expect(both.sort()).toEqual([200, 409]);
});

test("a project gains pictures and a waveform of its film, and takes them along", async () => {
  const { id } = await store("film.mp4", await readFile(await makeClip("film.mp4")));
  await client.ask("POST uploads/project", { project_id: id, file_name: "film.mp4" }, token);
  // Interrupted work is taken up again.
  await client.restart();
  const project = await vi.waitFor(
    async () => {
      const { data } = await client.ask(`GET projects/${id}`, undefined, token);
      expect(data.waveform_url).toBeTruthy();
      return data;
    },
    { timeout: 150_000 },
  );
  expect(project.sprite).toMatchObject({ column: 20, unitHeight: 96, intervalTime: 500 });
  expect(project.sprite.urls).toHaveLength(1);
  const sheet = await fetch(project.sprite.urls[0]);
  expect(sheet.headers.get("content-type")).toBe("image/jpeg");

  const { left, right, duration } = await (await fetch(project.waveform_url)).json();
  expect(duration).toBeCloseTo(10, 0);
  expect(left.length).toBe(right.length);
  const middle = left.slice(50, 450);
  expect(Math.min(...middle)).toBeGreaterThan(0.05);
  expect(Math.max(...middle)).toBeLessThanOrEqual(1);

  await client.ask(`POST projects/${id}/delete`, undefined, token);
  for (const url of [project.video_url, project.cover_url, project.waveform_url]) {
    expect((await fetch(url)).ok).toBe(false);
  }
});

test("a film that was chosen for captions and left goes after a day, one in the library never", async () => {
  const film = await readFile(await makeClip("film.mp4"));
  const begin = async () => {
    const { id } = await store("film.mp4", film);
    const form = { project_id: id, file_name: "film.mp4" };
    return (await client.ask("POST uploads/project", form, token)).data;
  };
  const [left, listed] = [await begin(), await begin()];
  client.service.control.failNextJob("captions", TaskErrorCode.NO_SPEECH);
  await client.ask("POST captions", { project_id: listed.project_id }, token);
  const areThere = async () => {
    const answers = await Promise.all([left, listed].map(({ video_url }) => fetch(video_url)));
    return answers.map(({ ok }) => ok);
  };
  // The service clears up at its start, and gets another address.
  const restart = async () => {
    const before = client.service.address;
    await client.restart();
    for (const project of [left, listed])
      project.video_url = project.video_url.replace(before, client.service.address);
  };
  await restart();
  expect(await areThere()).toEqual([true, true]);
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  vi.setSystemTime(Date.now() + 24 * 60 * 60 * 1000);
  await restart();
  await expect.poll(areThere).toEqual([false, true]);
});

test("a damaged project keeps neither the service nor the library, and its film stays", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
  const { id, key } = await store("film.mp4", await readFile(await makeClip("film.mp4")));
  await client.ask("POST uploads/project", { project_id: id, file_name: "film.mp4" }, token);
  await client.ask("POST captions", { project_id: id }, token);
  truncateSync(join(client.dataFolder, `projects/${id}.json`), 20);
  for (let day = 0; day < 3; day++) {
    await client.restart();
    vi.setSystemTime(Date.now() + 24 * 60 * 60 * 1000);
  }
  expect(await client.ask("GET assets?skip=0&limit=9", undefined, token)).toMatchObject({
    status: 200,
  });
  const headers = { Authorization: `Bearer ${token}` };
  const film = await fetch(`${client.service.address}/storage/lumora/${key}`, { headers });
  expect(film.status).toBe(200);
});

test("a file that is no film makes no project, and a playlist opens no other file", async () => {
  const other = await makeClip("film.ts");
  const playlist = `#EXTM3U\n#EXT-X-TARGETDURATION:10\n#EXTINF:10,\n${other}\n#EXT-X-ENDLIST\n`;
  for (const text of ["not a film", playlist]) {
    const { id } = await store("film.mp4", Buffer.from(text));
    const form = { project_id: id, file_name: "film.mp4" };
    expect(await client.ask("POST uploads/project", form, token)).toMatchObject({
      status: 400,
      data: { detail: { code: "ARGUMENT_INVALID" } },
    });
  }
  const early = { project_id: "unknown", file_name: "film.mp4" };
  expect(await client.ask("POST uploads/project", early, token)).toMatchObject(notFound);
});

test.each(["png", "bmp"])("an uploaded .%s picture has an address and a size", async (type) => {
  const recipe = ["-i", await makeClip("picture.png")];
  const picture = await readFile(await makeMedia(`picture.${type}`, recipe));
  const { id, key } = await store(`a.${type}`, picture);
  const form = { material_id: id, material_key: key };
  const { data } = await client.ask("POST uploads/material", form, token);
  expect((await fetch(data.url)).headers.get("content-type")).toBe(`image/${type}`);
  const detail = await client.ask(
    `GET materials/detail?path=${encodeURIComponent(key)}`,
    undefined,
    token,
  );
  expect(detail.data).toEqual({ url: data.url, width: 640, height: 360 });
});
