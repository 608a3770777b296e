/*
 * Drives the storage of a running service with the S3 client, and with raw requests where a test
 * needs exact headers or half-sent bodies. One service and two accounts are set up once and
 * shared, so files of earlier tests stay in the data folder. Tests therefore compare the folder
 * with its state at their own start, and ask for fresh keys through `newKey`.
 */
import { randomBytes } from "node:crypto";
import { once } from "node:events";
import { readdirSync } from "node:fs";
import { request } from "node:http";
import { join } from "node:path";
import { GetObjectCommand, HeadObjectCommand, S3Client } from "@aws-sdk/client-s3";
import { Upload } from "@aws-sdk/lib-storage";
import { afterAll, beforeAll, expect, test } from "vitest";
import { FolderInUse, startWebService } from "../index.ts";
import { TestClient } from "../test-client.ts";

const client = new TestClient();
/**
 * Filled in by `beforeAll`, so they may be read only while tests run.
 */
let token: string;
let other: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
  other = await client.signUp("bob@example.com");
});
afterAll(() => client.end());

/** The storage client as the page sets it up: a bearer token in place of a storage key. */
const storageFor = (bearer: string) =>
  new S3Client({
    endpoint: `${client.service.address}/storage`,
    region: "local",
    forcePathStyle: true,
    requestChecksumCalculation: "WHEN_REQUIRED",
    responseChecksumValidation: "WHEN_REQUIRED",
    maxAttempts: 1,
    // Asked for before every request, and then unused by the signer.
    credentials: { accessKeyId: "none", secretAccessKey: "none" },
    signer: {
      // Takes the place of the client's own signing: the request leaves with nothing added but the
      // bearer token.
      async sign(request) {
        request.headers.authorization = `Bearer ${bearer}`;
        return request;
      },
    },
  });

/**
 * The ending in capitals is on purpose: keys get it in small letters, and the content type
 * expected below depends on it.
 */
async function newKey(filename = "my film.MP4"): Promise<{ Bucket: string; Key: string }> {
  const files = [{ filename }];
  const { data } = await client.ask("POST uploads", { scene: "long2short", files }, token);
  return { Bucket: data.keys[0].bucket, Key: data.keys[0].key };
}

/**
 * The default is read at each call, not when this is defined, so it finds the token that
 * `beforeAll` has set.
 */
const upload = (place: { Bucket: string; Key: string }, Body: Buffer, bearer = token) =>
  new Upload({ client: storageFor(bearer), params: { ...place, Body } });

/**
 * Lists what lies on disk, including parts and half-written files that no record names.
 */
const filesKept = () => readdirSync(join(client.dataFolder, "files"));

test.each([
  { what: "a small file in one request", size: 1000 },
  { what: "an empty file", size: 0 },
  { what: "a large file in parts", size: 11 * 1024 * 1024 },
])("stores $what and reads it back", async ({ size }) => {
  // The client cuts bodies into parts of 5 MiB unless told otherwise, so 11 MiB makes three parts
  // and the other sizes go in one request.
  const bytes = randomBytes(size);
  const place = await newKey();
  const kept = filesKept().length;
  const progress: number[] = [];
  const storing = upload(place, bytes);
  storing.on("httpUploadProgress", ({ loaded = 0 }) => progress.push(loaded));
  await storing.done();
  expect(progress.length).toBeGreaterThanOrEqual(size > 1000 ? 2 : 1);
  // One file more, even for the upload in parts: the parts must be gone once they are joined.
  expect(filesKept()).toHaveLength(kept + 1);

  const storage = storageFor(token);
  const head = await storage.send(new HeadObjectCommand(place));
  expect(head).toMatchObject({ ContentLength: size, ContentType: "video/mp4" });
  const whole = await storage.send(new GetObjectCommand(place));
  // A missing body is replaced by one byte, so that it can't pass for the empty file.
  expect(bytes.equals((await whole.Body?.transformToByteArray()) ?? Buffer.of(0))).toBe(true);
});

test("answers ranges, and says so when there is nothing in one", async () => {
  const place = await newKey();
  await upload(place, Buffer.from("0123456789")).done();
  const read = async (range: string) => {
    const answer = await fetch(`${client.service.address}/storage/${place.Bucket}/${place.Key}`, {
      headers: { Authorization: `Bearer ${token}`, Range: range },
    });
    return [answer.status, answer.headers.get("content-range"), await answer.text()];
  };
  expect(await read("bytes=2-4")).toEqual([206, "bytes 2-4/10", "234"]);
  expect(await read("bytes=7-")).toEqual([206, "bytes 7-9/10", "789"]);
  expect(await read("bytes=-2")).toEqual([206, "bytes 8-9/10", "89"]);
  // An end beyond the file is cut to its last byte, here 9.
  expect(await read("bytes=8-99")).toEqual([206, "bytes 8-9/10", "89"]);
  // The file's bytes are numbered 0 to 9, so 10 is the first start with nothing to send.
  expect(await read("bytes=10-")).toEqual([416, "bytes */10", ""]);
  // An end before the start makes the range invalid; it is ignored and the whole file comes back.
  expect(await read("bytes=5-2")).toEqual([200, null, "0123456789"]);
});

test("only media and plain texts open in a browser: a page would be one of the service", async () => {
  const openings = { "film.mp4": null, "notes.txt": null };
  const downloads = { "page.html": "attachment", "drawing.svg": "attachment", plain: "attachment" };
  // All files hold the same markup, so only the name can decide how they open. A null means that
  // the header is absent.
  for (const [name, disposition] of Object.entries({ ...openings, ...downloads })) {
    const place = await newKey(name);
    await upload(place, Buffer.from("<script>alert(1)</script>")).done();
    const answer = await fetch(`${client.service.address}/storage/${place.Bucket}/${place.Key}`, {
      headers: { Authorization: `Bearer ${token}` },
    });
    // The name is compared too, so that a failure tells which file it was.
    expect([name, answer.headers.get("content-disposition")]).toEqual([name, disposition]);
    expect(answer.headers.get("x-content-type-options")).toBe("nosniff");
  }
});

test("only the account that got a key may use it", async () => {
  const place = await newKey();
  const bytes = Buffer.from("film");
  // Writing under another account's key is told plainly as denied, while reading it, at the end of
  // this test, looks like a key that doesn't exist.
  await expect(upload(place, bytes, other).done()).rejects.toMatchObject({ name: "AccessDenied" });
  await expect(upload(place, bytes, "").done()).rejects.toMatchObject({ name: "AccessDenied" });
  // In turn a key nobody was given, a path that climbs out of the folder once decoded, another
  // bucket, and no bucket at all. None of them finds an object, so all get the same 403.
  for (const path of ["lumora/made-up", "lumora/..%2F..%2Faccounts%2Fx.json", "other/1", ""]) {
    const answer = await fetch(`${client.service.address}/storage/${path}`, {
      method: "PUT",
      headers: { Authorization: `Bearer ${token}` },
      body: "film",
    });
    expect(answer.status).toBe(403);
  }
  await upload(place, bytes).done();
  await expect(storageFor(other).send(new GetObjectCommand(place))).rejects.toMatchObject({
    name: "NoSuchKey",
  });
});

test("keys for many files are one record, also after a restart, and for too many there are none", async () => {
  const ask = (count: number) => {
    const files = Array.from({ length: count }, (_, index) => ({ filename: `${index}.jpg` }));
    return client.ask("POST uploads", { files }, token);
  };
  // Counts all entries in the data folder at any depth, so a record for each key would show up.
  const records = () => readdirSync(client.dataFolder, { recursive: true }).length;
  const before = records();
  const { data } = await ask(1000);
  expect(records()).toBe(before + 1);
  // One request may ask for 1000 names; one more is refused as a whole.
  expect((await ask(1001)).status).toBe(400);

  await client.restart();
  // The last key of the list is used, after the service had to read the record from disk again.
  const { bucket: Bucket, key: Key } = data.keys[999];
  await upload({ Bucket, Key }, Buffer.from("picture")).done();
  const { ContentLength } = await storageFor(token).send(new HeadObjectCommand({ Bucket, Key }));
  // The word "picture" has seven bytes.
  expect(ContentLength).toBe(7);
});

test("a test can refuse the next upload", async () => {
  // The client takes name and message from the XML answer, so both have to arrive there unchanged.
  client.service.control.refuseNext("upload", "SERVICE_FAILED", "The disk is full");
  await expect(upload(await newKey(), Buffer.from("film")).done()).rejects.toMatchObject({
    name: "SERVICE_FAILED",
    message: "The disk is full",
  });
});

test("a second service on the same folder is refused before it changes anything there", async () => {
  const { Bucket, Key } = await newKey();
  const kept = filesKept().length;
  const address = `${client.service.address}/storage/${Bucket}/${Key}`;
  const headers = { Authorization: `Bearer ${token}` };
  // Eight bytes are announced and four sent, which keeps the upload open with its half file in the
  // folder. A service that starts clears files no record names, and would take this one.
  const sending = request(address, { method: "PUT", headers: { ...headers, "Content-Length": 8 } });
  sending.write("half");
  await expect.poll(filesKept).toHaveLength(kept + 1);

  const { dataFolder } = client;
  const second = startWebService({ port: 0, staticPort: 0, dataFolder });
  await expect(second).rejects.toThrow(FolderInUse);
  // The listener is attached before the rest is sent, so the answer can't slip by.
  const [answer] = await Promise.all([once(sending, "response"), sending.end("half")]);
  expect(answer[0].statusCode).toBe(200);
  expect(await (await fetch(address, { headers })).text()).toBe("halfhalf");
});

test("a stopped upload leaves nothing behind", async () => {
  // The names are kept, not their number, so a file swapped for another would be noticed.
  const kept = filesKept();
  const place = await newKey();

  const inParts = upload(place, randomBytes(32 * 1024 * 1024));
  // Aborts at the first sign of progress, when at least one part has been stored and others are
  // still on their way.
  inParts.on("httpUploadProgress", () => void inParts.abort());
  await expect(inParts.done()).rejects.toMatchObject({ name: "AbortError" });
  await expect.poll(filesKept).toEqual(kept);
  // The client itself tells the service to drop the upload, and does so last.
  expect(client.service.control.requests.at(-1)).toMatchObject({ method: "DELETE" });

  const address = `${client.service.address}/storage/${place.Bucket}/${place.Key}`;
  const headers = { Authorization: `Bearer ${token}`, "Content-Length": 1000 };
  // Destroying the request raises an error on it, which would end the run if nobody listened.
  const cutOff = request(address, { method: "PUT", headers }).on("error", () => {});
  cutOff.write("half");
  // Waits for the half file to exist; otherwise the check after the break could pass before
  // anything was written.
  await expect.poll(filesKept).toHaveLength(kept.length + 1);
  cutOff.destroy();
  await expect.poll(filesKept).toEqual(kept);
  await expect(storageFor(token).send(new GetObjectCommand(place))).rejects.toMatchObject({
    name: "NoSuchKey",
  });
});
