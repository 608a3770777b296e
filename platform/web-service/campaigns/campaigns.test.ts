import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { readMediaFacts } from "../media/media-facts.ts";
import { TestClient } from "../test-client.ts";

const client = new TestClient();
let token: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
});
afterAll(() => client.end());

const get = async (path: string) => (await client.ask(`GET ${path}`, undefined, token)).data;

async function factsOf(address: string) {
  const path = join(client.dataFolder, "fetched");
  writeFileSync(path, Buffer.from(await (await fetch(address)).arrayBuffer()));
  const facts = await readMediaFacts(path);
  rmSync(path);
  return facts;
}

test("a prompt becomes a film of five seconds, which the library lists with its campaign", async () => {
  const film = { source: "VALENTINE", prompt: "你和我", product_ratio: "16:9", title: "Film" };
  const { data } = await client.ask("POST campaigns/tasks", film, token);
  const path = `campaigns/tasks/${data.task_id}?task_type=omni_video`;
  const answer = await vi.waitFor(
    async () => {
      const answer = await get(path);
      expect(answer.task_status).toMatch(/succeed|failed/);
      return answer;
    },
    { timeout: 150_000, interval: 100 },
  );
  const [{ url }] = answer.data.task_result.videos;
  expect(await factsOf(url)).toMatchObject({ width: 1920, height: 1080, duration: 5 });
  const { items } = await get("assets?query_type=AI_TOOLS&skip=0&limit=9");
  expect(items).toMatchObject([
    { name: "Film", status: "COMPLETE", extra: { source: "VALENTINE" } },
  ]);

  const blank = { ...film, prompt: "  " };
  expect((await client.ask("POST campaigns/tasks", blank, token)).status).toBe(400);
  expect(await get("campaigns/tasks/unknown?task_type=omni_video")).toMatchObject({
    task_status: "failed",
  });
});

test("each campaign has examples in three languages, with a picture and a film", async () => {
  const { spring_festival, valentine } = await get("campaigns/examples");
  expect([spring_festival.length, valentine.length]).toEqual([3, 4]);
  const [example] = spring_festival;
  const prompts = ["en", "zh", "pt-BR"].map((language) => example[`prompt_${language}`]);
  expect(new Set(prompts).size).toBe(3);
  expect((await factsOf(example.thumbnail_url_zh)).duration).toBe(0);
  expect((await factsOf(example["result_url_pt-BR"])).duration).toBe(5);
});
