import { afterEach, expect, it, vi } from "vitest";
import { type FetchObserver, FetchTaskManager } from "./downloads.ts";

afterEach(() => vi.unstubAllGlobals());

/** Answers by the address: a status, or a failure for "down". */
function stubFetch(answer: (url: string) => Promise<Response> | Response) {
  vi.stubGlobal(
    "fetch",
    vi.fn(async (url: string) => answer(url)),
  );
}

/** Downloads one file and gives what the observer heard. */
async function download(url: string, write = async () => {}) {
  const heard: unknown[] = [];
  await new Promise<void>((done) => {
    const observer: FetchObserver = {
      onNetworkStart: (id) => heard.push(["network", id]),
      onFSSaveStart: () => heard.push("save"),
      onSuccess: () => done(),
      onError: (_id, _url, _path, { category, code, subCode, message }) => {
        heard.push({ category, code, subCode, message: message.split("\n")[0] });
        done();
      },
    };
    new FetchTaskManager(write).queueTask(url, "a.ttf", observer);
  });
  return heard;
}

it("tells the observer of each step and of what failed", async () => {
  stubFetch((url) => {
    if (url === "down") throw new Error("no network");
    return new Response("font", { status: Number(url) });
  });
  expect(await download("200")).toEqual([["network", 1], "save"]);
  expect(await download("404")).toEqual([
    ["network", 1],
    { category: "network", code: 2000, subCode: 404, message: "fetch 404 failed" },
  ]);
  expect(await download("down")).toMatchObject([
    ["network", 1],
    { category: "network", code: 2000, message: "fetch down failed error: Error: no network" },
  ]);
  const full = async () => Promise.reject("disk full");
  expect(await download("200", full)).toEqual([
    ["network", 1],
    "save",
    { category: "fs", code: 1001, message: "write fs error path:a.ttf error: disk full" },
  ]);
});

it("runs five downloads at once and the next when one of them ends, even badly", async () => {
  const answers: ((answer: Response) => void)[] = [];
  stubFetch(() => new Promise((resolve) => answers.push(resolve)));
  const manager = new FetchTaskManager(async () => {});
  const faulty: FetchObserver = {
    onError: () => {
      throw new Error("fault of the observer");
    },
  };
  const ids = [1, 2, 3, 4, 5, 6, 7].map((n) => manager.queueTask(`${n}`, `${n}`, faulty));
  expect(ids).toEqual([1, 2, 3, 4, 5, 6, 7]);
  expect(answers).toHaveLength(5);
  answers[2]?.(new Response(null, { status: 500 }));
  await expect.poll(() => answers).toHaveLength(6);
  manager.setConcurrentTaskCount(6);
  expect(answers).toHaveLength(7);
});
