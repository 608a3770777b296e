import { expect, test } from "vitest";
import { useTranslation } from "./use-translation.ts";

test("refuses to show texts before there is a catalogue", () => {
  expect(useTranslation).toThrow("请先使用 setQ18n 方法设置 q18n 实例");
});
