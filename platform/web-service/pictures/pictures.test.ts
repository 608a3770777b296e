import { type Canvas, createCanvas, loadImage, Path2D } from "@napi-rs/canvas";
import { expect, test, vi } from "vitest";
import { makeMedia } from "#testing";
import { composeBackground, composeOnFigure } from "./compose.ts";
import { cutOut } from "./cut-out.ts";
import { wordsToWrite } from "./quotations.ts";
import { readPicture } from "./read-picture.ts";
import { writeText } from "./write-text.ts";

test("what is see-through in a background becomes white", () => {
  const empty = createCanvas(20, 20);
  const product = { picture: empty, box: { x: 0, y: 0, width: 20, height: 20 } };
  const picture = composeBackground(product, empty, { width: 100, height: 100 });
  expect([...picture.getContext("2d").getImageData(5, 5, 1, 1).data]).toEqual([255, 255, 255, 255]);
});

test.each([
  ["who is cut off below", "at the lower edge", { x: 0, y: 5, width: 20, height: 15 }],
  ["who has hair at the upper edge", "at the lower edge", { x: 3, y: 0, width: 17, height: 20 }],
  ["a cropped product", "on the ground", { x: 0, y: 0, width: 20, height: 20 }],
])("%s stands %s", (_, place, box) => {
  const ground = createCanvas(20, 20);
  const thing = createCanvas(20, 20);
  thing.getContext("2d").fillRect(0, 0, 20, 20);
  const picture = composeBackground({ picture: thing, box }, ground, { width: 99, height: 99 });
  const isBlackBelow = picture.getContext("2d").getImageData(50, 98, 1, 1).data[0] === 0;
  expect(isBlackBelow ? "at the lower edge" : "on the ground").toBe(place);
});

test.each([
  ["a whole figure", { x: 70, y: 10, width: 60, height: 180 }, 90],
  [
    "a figure that the picture cuts off at the waist",
    { x: 20, y: 20, width: 160, height: 180 },
    160,
  ],
])("%s wears a thing below its face", (_, figure, middle) => {
  const model = createCanvas(200, 200);
  const thing = createCanvas(20, 20);
  thing.getContext("2d").fillRect(0, 0, 20, 20);
  const box = { x: 0, y: 0, width: 20, height: 20 };
  const context = composeOnFigure({ picture: thing, box }, model, figure).getContext("2d");
  const isBlack = (y: number) => context.getImageData(100, y, 1, 1).data[0] === 0;
  expect([isBlack(middle), isBlack(figure.y + 0.25 * figure.height)]).toEqual([true, false]);
});

test.each([
  ["white", "#ffffff", 0],
  ["grey", "#bebebe", 0],
  ["brown", "#8c623e", 0],
  ["black", "#080808", 0],
  ["grey, unevenly lit", "#b8b8b8", 0.35],
])(
  "a plain %s ground goes entirely, with its shadows and inside of a ring",
  async (_, ground, light) => {
    const photo = createCanvas(400, 400);
    const ring = createCanvas(400, 400);
    const context = photo.getContext("2d");
    context.fillStyle = ground;
    context.fillRect(0, 0, 400, 400);
    const lamp = context.createRadialGradient(160, 150, 0, 160, 150, 260);
    lamp.addColorStop(0, `rgb(255 255 255 / ${light})`);
    lamp.addColorStop(1, "rgb(255 255 255 / 0)");
    context.fillStyle = lamp;
    context.fillRect(0, 0, 400, 400);
    context.filter = "blur(14px)";
    context.fillStyle = "rgb(0 0 0 / 0.3)";
    context.fillRect(60, 325, 260, 30);
    context.filter = "none";
    const ringContext = ring.getContext("2d");
    ringContext.strokeStyle = "#2a6fd0";
    ringContext.lineWidth = 20;
    ringContext.arc(200, 200, 100, 0, 2 * Math.PI);
    ringContext.stroke();
    context.drawImage(ring, 0, 0);

    // The ring itself has 12,500 pixels.
    expect(await countWrong(photo, ring)).toBeLessThan(3000);
  },
);

test.each([
  ["white as its ground, with a print", "#ffffff", "#202020"],
  ["a little whiter than its ground", "#fbfbfb", undefined],
])("a dial that is %s stays in its ring", async (_, colour, print) => {
  const photo = createCanvas(400, 400);
  const clock = createCanvas(400, 400);
  const context = clock.getContext("2d");
  context.fillStyle = colour;
  context.strokeStyle = "#202020";
  context.lineWidth = 20;
  context.arc(200, 200, 100, 0, 2 * Math.PI);
  context.fill();
  context.stroke();
  if (print) {
    context.fillStyle = print;
    context.fillRect(170, 190, 60, 20);
  }
  photo.getContext("2d").fillStyle = print ? colour : "#f5f5f5";
  photo.getContext("2d").fillRect(0, 0, 400, 400);
  photo.getContext("2d").drawImage(clock, 0, 0);
  expect(await countWrong(photo, clock)).toBeLessThan(1500);
});

test.each([
  [
    "the white sole of a shoe",
    "#f4f4f4",
    "M100 210h200v50h-200z",
    "#2a6fd0",
    "M100 150h200v60h-200z",
  ],
  [
    "the white front of a box",
    "#f9f9f9",
    "M110 100h140v200h-140z",
    "#dcdcde",
    "M250 100h40v200h-40z",
  ],
  [
    "the white tube around a label that stands at the lower edge",
    "#f4f4f4",
    "M130 60h140v340h-140z",
    "#2a6fd0",
    "M150 200h100v80h-100z",
  ],
  [
    "the white blouse that reaches three edges",
    "#f4f4f4",
    "M200 0l60 100l140 60l-140 60v140h-120v-140l-140 -60l140 -60z",
    "#202020",
    "M170 200h60v60h-60z",
  ],
])("%s before white stays", async (_, white, part, colour, rest) => {
  const photo = createCanvas(400, 400);
  const thing = createCanvas(400, 400);
  const context = thing.getContext("2d");
  context.fillStyle = white;
  context.fill(new Path2D(part));
  context.fillStyle = colour;
  context.fill(new Path2D(rest));
  photo.getContext("2d").fillStyle = "white";
  photo.getContext("2d").fillRect(0, 0, 400, 400);
  photo.getContext("2d").drawImage(thing, 0, 0);
  expect(await countWrong(photo, thing)).toBeLessThan(1000);
});

test.each([
  ["what is seen through its small handle", "white", 300],
  ["the floor that lies in the dark", "black", 2500],
])("with a cup before white goes %s", async (_, floor, most) => {
  const photo = createCanvas(400, 400);
  const cup = createCanvas(400, 400);
  const context = cup.getContext("2d");
  context.fillStyle = "#2a6fd0";
  context.strokeStyle = "#2a6fd0";
  context.fillRect(120, 90, 130, 150);
  context.lineWidth = 10;
  context.strokeRect(245, 130, 30, 35);
  const room = photo.getContext("2d");
  const light = room.createLinearGradient(0, 300, 0, 400);
  light.addColorStop(0, "white");
  light.addColorStop(1, floor);
  room.fillStyle = light;
  room.fillRect(0, 0, 400, 400);
  room.drawImage(cup, 0, 0);
  expect(await countWrong(photo, cup)).toBeLessThan(most);
});

test.each([
  ["a product on a table", "26 45% 28%", "M150 180h100v130h-100z"],
  ["a product on a table that is like its wall", "40 18% 74%", "M150 180h100v130h-100z"],
  ["a product that stands aside", "26 45% 28%", "M30 180h100v130h-100z"],
  ["a person cut off below", undefined, "M160 80h80v110q90 20 100 210h-280q10-190 100-210z"],
])("of %s nothing else is left, and nothing is missing", async (_, table, shape) => {
  const photo = createCanvas(400, 400);
  const context = photo.getContext("2d");
  // A rough wall, and the grain of wood below it.
  for (let y = 0; y < 400; y += 4) {
    for (let x = 0; x < 400; x += 4) {
      const isTable = table !== undefined && y >= 240;
      context.fillStyle = `hsl(${isTable ? table : "40 18% 62%"})`;
      context.fillRect(x, y, 4, 4);
      const light = ((isTable ? 0 : x * 13) + y * 7 + ((x * y) % 11)) % 16;
      context.fillStyle = `rgb(255 255 255 / ${light / 50})`;
      context.fillRect(x, y, 4, 4);
    }
  }
  const thing = createCanvas(400, 400);
  const thingContext = thing.getContext("2d");
  thingContext.fillStyle = "#c2305a";
  thingContext.fill(new Path2D(shape));
  context.drawImage(thing, 0, 0);
  expect(await countWrong(photo, thing)).toBeLessThan(800);
});

test("products that stand in a row all stay, with what is printed on them, and the window behind them goes", async () => {
  const photo = createCanvas(400, 400);
  const room = photo.getContext("2d");
  for (let y = 0; y < 400; y++) {
    const grain = 3 * Math.sin(y) + 2 * Math.sin(y / 7);
    room.fillStyle = y < 240 ? `hsl(205 24% ${58 + grain}%)` : `hsl(26 45% ${38 + grain}%)`;
    room.fillRect(0, y, 400, 1);
  }
  room.fillStyle = "#fffbe8";
  room.fillRect(130, 30, 120, 130);
  const things = createCanvas(400, 400);
  const context = things.getContext("2d");
  for (const [x, colour] of [
    [40, "#e8b01a"],
    [160, "#c2305a"],
    [280, "#e8b01a"],
  ] as const) {
    context.fillStyle = colour;
    context.fillRect(x, 200, 80, 110);
    context.fillStyle = "hsl(205 24% 58%)";
    context.fillRect(x + 28, 240, 24, 6);
  }
  room.drawImage(things, 0, 0);
  expect(await countWrong(photo, things)).toBeLessThan(700);
});

/** Head, hair and chest of somebody in the colours of rocks. */
function drawPerson(size: number): Canvas {
  const person = createCanvas(400, 400);
  const figure = person.getContext("2d");
  figure.translate(200, 195);
  figure.scale(size, size);
  for (const [colour, shape] of [
    ["#4a4036", "M-62 20q-10-100 62-100q72 0 62 100l8 60h-140z"],
    ["#6b5d4c", "M-40 90q40 25 80 0q90 20 100 230h-280q10-210 100-230z"],
    ["#d9a384", "M-20 50v55h40v-55q22-14 22-40a42 56 0 1 0-84 0q0 26 22 40z"],
    ["#2a1c14", "M-23 0a6 4 0 1 0 12 0a6 4 0 1 0-12 0zM11 0a6 4 0 1 0 12 0a6 4 0 1 0-12 0z"],
    ["#b05a50", "M-14 38a14 5 0 1 0 28 0a14 5 0 1 0-28 0z"],
  ] as const) {
    figure.fillStyle = colour;
    figure.fill(new Path2D(shape));
  }
  return person;
}

test.each([
  ["near", 0.62],
  ["farther off", 0.4],
])("somebody %s in the colours of the rocks behind stays whole", async (_, size) => {
  const photo = createCanvas(400, 400);
  const context = photo.getContext("2d");
  const sky = context.createLinearGradient(0, 0, 0, 200);
  sky.addColorStop(0, "#5a93cc");
  sky.addColorStop(1, "#dfe9ee");
  context.fillStyle = sky;
  context.fillRect(0, 0, 400, 200);
  for (let y = 200; y < 400; y += 3) {
    for (let x = 0; x < 400; x += 10) {
      context.fillStyle = `hsl(${200 + ((x * y) % 13)} 45% ${28 + ((x * 7 + y * 13) % 17)}%)`;
      context.fillRect(x, y, 10, 3);
    }
  }
  context.fillStyle = "#4a4036";
  context.fill(new Path2D("M0 230l60-60 50 40 30 90-140 20z"));
  context.fillStyle = "#6b5d4c";
  context.fill(new Path2D("M400 210l-70-30-40 60 20 60 90 10z"));

  const person = drawPerson(size);
  context.drawImage(person, 0, 0);
  expect(await countWrong(photo, person)).toBeLessThan(2000);
});

test("the railing beside somebody before a plain sky goes", async () => {
  const photo = createCanvas(400, 400);
  const context = photo.getContext("2d");
  context.fillStyle = "#e4ebf0";
  context.fillRect(0, 0, 400, 400);
  context.fillStyle = "#7a6a58";
  context.fillRect(0, 330, 400, 12);
  const person = drawPerson(0.62);
  context.drawImage(person, 0, 0);
  expect(await countWrong(photo, person)).toBeLessThan(2000);
});

test.each([
  [1, 1],
  [300, 200],
])(
  "a picture of %i by %i pixels in which nothing stands out stays whole",
  async (width, height) => {
    const plain = createCanvas(width, height);
    plain.getContext("2d").fillRect(0, 0, width, height);
    // A speck.
    plain.getContext("2d").fillStyle = "white";
    plain.getContext("2d").fillRect(150, 100, 4, 4);
    const { picture, box } = await cutOut(plain, new AbortController().signal);
    expect(box).toEqual({ x: 0, y: 0, width, height });
    expect(picture.getContext("2d").getImageData(0, 0, 1, 1).data[3]).toBe(255);
  },
);

/** How many pixels of a photo are cut otherwise than around the thing, which is drawn alone. */
async function countWrong(photo: Canvas, thing: Canvas): Promise<number> {
  const compressed = await loadImage(await photo.encode("jpeg", 80));
  const { picture } = await cutOut(compressed, new AbortController().signal);
  const [cut, whole] = [picture, thing].map((canvas) => {
    const { data } = canvas.getContext("2d").getImageData(0, 0, canvas.width, canvas.height);
    return data.filter((_, index) => index % 4 === 3).map((opacity) => Number(opacity > 127));
  });
  return cut.filter((isSeen, at) => isSeen !== whole[at]).length;
}

test.each([
  ['A billboard says: "Anna, be mine"', "Anna, be mine"],
  ["屏幕上写着：“春节快乐！”", "春节快乐！"],
  ["Auf dem Schild steht „Alles Gute“, darunter «Für dich»", "Alles Gute\nFür dich"],
  ["看板に「ありがとう」", "ありがとう"],
  ['A 24" screen with "It\'s late"', "It's late"],
  ["It's my dog's day", "It's my dog's day"],
  ["A poster with 'It's fresh!' on it, isn't it?", "It's fresh!"],
  ["The shop’s sign says ‘Open’", "Open"],
  ["The '90s, a kids' party", "The '90s, a kids' party"],
])("of the prompt %j only what it quotes is written", (prompt, written) => {
  expect(wordsToWrite(prompt)).toBe(written);
});

test("a strip of a picture can be read", async () => {
  const strip = ["-f", "lavfi", "-i", "color=red:s=2x30000", "-frames:v", "1", "-f", "image2pipe"];
  const path = await makeMedia("strip", [...strip, "-c:v", "png"]);
  const { signal } = new AbortController();
  expect(await readPicture(path, signal)).toMatchObject({ width: 1, height: 4096 });
});

test("a full stop stands left of a Hebrew text", () => {
  const context = createCanvas(400, 100).getContext("2d");
  writeText(context, "ש...", { x: 0, y: 0, width: 400, height: 100 }, "center");
  const inkFrom = (x: number) =>
    context.getImageData(x, 0, 200, 100).data.reduce((sum, value) => sum + value, 0);
  expect(inkFrom(200)).toBeGreaterThan(2 * inkFrom(0));
});

test("a long text without blanks fills its box, and is fitted in few steps", () => {
  const context = createCanvas(400, 300).getContext("2d");
  const measure = vi.spyOn(context, "measureText");
  const write = vi.spyOn(context, "fillText");
  for (const text of ["落霞与孤鹜齐飞".repeat(400), "abcdefghij".repeat(400)]) {
    write.mockClear();
    writeText(context, text, { x: 0, y: 0, width: 400, height: 300 }, "center");
    expect(write.mock.calls.length).toBeGreaterThan(15);
    expect(write.mock.lastCall?.[0]).toMatch(/…$/);
  }
  expect(measure.mock.calls.length).toBeLessThan(1000);
});
