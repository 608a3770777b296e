import { afterEach, beforeEach, expect, type MockInstance, test, vi } from "vitest";
import { getDefaultLocale, getLocale, LOCALE_TAG, setLocale } from "./locale.ts";

let language: MockInstance<() => string>;

beforeEach(() => {
  language = vi.spyOn(navigator, "language", "get");
});

afterEach(() => {
  // biome-ignore lint/suspicious/noDocumentCookie: as the page writes it.
  document.cookie = `${LOCALE_TAG}=; path=/; max-age=0`;
});

test.each([
  ["pt-PT", "pt-BR"],
  ["PT-pt", "en"],
  ["zh-HK", "zh-TW"],
  ["zh-hk", "zh"],
  ["fil-PH", "en-PH"],
  ["fil", "en"],
  ["de-DE", "en"],
  ["sd", "sd"],
])("a catalogue asked for %s speaks %s", (asked, answer) => {
  expect(getDefaultLocale(asked)).toBe(answer);
  language.mockReturnValue(asked);
  expect(getDefaultLocale()).toBe(answer);
});

test.each([
  ["en-GB", "en"],
  ["zh-TW", "zh"],
  ["pt-PT", "pt-PT"],
  ["", "en"],
])("without a choice, a browser in %j shows %s", (browser, answer) => {
  language.mockReturnValue(browser);
  expect(getLocale()).toBe(answer);
});

test("the choice wins over the browser and lasts a year", () => {
  language.mockReturnValue("en-GB");
  const written = vi.spyOn(document, "cookie", "set");
  setLocale("pt-BR");
  expect(getLocale()).toBe("pt-BR");
  const [, expires = ""] = /expires=([^;]+)/.exec(String(written.mock.lastCall)) ?? [];
  const days = (Date.parse(expires) - Date.now()) / 86_400_000;
  expect(Math.round(days)).toBeOneOf([365, 366]);

  setLocale("");
  expect(getLocale()).toBe("en");
});

test("two cookies of the name are no choice", () => {
  language.mockReturnValue("zh-CN");
  const cookies = vi.spyOn(document, "cookie", "get");
  cookies.mockReturnValue(`a=b; ${LOCALE_TAG}=en; ${LOCALE_TAG}=pt-BR`);
  expect(getLocale()).toBe("zh");
});
