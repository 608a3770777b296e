import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Q18nUtils } from "./catalogue.ts";
import { setLogger } from "./diagnostics.ts";
import { entryHash, type TextPack } from "./messages.ts";

const pack: TextPack = {
  timestamp: 5,
  config: { supportHMR: true },
  language: ["en", "zh"],
  textList: [
    { key: "q_0000001", hash: entryHash("Cancel"), text: ["Cancel", "取消"] },
    { key: "q_0000002", hash: entryHash("Old words"), text: ["New words", ""] },
    { key: "q_0000003", hash: entryHash("Only here"), text: ["", ""] },
    { key: "q_0000004", hash: entryHash("Open", "adjective"), text: ["Open", "开着"] },
    { key: "hero.title", hash: entryHash("Hero"), text: ["Hero", "英雄"] },
    {
      key: "q_0000005",
      hash: entryHash("up to {max} images"),
      text: ["up to {max} images", "最多 {max} 张图片"],
    },
  ],
};

const reports: string[] = [];
const warn = vi.spyOn(console, "warn");

beforeEach(() => {
  reports.length = 0;
  warn.mockReset().mockImplementation(() => {});
  setLogger({
    sepDimension: ({ value }) => `${value.name} ${value.text ?? ""}`.trim(),
    reportData: (data) => reports.push(String(data)),
  });
});
afterEach(() => setLogger(undefined));

test("finds a text by source, key, hash and description, in the current locale first", () => {
  const q18n = new Q18nUtils({ locale: "zh", messages: pack });
  expect(q18n.getText("Cancel")).toBe("取消");
  expect(q18n.getText({ id: "q_0000001" })).toBe("取消");
  expect(q18n.getText("hero.title")).toBe("英雄");
  expect(q18n.getText("Cancel", { locale: "en" })).toBe("Cancel");
  expect(q18n.getText({ text: "Open", desc: "adjective" })).toBe("开着");
  expect(q18n.getText("Open")).toBe("Open");
  expect(q18n.getText()).toBe("");
  // Names from the service go through the catalogue too.
  expect(q18n.getText("constructor")).toBe("constructor");
  expect(q18n.getText("Cancel", { locale: "__proto__" })).toBe("Cancel");
});

test("reports a fallback and a missing text once, and warns at every lookup", () => {
  const q18n = new Q18nUtils({ locale: "zh", messages: pack });
  reports.length = 0;
  for (let render = 0; render < 2; render++) {
    expect(q18n.getText("Old words")).toBe("New words");
    expect(q18n.getText("Only here")).toBe("Only here");
  }
  expect(reports).toEqual(["[q18n]-文案兜底 Old words", "[q18n]-文案缺失 Only here"]);
  expect(warn).toHaveBeenCalledTimes(2);

  q18n.ignoreMissing = true;
  expect(q18n.getText("Nowhere {n}", { params: { n: 1 } })).toBe("Nowhere 1");
  expect(warn).toHaveBeenCalledTimes(2);
});

test.each([
  ["up to {max} images", { max: 9 }, "最多 9 张图片"],
  ["up to {max} images", undefined, "最多 {max} 张图片"],
  [`\${n} {n}$ {n} {m}`, { n: "$&$1" }, "$&$1 $&$1 $&$1 {m}"],
])("fills the parameters of %j", (text, params, shown) => {
  const q18n = new Q18nUtils({ locale: "zh", messages: pack, ignoreMissing: true });
  expect(q18n.getText({ text, params })).toBe(shown);
});

test("post-formats found texts only", () => {
  const formatter = [
    { interpolate: (text: string) => text.toUpperCase() },
    { name: "empty", interpolate: () => undefined },
    { interpolate: (text: string) => `${text}!` },
  ];
  const q18n = new Q18nUtils({ locale: "en", messages: pack, formatter });
  expect(q18n.getText("Cancel")).toBe("!");
  expect(warn).toHaveBeenCalledWith(expect.stringContaining("[q18n formatter warning]: empty"));
  expect(q18n.getText("Nowhere")).toBe("Nowhere");
});

test("lays later packs over earlier ones and announces the new table", () => {
  const later: TextPack = {
    timestamp: 9,
    language: ["zh"],
    textList: [{ key: "q_0000001", hash: entryHash("Cancel"), text: ["放弃"] }],
  };
  const changed = vi.fn();
  const events = { MESSAGES_CHANGED: changed };
  const q18n = new Q18nUtils({ locale: "zh", messages: pack, events });
  const before = q18n.messages;
  q18n.addMessages(later);
  expect(q18n.getText("Cancel")).toBe("放弃");
  expect(q18n.getText("Cancel", { locale: "en" })).toBe("Cancel");
  expect(q18n.getText("hero.title")).toBe("英雄");
  expect(before.get("zh")?.get("q_0000001")).toBe("取消");
  expect(changed).toHaveBeenCalledExactlyOnceWith(q18n.messages);
  expect(q18n.messagesMeta).toEqual({ timestamp: 5, config: { supportHMR: true } });
  expect(new Q18nUtils({ locale: "zh", messages: [pack, later] }).getText("Cancel")).toBe("放弃");
});

test("tells right-to-left locales and turns the watcher with them", () => {
  const watcher = { on: vi.fn(), off: vi.fn() };
  const q18n = new Q18nUtils({ locale: "en", rtl: { codes: ["he"], watcher } });
  expect(watcher.off).toHaveBeenCalledOnce();
  const answers = ["pa", "pa-PK", "he", "en"].map((code) => {
    q18n.changeLocale(code);
    return q18n.isRtl;
  });
  expect(answers).toEqual([true, false, true, false]);
  expect(watcher.on).toHaveBeenCalledTimes(2);
});

test("applies plugins once and tells them apart by key", () => {
  const first = { key: "same", apply: vi.fn() };
  const second = { key: "same", apply: vi.fn() };
  const q18n = new Q18nUtils({ plugins: [first, second, { name: "nameless" }] });
  expect(first.apply).toHaveBeenCalledExactlyOnceWith(q18n);
  expect(q18n.plugins.same).toBe(second);
  expect(q18n.genCommonParams()).toEqual({
    pulgins: [{ name: undefined }, { name: undefined }, { name: "nameless" }],
    hasHotupdate: false,
  });
});
