/*
 * Checks when stored files go away, on the classes themselves without a running service. Each test
 * builds its own store in a temporary folder, with a set of things that may name keys. A thing is
 * first taken out of that set and then given to `release`, while `clear` deals with what has been
 * left lying for long. Both the records and the folder are checked, so a file that outlives its
 * record is noticed.
 */
import { randomUUID } from "node:crypto";
import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Readable } from "node:stream";
import { expect, onTestFinished, test, vi } from "vitest";
import { BMVideoProjectModel } from "#draft";
import { Collection } from "../records/collection.ts";
import { FileStore } from "./file-store.ts";
import { MultipartUploads } from "./multipart.ts";
import { EVERYBODY, Objects } from "./objects.ts";
import { findKeys, UnusedObjects } from "./unused-objects.ts";

function openStore() {
  const folder = mkdtempSync(join(tmpdir(), "unused-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const objects = new Objects(
    new Collection(join(folder, "objects")),
    new Collection(join(folder, "upload-keys")),
    new FileStore(join(folder, "files")),
  );
  const uploads = new MultipartUploads(objects);
  // The tests change this set as they go, and `UnusedObjects` asks for it through a function.
  const users = new Set<{ id: string; account: string }>();
  // Goes the way of a real upload: hand out a key, receive the bytes, store them. The content is
  // just the name.
  const upload = async (name: string, account = "ada") => {
    const [object] = objects.handOut(account, [name]).keys;
    if (!object) throw new Error("No key was handed out");
    await objects.store(object, await objects.files.receive(Readable.from([Buffer.from(name)])));
    return object.key;
  };
  return {
    objects,
    uploads,
    users,
    unused: new UnusedObjects(objects, uploads, () => users),
    upload,
    names: () => objects.all().map(({ fileName }) => fileName),
    // Counts what lies on disk, so parts of unfinished uploads are included.
    files: () => readdirSync(join(folder, "files")).length,
  };
}

test("a file goes with the last thing that uses it", async () => {
  const { objects, users, unused, upload, names, files } = openStore();
  const film = await upload("film.mp4");
  const picture = await upload("picture.png");
  await upload("waiting.mp4");
  // The job uses the film as its input, and its id is also the business id of the files it makes.
  const job = { id: randomUUID(), account: "ada", input: { file_bs_key: film } };
  await objects.add("ada", job.id, "result.mp4", Buffer.from("result"));
  const clip = await objects.add("ada", job.id, "clip.mp4", Buffer.from("clip"));
  // The picture is named by its key alone, and no sign parts it from what follows.
  const draft = Buffer.from(
    BMVideoProjectModel.encode({
      trackAssets: [
        {
          base: { paddingAreaOptions: { image: { path: picture } } },
          path: objects.addressOf(film, "http://localhost:1"),
        },
      ],
    }).finish(),
  ).toString("base64");
  const project = { id: "project", account: "ada", draft };
  // Names a file that the job made, which must therefore outlive the job.
  const clipProject = { id: "clip", account: "ada", source: clip.key };
  users.add(project).add(job).add(clipProject);

  users.delete(job);
  await unused.release(job);
  // Only the job's result is gone: the film is still named inside the project's draft, and the
  // clip by the other project.
  expect(names()).toEqual(["film.mp4", "picture.png", "waiting.mp4", "clip.mp4"]);
  users.delete(project);
  await unused.release(project);
  expect(names()).toEqual(["waiting.mp4", "clip.mp4"]);
  users.delete(clipProject);
  await unused.release(clipProject);
  // Nothing has ever used this one, but `release` takes only what belongs to the thing released.
  expect(names()).toEqual(["waiting.mp4"]);
  expect(files()).toBe(1);
});

test("a project takes along neither what others have uploaded nor what is still to come", async () => {
  const { objects, unused, upload, names } = openStore();
  const [waiting] = objects.handOut("ada", ["waiting.mp4"]).keys;
  if (!waiting) throw new Error("No key was handed out");
  // Names one key still without a file and one with its file, both handed out to ada.
  const project = { id: "project", sources: [waiting.key, await upload("film.mp4")] };
  // The same keys named from bob's account must leave ada's film alone.
  await unused.release({ ...project, account: "bob" });
  expect(names()).toEqual(["film.mp4"]);
  await unused.release({ ...project, account: "ada" });
  expect(names()).toEqual([]);
  // The key is still open for the upload it was handed out for.
  expect(objects.get(waiting.key)).toEqual(waiting);
});

test("an upload that nothing uses goes after a day, parts of one that broke off too", async () => {
  // Only the date is faked; timers run as usual, so streams and file work go on.
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const { objects, uploads, users, unused, upload, names, files } = openStore();
  // Two keys in one text with an asterisk between them, which `findKeys` has to part.
  const used = `${await upload("used.mp4")}*${await upload("second.mp4")}`;
  // Nothing uses this sample either, yet it stays to the end because it belongs to everybody.
  await upload("sample.mp4", EVERYBODY);
  const [broken] = objects.handOut("ada", ["broken.mp4"]).keys;
  if (!broken) throw new Error("No key was handed out");
  // The upload is never completed, so its part lies in the folder without a record.
  await uploads.putPart(broken.key, uploads.create(broken), 1, Readable.from([Buffer.from("1")]));
  await upload("left.mp4");
  const ended = { id: "ended", account: "ada", sources: findKeys({ used }) };
  users.add(ended);

  await unused.clear();
  // Four records, but five files: the fifth is the single part. Nothing is old enough to go yet.
  expect([names().length, files()]).toEqual([4, 5]);
  expect(objects.get(broken.key)).toEqual(broken);
  // One millisecond over a day, since an upload in parts is dropped only when its pause is longer
  // than that.
  vi.setSystemTime(Date.now() + 24 * 60 * 60 * 1000 + 1);
  // Stored after the jump in time, so it is unused but still young.
  await upload("new.mp4");
  await unused.clear();
  expect(names()).toEqual(["used.mp4", "second.mp4", "sample.mp4", "new.mp4"]);
  expect(objects.get(broken.key)).toBeUndefined();
  // The file nobody used and the stray part are gone, and each remaining file has its record.
  expect(files()).toBe(4);
});
