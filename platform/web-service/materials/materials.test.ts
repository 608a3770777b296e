import { mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { FontStyleRecord } from "#app/contract";
import { makeClip, readStreams, SPOKEN_WORDS } from "#testing";
import { runProgram } from "../jobs/start-program.ts";
import { recogniseSpeech } from "../speech/recognise.ts";
import { TestClient } from "../test-client.ts";

const client = new TestClient();
let token: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
});
afterAll(() => client.end());

const get = async (path: string) => (await client.ask(`GET ${path}`, undefined, token)).data;

async function streamsOf(url: string) {
  const answer = await fetch(url);
  expect(answer.status).toBe(200);
  const path = join(client.dataFolder, "fetched");
  writeFileSync(path, new Uint8Array(await answer.arrayBuffer()));
  const streams = await readStreams(path);
  rmSync(path);
  return streams;
}

test.each([
  ["music", 40, "piano", "rock"],
  ["sound-effects", 20, "cartoon", "magic"],
  ["photos", 20, "the mountains at night", "海"],
  ["videos", 20, "city", "beach"],
  ["emojis", 50, "heart", "rocket"],
])("%s come in pages, and another word finds other ones", async (kind, size, word, other) => {
  const ids = ({ items }: { items: { asset_id?: string; id?: string }[] }) =>
    items.map((item) => item.asset_id ?? item.id);
  const ask = async (query: string, page = 1) =>
    get(
      `materials/${kind}?page=${page}&per_page=${size}${query && `&query=${encodeURIComponent(query)}`}`,
    );
  const first = await ask("");
  expect(first).toMatchObject({ next_page: 2 });
  const second = await ask("", 2);
  expect(new Set([...ids(first), ...ids(second)]).size).toBe(size + ids(second).length);

  const [some, others] = [await ask(word), await ask(other)];
  expect(ids(some)).not.toHaveLength(0);
  expect(ids(others)).not.toHaveLength(0);
  expect(ids(some)[0]).not.toBe(ids(others)[0]);
});

test("where nothing fits, what there is is offered all the same, and told apart", async () => {
  const offered = { items: Array(3).fill(expect.objectContaining({ similarity: 0 })) };
  for (const kind of ["photos", "videos", "music", "sound-effects", "emojis"])
    expect(await get(`materials/${kind}?page=1&per_page=3&query=qwertz`)).toMatchObject(offered);
});

test("sounds are found by their names first, and what only has to do with a word hides no others", async () => {
  const listOf = async (kind: string, query: string) => {
    const { items } = await get(`materials/${kind}?page=1&per_page=99&query=${query}`);
    return items;
  };
  expect((await listOf("sound-effects", "rain"))[0].name).toBe("Rain");
  const [first, ...others] = await listOf("sound-effects", "laugh");
  expect(first).toMatchObject({ name: "Clown horn", similarity: 0 });
  expect(others.length).toBeGreaterThan(30);
  for (const mood of ["calm", "sad", "party", "summer"])
    expect((await listOf("music", mood))[0].similarity).toBeGreaterThan(0.5);
});

test("a word that nothing is described by finds what has most to do with it", async () => {
  const firstOf = async (query: string) =>
    (await get(`materials/photos?page=1&per_page=1&query=${query}`)).items[0].id;
  const found = await Promise.all(
    ["skiing", "disco", "swimming", "downtown", "birthday"].map(firstOf),
  );
  expect(found).toEqual(
    [/winter/, /lights/, /sea|beach|lake/, /city/, /lights/].map((name) =>
      expect.stringMatching(name),
    ),
  );
});

test("what a word names comes before what it only has to do with", async () => {
  const { items } = await get("materials/emojis?page=1&per_page=3&query=rocket");
  expect(items[0].id).toBe("1f680");
});

test("what is found is a file with the size and length that the list tells", async () => {
  const { items } = await get("materials/music?page=1&per_page=1&query=piano");
  const [sound] = await streamsOf(items[0].url_path);
  expect(Number(sound.duration)).toBeCloseTo(items[0].duration, 0);
  const { items: videos } = await get("materials/videos?page=1&per_page=1&query=lake");
  const { width, height, duration } = videos[0];
  const [film] = await streamsOf(videos[0].url);
  expect(film).toMatchObject({ codec_name: "h264", width, height });
  expect(Number(film.duration)).toBeCloseTo(duration, 1);
  const { items: emojis } = await get("materials/emojis?page=1&per_page=1&query=heart");
  expect(await streamsOf(emojis[0].url)).toMatchObject([{ codec_name: "png", width: 160 }]);
  const fonts = await get("fonts");
  expect(fonts.length).toBeGreaterThan(10);
  expect((await fetch(fonts[0].url)).headers.get("content-type")).toBe("font/woff2");
  expect((await fetch(`${client.service.address}/stock/../accounts`)).status).toBe(404);
});

test.each([
  ["videos", "winter", "mp4"],
  ["music", "epic", "m4a"],
])("the first of the found %s is made before anybody asks for it", async (kind, query, ending) => {
  const [first] = (await get(`materials/${kind}?page=1&per_page=20&query=${query}`)).items;
  const file = `${kind}-${first.id ?? first.asset_id}-${ending}`;
  const files = () =>
    readdirSync(join(client.dataFolder, "stock"), { recursive: true }).map(String);
  await expect.poll(() => files().some((name) => name.endsWith(file))).toBe(true);
});

test("speech from a phone stays clear under music as it is added", async () => {
  const { items } = await get("materials/music?page=1&per_page=1&query=toy");
  const { signal } = new AbortController();
  const folder = mkdtempSync(join(client.dataFolder, "speech-"));
  const film = join(folder, "film.wav");
  // Phones record at some -27 LUFS, and the film speaks at -21.
  const mix = "[0:a]volume=-6dB[speech];[speech][1:a]amix=normalize=0:duration=first";
  const sounds = ["-i", await makeClip("spoken.mp4"), "-i", items[0].url_path];
  await runProgram("ffmpeg", ["-v", "error", ...sounds, "-filter_complex", mix, film], signal);
  const words = await recogniseSpeech(
    { path: film, start: 0, firstPicture: 0 },
    { signal, folder, report() {} },
  );
  expect(words.map(({ text }) => text.toLowerCase().replace(/\W/g, ""))).toEqual(
    SPOKEN_WORDS.map(({ text }) => text.toLowerCase()),
  );
});

test("an account's caption styles are its own, and stay as they were last", async () => {
  const { fixed, custom } = await get("font-styles");
  expect(custom).toEqual([]);
  const [classic]: FontStyleRecord[] = fixed;
  const styles = [{ ...classic, text_color: 0x123456 }];
  const ask = (call: string, sent: object) => client.ask(call, sent, token);
  expect(await ask("POST font-styles", { styles: [{ id: 1 }] })).toMatchObject({ status: 400 });
  await ask("POST font-styles", { styles: [classic] });
  await ask("POST font-styles", { styles });
  await client.restart();
  const { custom: kept } = await get("font-styles");
  expect(kept).toMatchObject([{ text_color: 0x123456 }, { text_color: classic?.text_color }]);

  await ask("PATCH font-styles", { styles: [{ ...kept[1], italic: true }] });
  await ask("POST font-styles/delete", { ids: [kept[0].id] });
  expect((await get("font-styles")).custom).toEqual([{ ...kept[1], italic: true }]);
  const other = await client.signUp("bob@example.com");
  expect(await client.ask("PATCH font-styles", { styles: kept }, other)).toMatchObject({
    status: 404,
  });
});
