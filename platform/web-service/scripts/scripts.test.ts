import { mkdtempSync, rmSync } from "node:fs";
import { readFile, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { GeneratedScript, ScriptConfigExample } from "#app/contract";
import { makeClip } from "#testing";
import { readMediaFacts } from "../media/media-facts.ts";
import { recogniseSpeech } from "../speech/recognise.ts";
import { TestClient } from "../test-client.ts";
import { secondsToSay } from "./language.ts";

const client = new TestClient();
const folder = mkdtempSync(join(tmpdir(), "script-films-"));
let token: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
});
afterAll(async () => {
  await client.end();
  rmSync(folder, { recursive: true });
});
const ask = (call: string, sent?: object) => client.ask(call, sent, token);

const brief = {
  project_id: "",
  subject: "Pocket fan",
  details: "1. It weighs 180 g.\n2. The battery lasts for 12 hours.\n3.5 inches are enough.",
  target_audience: "students",
  language: "auto",
  style_id: "auto",
  file_list: [],
  duration: 30,
  script_cnt: 4,
};
async function write(change: object = {}): Promise<GeneratedScript[]> {
  return (await ask("POST scripts", { ...brief, ...change })).data;
}

test("each script tells the user's own sentences in another way, in the time that is given", async () => {
  const scripts = await write();
  expect(new Set(scripts.map(({ script }) => script)).size).toBe(4);
  for (const { script, language_code } of scripts) {
    expect(language_code).toBe("en");
    for (const part of ["Pocket fan", "students", "It weighs 180 g. ", "The battery lasts"]) {
      expect(script).toContain(part);
    }
    expect(secondsToSay(script)).toBeLessThan(30);
  }
  const long = { details: "word ".repeat(600), duration: 15, target_audience: "all ".repeat(99) };
  for (const { script } of await write(long)) expect(secondsToSay(script)).toBeLessThan(20);

  const [german] = await write({ details: "Der Akku hält zwölf Stunden und ist leise." });
  expect(german?.language_code).toBe("de");
  const [chinese] = await write({ details: "仅重 180 克", language: "zh" });
  expect(chinese?.script).toMatch(/Pocket fan.*仅重 180 克。专为students准备。/);
});

test("own styles are kept, and shape the scripts", async () => {
  const content = 'Begin with "Hello, friends." End with "See you there."';
  await ask("POST scripts/styles", { title: "Mine", custom_content: content });
  const own = async () =>
    (await ask("GET scripts/styles")).data.filter((style: object) => "custom_content" in style);
  const [style] = await own();
  for (const { script, title } of await write({ style_id: style.id })) {
    expect(script).toMatch(/^Hello, friends\. .*Pocket fan.* See you there\.$/);
    expect(title).toBe("Mine");
  }
  const other = await client.signUp("bob@example.com");
  const change = { title: "Stolen", custom_content: "-" };
  const refused = await client.ask(`PATCH scripts/styles/${style.id}`, change, other);
  expect(refused.status).toBe(404);
  await ask(`PATCH scripts/styles/${style.id}`, { ...change, title: "Ours" });
  expect(await own()).toMatchObject([{ title: "Ours", custom_content: "-" }]);
  await ask(`POST scripts/styles/${style.id}/delete`);
  expect(await own()).toEqual([]);
});

test("a changed word is heard, in a film of the ratio over all materials", async () => {
  const { key } = await client.store("film.mp4", await readFile(await makeClip("film.mp4")), token);
  const { data: examples } = await ask("GET scripts/examples");
  const sample: ScriptConfigExample = examples.en[0];
  const picture = sample.assets.find(({ type }) => type !== "video")?.key;
  const colours = ["green", "yellow"];
  const { data } = await ask("POST scripts/jobs", {
    aspect_ratio: "1:1",
    files: [{ file_bs_key: key }, { file_bs_key: picture }],
    script_items: colours.map((colour) => ({
      title: `A ${colour} boat`,
      script: `My brother has a little ${colour} boat! 🚣`,
      language_code: "en",
      description: "",
    })),
  });
  const films = await vi.waitFor(
    async () => {
      const { status, script_results } = (await ask(`GET scripts/jobs/${data.project_id}`)).data;
      expect(status).toBe("COMPLETED");
      return script_results;
    },
    { timeout: 150_000, interval: 200 },
  );
  expect(films).toMatchObject(colours.map((colour) => ({ title: `A ${colour} boat` })));

  for (const [index, { url }] of films.entries()) {
    const ownFolder = mkdtempSync(join(folder, "film-"));
    const path = join(ownFolder, "film.mp4");
    await writeFile(path, Buffer.from(await (await fetch(url)).arrayBuffer()));
    const { duration, ...facts } = await readMediaFacts(path);
    expect(facts).toMatchObject({ width: 1080, height: 1080, frameRate: 25, hasSound: true });
    expect(duration).toBeGreaterThan(2);
    const { signal } = new AbortController();
    const words = await recogniseSpeech(
      { path, ...facts },
      { signal, folder: ownFolder, report() {} },
    );
    expect(words.map(({ text }) => text).join(" ")).toContain(`little ${colours[index]} boat`);
  }
  const { items } = (await ask("GET assets?query_type=VIDEO&skip=0&limit=5")).data;
  expect(items).toMatchObject([{ name: "A green boat", extra: { script_video_results: films } }]);
});
