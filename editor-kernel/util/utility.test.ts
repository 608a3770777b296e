import { afterEach, describe, expect, it, vi } from "vitest";
import { InternalEventEmitter } from "./emitter.ts";
import { logger } from "./log.ts";
import { Utility } from "./utility.ts";

describe("numbers and ranges", () => {
  it.each([
    [1, 1.0009, true],
    [1, 1.001, false],
    [1000, 1000.001, false],
    [-1, -1.0005, true],
  ])("%f and %f are equal: %s", (a, b, equal) => {
    expect(Utility.isNumberEqual(a, b)).toBe(equal);
  });

  it.each([
    [[0, 1], [1, 2], true],
    [[0, 1], [1.002, 2], false],
    [[3, 4], [0, 9], true],
    [[0, 0.0005], [0, 1], false],
    [[0, 1], [undefined, 1], false],
  ])("%j and %j overlap: %s", (a, b, overlap) => {
    const range = ([startTime, endTime]: (number | undefined)[]) => ({ startTime, endTime });
    expect(Utility.isTimeRangeOverlap(range(a), range(b))).toBe(overlap);
    expect(Utility.isTimeRangeOverlap(range(b), range(a))).toBe(overlap);
  });

  it("draws exact whole ids over the whole range", () => {
    const ids = Array.from({ length: 2000 }, Utility.generateRandomId);
    expect(ids.every(Number.isSafeInteger)).toBe(true);
    for (const isInQuarter of [
      (id: number) => id < -(2 ** 52),
      (id: number) => id < 0 && id > -(2 ** 52),
      (id: number) => id > 0 && id < 2 ** 52,
      (id: number) => id > 2 ** 52,
    ])
      expect(ids.filter(isInQuarter).length).toBeGreaterThan(300);
  });
});

describe("addresses", () => {
  it.each([
    ["https://host/a.png?size=72", true],
    ["https://host/a.mp4?cover=a.png", false],
    ["stickers/a.WEBP", true],
    ["frames/img_%04d.png", true],
    ["img_%04d", false],
    [".png", false],
    ["film.mp4", false],
    ["", false],
    [undefined, false],
  ])("%s is a still picture: %s", (address, single) => {
    expect(Utility.isSingleImage(address, true)).toBe(single);
  });

  it("tells playlists and web addresses by their parts", () => {
    expect(Utility.isHls("https://host/a.M3U8?x=1")).toBe(true);
    expect(Utility.isHls("https://host/a?b=c.m3u8")).toBe(false);
    expect(["http://a/b", "ftp://a/b", "a/b", ""].filter(Utility.isHttpUrl)).toEqual([
      "http://a/b",
    ]);
    expect(["img_%d.", "img_%d.mp4", "img_%3d.jpg"].filter(Utility.isSequenceFrame)).toEqual([
      "img_%3d.jpg",
    ]);
  });
});

it("calls listeners with the payload and their context, in order", () => {
  const emitter = new InternalEventEmitter();
  const heard: unknown[] = [];
  const context = { name: "service" };
  emitter.on(
    "playStart",
    function (this: typeof context, payload) {
      heard.push([this.name, payload]);
    },
    context,
  );
  emitter.once("playStart", () => heard.push("once"));
  const payload = { playbackOffset: 2 };
  expect([emitter.emit("playStart", payload), emitter.emit("playStart", payload)]).toEqual([
    true,
    true,
  ]);
  expect(heard).toEqual([["service", payload], "once", ["service", payload]]);
  expect(emitter.emit("playStop")).toBe(false);
});

describe("the kernel's logger", () => {
  afterEach(() => {
    logger.level = "none";
    vi.restoreAllMocks();
  });

  it("writes nothing until a level is set, then the lines up to that level", () => {
    const info = vi.spyOn(console, "info").mockImplementation(() => {});
    const debug = vi.spyOn(console, "debug").mockImplementation(() => {});
    logger.i("[Tag]", "lost");
    // As in the console of a running page.
    Reflect.get(globalThis, "vesk-editor-kernel").level = "i";
    logger.i("[Tag]", "a", 2);
    logger.d("[Tag]", "lost");
    expect(debug).not.toHaveBeenCalled();
    expect(info.mock.calls).toEqual([
      [
        expect.stringMatching(/^\d+:\d+:\d+\.\d{3}$/),
        "I|vesk-editor-kernel[1][main]::[Tag]",
        "a",
        2,
      ],
    ]);
  });
});
