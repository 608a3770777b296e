import { createReadStream, readdirSync } from "node:fs";
import http from "node:http";
import { connect } from "node:net";
import { join } from "node:path";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { type MediaServer, makeClip, makeMedia, secondOfColour, startMediaServer } from "#testing";
import { listen } from "../http/listen.ts";
import { probe } from "../media/probe.ts";
import { FileStore } from "../object-storage/file-store.ts";
import { FilmReader } from "../render/film-reader.ts";
import { SoundReader } from "../render/sound-reader.ts";
import { TestClient } from "../test-client.ts";
import { fetchFile } from "./fetch-file.ts";
import { makeSeekable } from "./make-seekable.ts";
import { askPublicWeb } from "./public-web.ts";

const linkOrigins = ["http://127.0.0.1:*"];
const client = new TestClient({ linkOrigins });
let token: string;
let web: MediaServer;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
  web = await startMediaServer({
    "": await makeClip("film.mp4"),
    "My holiday.mp4": await makeClip("film.mp4"),
    "page.html": Buffer.from("<html>"),
    "list.mp4": Buffer.from("#EXTM3U\n#EXTINF:1,\nfile:///etc/hostname\n"),
  });
});
afterAll(() => Promise.all([client.end(), web.close()]));

const importLink = async (url: string) =>
  (await client.ask("POST uploads/link", { session_id: "1", url }, token)).data;

test("a link to anything but a film is refused and leaves no file", async () => {
  const files = join(client.dataFolder, "files");
  const before = readdirSync(files);
  const links = ["page.html", "picture.png", "list.mp4", "missing", "film.mp4?status=500"];
  const others = ["file:///etc/hostname", "data:video/mp4,x", "no address"];
  for (const link of [...links.map((name) => web.address + name), ...others]) {
    expect(await importLink(link), link).toMatchObject({ duration: 0 });
  }
  expect(readdirSync(files)).toEqual(before);
});

test("a link to a film makes it the account's own", async () => {
  const film = await importLink(`${web.address}My%20holiday.mp4?from=friend`);
  expect(film).toMatchObject({ title: "My holiday", duration: 10_000 });
  expect((await fetch(film.cover_url)).headers.get("Content-Type")).toBe("image/jpeg");
  const { file_bs_key: key, title } = film;
  const { status } = await client.ask("POST projects", { key, title }, token);
  expect(status).toBe(200);
  // The page names the film by its title, which therefore can't be empty.
  expect(await importLink(`${web.address}?film=1`)).toMatchObject({ title: "127.0.0.1" });
});

test.each(["203.0.113.5", "[2600::1]"])("a film is imported from %s", async (host) => {
  // Nothing is asked of the public web here: what is meant for it goes to the server of these tests.
  const { hostname, port } = new URL(web.address);
  const connecting = vi
    .spyOn(http.globalAgent, "createConnection")
    .mockImplementation(() => connect(Number(port), hostname));
  onTestFinished(() => connecting.mockRestore());
  expect(await importLink(`http://${host}/film.mp4`)).toMatchObject({ duration: 10_000 });
  expect(connecting).toHaveBeenCalled();
});

test.each([
  { container: "flv", options: [] },
  { container: "ts", options: [] },
  // As browsers record it.
  { container: "mkv", options: ["-live", "1"] },
])("a recorded $container stream can be cut anywhere", async ({ container, options }) => {
  // Four seconds of pictures, of which only the first is a key picture, under ten seconds of sound.
  const pictures = ["-vf", "trim=end=4", "-c:v", "libx264", "-g", "250", "-sc_threshold", "0"];
  const recorded = ["-i", await makeClip("film.mp4"), ...pictures, ...options];
  const stream = await makeMedia(`four-seconds.${container}`, recorded);
  const files = new FileStore(join(client.dataFolder, container));
  const stopping = new AbortController();
  const { signal } = stopping;
  const stored = await files.receive(createReadStream(stream));
  expect(await makeSeekable(stored, files, AbortSignal.abort())).toBe(stored);
  const { name } = await makeSeekable(stored, files, signal);
  expect(readdirSync(join(client.dataFolder, container))).toEqual([name]);
  expect(await probe(files.pathOf(name))).toMatchObject({ duration: expect.closeTo(10, 0) });

  const path = files.pathOf(name);
  const film = { path, start: 0, firstPicture: 0 };
  const source = { ...film, size: { width: 1, height: 1 }, colours: "bt601", isHighRange: false };
  const seen = [0, 2.5, 7].map(async (time) => {
    const { data } = await new FilmReader(source, time, signal).at(time);
    return secondOfColour(data[0] ?? 0, data[1] ?? 0, data[2] ?? 0);
  });
  expect(await Promise.all(seen)).toEqual([0, 2, 3]);
  const sound = new SoundReader({ ...film, channels: 1, speed: 1 }, 7, signal);
  expect(Math.max(...(await sound.read(7, 4800)))).toBeCloseTo(0.125, 1);
  stopping.abort();
});

test("nothing but the public web is asked, neither by a name nor after a redirect", async () => {
  const { port } = new URL(web.address);
  const redirecting = await listen(0, async (_, response, { pathname }) => {
    response.writeHead(302, { Location: decodeURIComponent(pathname.slice(1)) }).end();
  });
  onTestFinished(() => redirecting.close());
  const start = redirecting.address;
  const signal = AbortSignal.timeout(10_000);
  const film = `${web.address}film.mp4`;
  const hosts = ["127.0.0.1", "2130706433", "localhost", "0.0.0.0", "[::1]", "[::ffff:127.0.0.1]"];
  const others = [
    "10.1.2.3",
    "[::ffff:10.1.2.3]",
    "172.31.0.1",
    "192.168.1.1",
    "169.254.169.254",
    "[fe80::1]",
    "[fd00::1]",
  ];
  for (const host of [...hosts, ...others]) {
    const link = `http://${host}:${port}/film.mp4`;
    await expect(askPublicWeb(new URL(link), signal), link).rejects.toThrow("public web");
    const by = new URL(`${start}/${encodeURIComponent(link)}`);
    await expect(askPublicWeb(by, signal, new Set([start])), link).rejects.toThrow("public web");
  }
  const by = new URL(`${start}/${encodeURIComponent(film)}`);
  const { statusCode } = await askPublicWeb(by, signal, new Set([start, ...linkOrigins]));
  expect(statusCode).toBe(200);
});

test("a file that is too large or too slow is given up", async () => {
  const files = new FileStore(join(client.dataFolder, "limits"));
  const fetchWithin = (query: string, limits: object) =>
    fetchFile(
      new URL(`${web.address}film.mp4${query}`),
      files,
      { mostBytes: 1e9, time: 10_000, ...limits },
      new Set(linkOrigins),
    );
  await expect(fetchWithin("", { mostBytes: 1000 })).rejects.toThrow("more than 1000 bytes");
  await expect(fetchWithin("?stall=500", { time: 300 })).rejects.toThrow(/timeout|aborted/);
  expect(readdirSync(join(client.dataFolder, "limits"))).toEqual([]);
});
