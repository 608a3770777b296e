import { createCanvas, type Image, loadImage } from "@napi-rs/canvas";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { AiToolsTaskProgress, AiToolsTaskRequest } from "#app/contract";
import { TestClient } from "../test-client.ts";

const client = new TestClient();
let token: string;
/** Storage keys. */
let product: string;
let model: string;
beforeAll(async () => {
  await client.start();
  token = await client.signUp("ada@example.com");
  product = await store("product.png", 500, 400, "#eeeeee", ["#cc1111", 200, 120, 100, 160]);
  model = await store("model.png", 800, 600, "#99bbdd", ["#332211", 300, 60, 200, 540]);
});
afterAll(() => client.end());

/** Stores a picture of a plain ground with boxes on it, and answers its key. */
async function store(
  name: string,
  width: number,
  height: number,
  ground: string,
  ...boxes: [colour: string, x: number, y: number, width: number, height: number][]
): Promise<string> {
  const canvas = createCanvas(width, height);
  const context = canvas.getContext("2d");
  context.fillStyle = ground;
  context.fillRect(0, 0, width, height);
  for (const [colour, ...box] of boxes) {
    context.fillStyle = colour;
    context.fillRect(...box);
  }
  return (await client.store(name, await canvas.encode("png"), token)).key;
}

async function run(task: AiToolsTaskRequest) {
  const { status, data } = await client.ask("POST ai-tools/tasks", task, token);
  expect(status).toBe(200);
  const progress: AiToolsTaskProgress = await vi.waitFor(
    async () => {
      const { data: progress } = await client.ask(
        `GET ai-tools/tasks/${data.task_id}`,
        undefined,
        token,
      );
      expect(progress.status).toMatch(/COMPLETE|ERROR/);
      return progress;
    },
    { timeout: 150_000, interval: 100 },
  );
  const items = progress.resource?.resource_items ?? [];
  return { ...progress, items };
}

async function load(address = ""): Promise<Image> {
  return loadImage(Buffer.from(await (await fetch(address)).arrayBuffer()));
}

/** Which of the points show the product's red. */
function redAt(picture: Image, ...points: [x: number, y: number][]): boolean[] {
  const canvas = createCanvas(picture.width, picture.height);
  const context = canvas.getContext("2d");
  context.drawImage(picture, 0, 0);
  return points.map(([x, y]) => {
    const [red = 0, green = 0, , opacity] = context.getImageData(x, y, 1, 1).data;
    return opacity === 255 && red > 150 && green < 60;
  });
}

const title = "Task";

test("an object is cut out at the picture's own size, in three sizes", async () => {
  const { items, format } = await run({
    title,
    lumora_tool_type: "image_matting",
    params: { image: product },
  });
  const [{ image_url_small, image_url_medium, image_url_big } = {}] = items;
  expect(format).toBe("png");
  const big = await load(image_url_big);
  expect([big.width, big.height]).toEqual([500, 400]);
  expect((await load(image_url_medium)).width).toBe(500);
  expect((await load(image_url_small)).height).toBe(320);
  const context = createCanvas(500, 400).getContext("2d");
  context.drawImage(big, 0, 0);
  const opacityAt = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[3];
  expect([opacityAt(250, 200), opacityAt(20, 20), opacityAt(180, 200)]).toEqual([255, 0, 0]);

  // Nothing can stand out here.
  const image = await store("dot.png", 2, 2, "#cc1111");
  const dot = await run({ title, lumora_tool_type: "image_matting", params: { image } });
  expect(dot.status).toBe("COMPLETE");
});

test("a product stands on the chosen background, in the chosen ratio", async () => {
  const { items } = await run({
    title,
    lumora_tool_type: "replace_background",
    params: { product_image: product, background_image: model, product_ratio: "16:9" },
  });
  const picture = await load(items[0]?.image_url_big);
  expect([picture.width, picture.height]).toEqual([1920, 1080]);
  expect(redAt(picture, [960, 700], [300, 700])).toEqual([true, false]);
});

test("a product is worn where the mask is white", async () => {
  const mask = await store(
    "mask.png",
    800,
    600,
    "#000000",
    ["#ffffff", 100, 100, 80, 100],
    ["#ffffff", 600, 400, 80, 100],
  );
  const params = { product_image: product, model_image: model };
  const masked = await run({
    title,
    lumora_tool_type: "jewelry_model",
    params: { ...params, mask_image: mask },
  });
  const picture = await load(masked.items[0]?.image_url_big);
  expect([picture.width, picture.height]).toEqual([800, 600]);
  const places: [number, number][] = [
    [140, 150],
    [640, 450],
    [400, 300],
  ];
  expect(redAt(picture, ...places)).toEqual([true, true, false]);

  const worn = await run({
    title,
    lumora_tool_type: "bag_model",
    params: { ...params, product_ratio: "1:1" },
  });
  const [big] = await Promise.all([load(worn.items[0]?.image_url_big)]);
  expect([big.width, big.height]).toEqual([1600, 1600]);
  expect(redAt(big, [800, 800], [200, 800])).toEqual([true, false]);
});

test("each picture to a prompt is another one, and so is that to another prompt", async () => {
  const params = { product_ratio: "9:16", batch_cnt: "3", image1: product } as const;
  const paint = async (prompt: string) => {
    const { items } = await run({
      title,
      lumora_tool_type: "flux2_ai_image",
      params: { ...params, prompt },
    });
    return Promise.all(
      items.map(async ({ image_url_big }) => {
        const bytes = await (await fetch(image_url_big)).arrayBuffer();
        return Buffer.from(bytes).toString("base64");
      }),
    );
  };
  const pictures = [...(await paint("Summer sale")), ...(await paint("冬季特卖"))];
  expect(new Set(pictures).size).toBe(6);
  const { width, height } = await loadImage(Buffer.from(pictures[0] ?? "", "base64"));
  expect([width, height]).toEqual([1080, 1920]);
});

test("a picture that isn't there or can't be read fails its task; a half form is refused", async () => {
  const broken = (await client.store("broken.png", Buffer.from("no picture"), token)).key;
  const stranger = await client.signUp("eve@example.com");
  const foreign = (await client.store("own.png", Buffer.from("secret"), stranger)).key;
  for (const image of [broken, foreign, "/etc/passwd"]) {
    const { status, error_code } = await run({
      title,
      lumora_tool_type: "image_matting",
      params: { image },
    });
    expect([status, error_code]).toEqual(["ERROR", 1]);
  }
  const half = { title, lumora_tool_type: "replace_background", params: { product_image: "1" } };
  expect((await client.ask("POST ai-tools/tasks", half, token)).status).toBe(400);
});

test("samples are there, and a task made of them succeeds", async () => {
  const { data } = await client.ask("GET ai-tools/resources", undefined, token);
  const [earrings] = data.sample_try_on;
  const result = await load(earrings.result_url);
  expect(result.width / result.height).toBeCloseTo(0.8, 1);
  const { product_image, model_image, mask_image, id } = earrings;
  const { status } = await run({
    example_id: id,
    title,
    lumora_tool_type: "jewelry_model",
    params: { product_image, model_image, mask_image },
  });
  expect(status).toBe("COMPLETE");
});
