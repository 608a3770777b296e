import { expect, test } from "vitest";
import { Level } from "./level.ts";
import { chooseMobileDefault } from "./mobile-default.ts";

const levels = [540, 720, 1080].map((height) =>
  Object.assign(new Level(""), { height, width: (height * 16) / 9, vCodecType: "hevc" }),
);
const phone = { mobile: true, platformVersion: "" };
const screen = { width: 390, height: 844, pixelRatio: 3 };

test.each([
  ["an old Android", { ...phone, android: true as const, platformVersion: "9" }, screen, 1],
  ["a newer Android", { ...phone, android: true as const, platformVersion: "10" }, screen, 2],
  ["a newer iPhone", { ...phone, iphone: true as const }, screen, 2],
  [
    "an old iPhone",
    { ...phone, iphone: true as const },
    { width: 375, height: 667, pixelRatio: 2 },
    1,
  ],
  ["an iPad", phone, screen, undefined],
  ["a desktop", { ...phone, mobile: false }, screen, undefined],
])("%s starts with the level that suits it", (_, browser, screen, level) => {
  expect(chooseMobileDefault(levels, browser, screen)).toBe(level);
});
