import { expect, test } from "vitest";
import { voiceOf } from "./language.ts";

test.each([
  ["你好，世界。", "en", "zh"],
  ["Buy 小米 now!", "en", "en"],
  ["12345", "fr", "fr"],
  ["只要 180 元。", "en", "zh"],
  ["Всего 20 евро.", "en", "ru"],
  ["小型扇風機", "ja", "ja"],
])("%j in a script of the language %j is read by the voice %j", (sentence, language, voice) => {
  expect(voiceOf(sentence, language)).toBe(voice);
});
