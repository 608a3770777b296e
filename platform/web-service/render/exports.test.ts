/*
 * Runs exports against a service started for the tests, from saving a draft to checking the
 * streams of the finished film. save() writes a draft into the shared project, messages() posts an
 * export and yields its progress, and download() fetches a result to disk for readStreams. The
 * tests share one client, token and project, so they depend on their order: one that deletes the
 * project has to put a new one in its place. The frame rate cases call exportFormat directly and
 * need no service.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { type ExportParameters, type ExportTaskMessage, TaskErrorCode } from "#app/contract";
import { BMVideoProjectModel, SourceType } from "#draft";
import { addSampleProject, readStreams } from "#testing";
import { TestClient } from "../test-client.ts";
import { exportFormat } from "./exports.ts";

const client = new TestClient();
let token: string;
let project: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
  project = await addSampleProject(client.service, "ada@example.com");
});
afterAll(() => client.end());

const parameters: ExportParameters = {
  resolution: "480P",
  quality: "standard",
  format: "mp4",
  vcodec: "h264",
  subtitle_format: "",
  frame_rate: "25",
  export_name: "My film",
};

/** Saves the film's first seconds, in a square, with one caption and an emoji. */
async function save(seconds: number, film?: string) {
  // The sample project's own film is the default; a caller may pass another address to put a
  // different film in the draft.
  const { data } = await client.ask(`GET projects/${project}`, undefined, token);
  const found = await client.ask("GET materials/emojis?page=1&per_page=1", undefined, token);
  // A draft outlives the port that the service had.
  const emoji = found.data.items[0].url.replace(/:\d+/, ":7300");
  // One range serves both as the part cut from the source and as its place in the film, so save(2)
  // gives a film of two seconds although the source counts as ten.
  const range = { startTime: 0, endTime: seconds };
  const times = { duration: 10, clipRange: range, displayRange: range };
  const draft = BMVideoProjectModel.encode({
    aspectRatio: { num: 1, den: 1 },
    trackAssets: [
      { path: film ?? data.video_url, base: { base: { id: 1, ...times }, volume: 1, speed: 1 } },
    ],
    stickerAssets: [{ path: emoji, base: { base: { id: 3, ...times } } }],
    compTextAssets: [
      {
        sourceType: SourceType.SOURCE_AI_GENERATE_TEXT,
        base: {
          base: { id: 2, ...times },
          compInfo: { layerInfos: [{ textInfo: { text: "A <b> & c" } }] },
        },
      },
    ],
  }).finish();
  const bm_draft = Buffer.from(draft).toString("base64");
  expect((await client.ask(`PATCH projects/${project}`, { bm_draft }, token)).status).toBe(200);
}

/**
 * Starts an export of whatever is saved at that moment and yields each message until the service
 * closes the response. Leaving the loop early also ends the reading of the response.
 */
async function* messages(
  changes: Partial<ExportParameters> = {},
): AsyncGenerator<ExportTaskMessage> {
  const answer = await fetch(`${client.service.address}/projects/${project}/exports`, {
    method: "POST",
    headers: { "Content-Type": "application/json", Authorization: `Bearer ${token}` },
    body: JSON.stringify({ ...parameters, ...changes }),
  });
  let text = "";
  for await (const part of answer.body ?? []) {
    // Events end with a blank line, but a network part may stop in the middle of one. The piece
    // after the last blank line is therefore kept and put before the next part.
    const events = (text + new TextDecoder().decode(part)).split("\n\n");
    text = events.pop() ?? "";
    for (const event of events) yield JSON.parse(event.replace(/^data: /, ""));
  }
}

/**
 * Each call overwrites the same file, so look into one film before fetching the next.
 */
async function download(url = "") {
  const path = join(client.dataFolder, "downloaded");
  writeFileSync(path, new Uint8Array(await (await fetch(url)).arrayBuffer()));
  return path;
}

test("an export is followed from its start to a film of what was saved then", async () => {
  await save(2);
  const seen: ExportTaskMessage[] = [];
  for await (const message of messages({ subtitle_format: "WebVTT" })) {
    // What is edited meanwhile belongs to the next export.
    if (seen.length === 0) await save(3);
    seen.push(message);
  }
  const [first, last] = [seen[0], seen.at(-1)];
  expect(first).toMatchObject({
    file_name: "My film",
    format: "mp4",
    status: expect.stringMatching(/SUBMITTED|PROGRESSING/),
  });
  // Only the first message carries the subtitles' address, so they can be had before the film is
  // drawn.
  expect(seen.filter((message) => message.subtitle_url)).toEqual([first]);
  // The cue ends at two seconds, not three, which shows that the later save didn't reach this
  // export. The caption's markup signs must come out escaped, or players would read them as tags.
  expect(await (await fetch(first?.subtitle_url ?? "")).text()).toBe(
    "WEBVTT\n\n00:00:00.000 --> 00:00:02.000\nA &lt;b&gt; &amp; c\n",
  );
  expect(last).toMatchObject({ task_id: first?.task_id, status: "COMPLETE", eta: 0 });
  // A square at 480P has both sides 480, and 2 seconds at 25 frames each make 50 frames.
  expect(await readStreams(await download(last?.output_url))).toMatchObject([
    { codec_name: "h264", width: 480, height: 480, nb_frames: "50" },
    { codec_name: "aac", duration: "2.000000" },
  ]);
  expect((await fetch(last?.cover_url ?? "")).headers.get("content-type")).toBe("image/jpeg");
});

test("an export goes on without its page and its project, and starts anew with the service", async () => {
  await save(2);
  // The hold has to be set before messages() posts the export, as it concerns the next job. It is
  // released only after the restart, so the job can't finish before the project is gone.
  const release = client.service.control.holdNextJob("export");
  for await (const { status } of messages()) if (status === "PROGRESSING") break;
  await client.ask(`POST projects/${project}/delete`, undefined, token);
  await client.restart();
  release();
  // The expectation fails until the film is complete, and waitFor tries again every 200 ms. No
  // message stream is left to follow, so the asset list is asked instead.
  const [entry] = await vi.waitFor(
    async () => {
      const { data } = await client.ask(
        "GET assets?query_type=VIDEO&skip=0&limit=1",
        undefined,
        token,
      );
      expect(data.items).toMatchObject([{ name: "My film", status: "COMPLETE" }]);
      return data.items;
    },
    { timeout: 150_000, interval: 200 },
  );
  expect(await readStreams(await download(entry.url))).toHaveLength(2);
  // The tests below save into the shared project, which this one has deleted.
  project = await addSampleProject(client.service, "ada@example.com");
});

test("a film of somebody else is never shown", async () => {
  const other = await client.signUp("bob@example.com");
  const foreign = await addSampleProject(client.service, "bob@example.com");
  const { data } = await client.ask(`GET projects/${foreign}`, undefined, other);
  // The first account's draft now names a film of the second. A file that the exporting account
  // may not have is answered with undefined, which readSources turns into MEDIA_UNREADABLE.
  await save(1, data.video_url);
  let last: ExportTaskMessage | undefined;
  for await (const message of messages()) last = message;
  expect(last).toMatchObject({ status: "ERROR", error_code: TaskErrorCode.MEDIA_UNREADABLE });
});

// An empty choice falls back to the project's own rate, and rates below 15 become 25: with "" and
// 0, the result is 25.
test.each([
  { asked: "24", own: 30, rate: 24 },
  { asked: "29.97", own: 29.97, rate: 29.97 },
  { asked: "", own: 0, rate: 25 },
  // A recorded screen that hardly ever moved.
  { asked: "0.662", own: 0.662, rate: 25 },
])("a film of $own frames a second, asked for in $asked, has $rate", ({ asked, own, rate }) => {
  const ratio = { width: 16, height: 9 };
  const { frameRate } = exportFormat({ ...parameters, frame_rate: asked }, ratio, own);
  expect(frameRate).toBe(rate);
});

test("what can't be exported is refused before a job starts", async () => {
  const ask = (call: string, sent: object) =>
    client.ask(`POST projects/${project}/${call}`, sent, token);
  expect(await ask("exports", { ...parameters, vcodec: "vp9" })).toMatchObject({ status: 400 });
  expect(await ask("subtitles", { name: "a", subtitle_format: "doc" })).toMatchObject({
    status: 400,
  });
  // save() was never called for this project, so it has no draft to export. The shared one won't
  // do, since earlier tests saved into it.
  const unsaved = await addSampleProject(client.service, "ada@example.com");
  const answer = await client.ask(`POST projects/${unsaved}/exports`, parameters, token);
  expect(answer).toMatchObject({ status: 404 });
});
