import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Q18nUtils } from "./catalogue.ts";
import { entryHash, type TextPack } from "./messages.ts";
import { DESCRIPTOR_GLOBAL, HotUpdate, type UpdaterOptions } from "./updater.ts";

const folder = "https://static.test/texts/77/12/";
const stampKey = "language-77";

function pack(timestamp: number, cancel: string): TextPack {
  return {
    timestamp,
    language: ["zh"],
    textList: [{ key: "q_0000001", hash: entryHash("Cancel"), text: [cancel] }],
  };
}

const answers: (() => Response)[] = [];
const asked = () => vi.mocked(fetch).mock.calls.map(([address]) => String(address));

function start(options: UpdaterOptions = {}, messages = pack(5, "取消")) {
  const updater = new HotUpdate(options);
  const q18n = new Q18nUtils({ locale: "zh", messages, plugins: [updater] });
  return { updater, q18n };
}

beforeEach(() => {
  for (const method of ["log", "warn", "error"] as const)
    vi.spyOn(console, method).mockImplementation(() => {});
  answers.length = 0;
  vi.spyOn(window, "fetch").mockImplementation(async () => {
    const answer = answers.shift();
    if (!answer) return new Response("", { status: 404 });
    return answer();
  });
  Reflect.set(window, DESCRIPTOR_GLOBAL, { prefix: folder, exists: true });
});

afterEach(() => {
  localStorage.clear();
  Reflect.deleteProperty(window, DESCRIPTOR_GLOBAL);
});

test("asks for the locale's pack under a stamp of an hour, and without one after a switch", () => {
  localStorage.setItem(stampKey, JSON.stringify({ other: 1 }));
  start().q18n.changeLocale("pt-BR");
  const stamp = JSON.parse(localStorage.getItem(stampKey) ?? "{}")["12"];
  expect(Date.now() - stamp).toBeLessThan(10_000);
  expect(asked()).toEqual([`${folder}zh.json?t=${stamp}`, `${folder}pt-BR.json`]);

  const earlier = Date.now() - 3_500_000;
  localStorage.setItem(stampKey, JSON.stringify({ 12: earlier }));
  start();
  expect(asked()[2]).toBe(`${folder}zh.json?t=${earlier}`);
  localStorage.setItem(stampKey, JSON.stringify({ 12: earlier - 200_000 }));
  start();
  expect(asked()[3]).not.toContain(String(earlier - 200_000));
});

test("merges a newer pack only, and a broken stamp record is no hindrance", async () => {
  localStorage.setItem(stampKey, "{broken");
  answers.push(() => Response.json(pack(6, "放弃")));
  const { q18n } = start();
  await expect.poll(() => q18n.getText("Cancel")).toBe("放弃");

  answers.push(() => Response.json(pack(5, "再次")));
  const onTimestamp = vi.fn();
  const second = start({ events: { CDN_TIMESTAMP: onTimestamp } });
  await expect.poll(() => second.updater.remoteMessages).toBeDefined();
  expect(second.q18n.getText("Cancel")).toBe("取消");
  expect(onTimestamp).toHaveBeenCalledWith(
    expect.objectContaining({ timestamp: 5, localeTimestamp: 5, isNew: true, locale: "zh" }),
  );
});

test("goes to the next host after a failure, but not for a pack that doesn't exist", async () => {
  answers.push(
    () => new Response("", { status: 500 }),
    () => {
      throw new TypeError("offline");
    },
    () => Response.json(pack(6, "放弃")),
  );
  const events = { CDN_REQUEST_ERROR: vi.fn(), NETWORK_ERROR: vi.fn() };
  const fallbackCdnDomains = ["b.test", "c.test:81", "d.test"];
  const { q18n } = start({ fallbackCdnDomains, events });
  await expect.poll(() => q18n.getText("Cancel")).toBe("放弃");
  expect(asked().map((address) => new URL(address).host)).toEqual([
    "static.test",
    "b.test",
    "c.test:81",
  ]);
  expect(events.CDN_REQUEST_ERROR).toHaveBeenCalledWith(expect.objectContaining({ status: 500 }));
  expect(events.NETWORK_ERROR).toHaveBeenCalledWith(
    expect.objectContaining({ err_msg: "offline" }),
  );

  for (const last of [new Response("", { status: 404 }), Response.json({ textList: "none" })]) {
    vi.mocked(fetch).mockClear();
    answers.push(() => last);
    const { updater } = start({ fallbackCdnDomains });
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(asked()).toHaveLength(1);
    expect(updater.remoteMessages).toBeUndefined();
  }
});

test("keeps a pack for the next start, where it lies over the built-in texts", async () => {
  answers.push(() => Response.json(pack(6, "放弃")));
  const options = { localStorageKey: "texts" };
  const { updater } = start(options);
  await expect.poll(() => updater.remoteMessages).toBeDefined();

  const { q18n } = start(options, pack(9, "取消"));
  expect(q18n.getText("Cancel")).toBe("取消");
  await expect.poll(() => q18n.hasHotupdate).toBe(true);
  expect(q18n.getText("Cancel")).toBe("放弃");

  localStorage.setItem("texts", "{broken");
  const broken = start(options);
  await expect.poll(() => broken.q18n.hasHotupdate).toBe(true);
  expect(broken.q18n.getText("Cancel")).toBe("取消");
});

test("hands packs to a handler of the host, and asks nothing without a descriptor", async () => {
  answers.push(() => Response.json(pack(6, "放弃")));
  const customHandler = vi.fn();
  const { q18n } = start({ customHandler, localStorageKey: "texts" });
  await expect.poll(() => customHandler).toHaveBeenCalledWith(pack(6, "放弃"));
  expect(q18n.getText("Cancel")).toBe("取消");
  expect(localStorage.getItem("texts")).toBeNull();

  Reflect.deleteProperty(window, DESCRIPTOR_GLOBAL);
  vi.mocked(fetch).mockClear();
  const events = { NO_MATCHED_CDN: vi.fn() };
  start({ events }).q18n.changeLocale("en");
  expect(events.NO_MATCHED_CDN).toHaveBeenCalledTimes(2);
  expect(fetch).not.toHaveBeenCalled();
});
