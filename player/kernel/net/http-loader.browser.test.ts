import { afterEach, beforeAll, expect, test } from "vitest";
import { Logger } from "#logging";
import { concatBytes, HttpRangeType } from "#player/base";
import { mediaAddress, mediaRequests } from "#testing/browser";
import { KernelTimer } from "../time/kernel-timer.ts";
import type { Surroundings } from "./patience.ts";
import type { LoaderConfig, LoaderContext, LoaderStats, ResponseBody } from "./request.ts";

// The page has replaced its `fetch` before the loader is there, as monitoring scripts do.
const browserFetch = globalThis.fetch;
let replacement: typeof fetch | undefined;
globalThis.fetch = (input, init) => (replacement ?? browserFetch)(input, init);
const { HttpLoader } = await import("./http-loader.ts");

let film: Uint8Array;
beforeAll(async () => {
  film = new Uint8Array(await (await fetch(mediaAddress("film.mp4"))).arrayBuffer());
});

afterEach(() => {
  replacement = undefined;
});

interface Outcome {
  /** What was handed on in chunks, joined. */
  streamed: Uint8Array;
  body?: ResponseBody;
  stats: LoaderStats;
  /** The messages of all failures, and whether the last one ended the request. */
  errors: string[];
  isFailed: boolean;
  /** Bytes that had been handed on at each failure. */
  reached: number[];
  /** Milliseconds between a failure and the next attempt, of all of them. */
  waited: number;
}

const usual: LoaderConfig = {
  connectionTimeout: 10_000,
  transmissionTimeout: 10_000,
  maxRetry: 3,
  retryDelay: 10,
  breakpointContinuation: true,
};

/** `preferNative` false: the loader may not look for another `fetch`. */
function request(context: Partial<LoaderContext> & { url: string }, config = {}): Promise<Outcome> {
  const logger = new Logger();
  const loader = new HttpLoader(logger, new KernelTimer(logger));
  const chunks: Uint8Array[] = [];
  const errors: string[] = [];
  const reached: number[] = [];
  let [waited, failure] = [0, 0];
  return new Promise((resolve) => {
    const end = (stats: LoaderStats, isFailed: boolean, body?: ResponseBody) =>
      resolve({ streamed: concatBytes(chunks), body, stats, errors, isFailed, reached, waited });
    loader.load(
      { responseType: "arraybuffer", progress: true, preferNative: false, ...context },
      {
        onLoad: () => {
          if (errors.length > 0) waited += performance.now() - failure;
        },
        onProgress: (_context, chunk) => chunks.push(chunk),
        onEnd: (_context, body, stats) => end(stats, false, body),
        onError: (_context, stats) => {
          failure = performance.now();
          errors.push(stats.errMessage);
          reached.push(concatBytes(chunks).length);
          if (stats.fatal) end(stats, true);
        },
      },
      { ...usual, ...config },
    );
  });
}

test.concurrent("a part that breaks off twice goes on at the byte reached", async () => {
  const url = mediaAddress("film.mp4", { cut: 70_000, times: 2 });
  const part = await request({ url, rangeStart: 1000, rangeEnd: 200_000 });
  expect(part.errors).toHaveLength(2);
  expect(part.stats).toMatchObject({ retry: 2, contentTotalLength: film.length, code: 206 });
  expect(part.streamed).toEqual(film.slice(1000, 200_000));
  const asked = await mediaRequests(new URL(url).search);
  // A busy machine may not have read all that was sent before a break. After nothing new it begins anew.
  const [first = 0, second = 0] = part.reached;
  const starts = [0, first, second > first ? second : 0];
  expect(asked.map(({ range }) => range)).toEqual(
    starts.map((bytes) => `bytes=${1000 + bytes}-199999`),
  );
});

test.concurrent("a download without a range begins anew, and hands on nothing twice", async () => {
  const url = mediaAddress("film.mp4", { cut: 80_000, times: 1 });
  const { streamed, errors } = await request({ url });
  expect(errors).toEqual([expect.stringMatching(/^ReadError: .*\. status: 200$/)]);
  expect(streamed).toEqual(film);
});

test.concurrent("ranges in the query leave the rest of the address alone", async () => {
  const url = `${mediaAddress("film.mp4")}?sign=a%2fb&start=7`;
  const rangeType = HttpRangeType.QUERY_START_END;
  const { streamed } = await request({ url, rangeType, rangeStart: 10, rangeEnd: 20 });
  expect(streamed).toEqual(film.slice(10, 20));
  expect((await mediaRequests("a%2fb"))[0]?.query).toBe("sign=a%2fb&start=10&end=19");
});

test.concurrent("the whole file in answer to a later part is not taken for that part", async () => {
  const url = mediaAddress("film.mp4", { ignoreRanges: 1, times: 1 });
  const { streamed, errors } = await request({ url, rangeStart: 100, rangeEnd: 300 });
  expect(errors).toEqual(["Error: range error. bytes=100-299 statu code:200. status: 200"]);
  expect(streamed).toEqual(film.slice(100, 300));
});

test.concurrent.each([
  [{ status: 404 }, {}, "FetchError: res not ok. 404 Not Found. status: 404"],
  [{ delay: 3000 }, { connectionTimeout: 50 }, "Error: connectTimeout. status: 0"],
  [{ stall: 5000 }, { transmissionTimeout: 50 }, "Error: transTimeout. status: 200"],
])("%j is tried again, then told", async (faults, config, message) => {
  const url = mediaAddress("film.mp4", faults);
  const { errors, isFailed, stats } = await request({ url }, { maxRetry: 1, ...config });
  expect(errors).toEqual([message, message]);
  expect(isFailed).toBe(true);
  expect(stats).toMatchObject({ retry: 1, type: "fetch" });
});

test.concurrent("what a film needs is asked for after its counted tries, and at once when the browser is online", async () => {
  const url = `${mediaAddress("film.mp4", { cut: 80_000, times: 8 })}&run=${Math.random()}`;
  const patience: Surroundings = {
    spareSec: 60,
    isLive: false,
    refusedAtSec: 0,
    knownHosts: new Set<string>(),
    detourAfter: () => Number.POSITIVE_INFINITY,
  };
  const isOnline = setInterval(() => window.dispatchEvent(new Event("online")), 100);
  const { streamed, errors, waited } = await request({ url }, { maxRetry: 1, patience });
  clearInterval(isOnline);
  expect([errors.length, streamed.length]).toEqual([8, film.length]);
  // By itself it would have waited for half a minute.
  expect(waited).toBeLessThan(20_000);
});

test.concurrent.each([
  ["no answer", { delay: 3000 }, { connectionTimeout: 50 }, 0, 1],
  ["an answer that stops on the way", { stall: 5000 }, { connectionTimeout: 1000 }, 0, 1],
  [
    "a film in one file that stops on the way",
    { stall: 5000 },
    { connectionTimeout: 1000, isWholeFilm: true },
    0,
    2,
  ],
  ["no answer, while playback can wait", { delay: 3000 }, { connectionTimeout: 50 }, 60, 3],
])(
  "with %s a backup address has its turn after so many tries",
  async (_, faults, config, spareSec, tries) => {
    const patience: Surroundings = {
      spareSec,
      isLive: false,
      refusedAtSec: 0,
      knownHosts: new Set<string>(),
      detourAfter: () => 0,
    };
    const url = mediaAddress("film.mp4", faults);
    const { errors } = await request({ url }, { maxRetry: 2, patience, ...config });
    expect(errors).toHaveLength(tries);
  },
);

test.concurrent("a body that isn't streamed comes whole", async () => {
  const { body, streamed } = await request({ url: mediaAddress("film.mp4"), progress: false });
  expect(body instanceof ArrayBuffer && new Uint8Array(body)).toEqual(film);
  expect(streamed).toHaveLength(0);
  const text = await request({ url: mediaAddress("requests"), responseType: "text" });
  expect(text.body).toMatch(/^\[\{"/);
});

test.concurrent("nothing is called after the end of a loader, not even from its own callbacks", async ({
  expect,
}) => {
  const logger = new Logger();
  const calls: string[] = [];
  for (const name of ["onLoad", "onConnect", "onProgress", "onError", "abort"]) {
    const loader = new HttpLoader(logger, new KernelTimer(logger));
    const note = (callback: string) => () => {
      calls.push(`${name}: ${callback}`);
      if (callback === name) loader.destroy();
    };
    const faults = name === "onError" ? { status: 500 } : {};
    const callbacks = ["onLoad", "onConnect", "onProgress", "onEnd", "onError", "onAbort"] as const;
    const context: LoaderContext = {
      url: mediaAddress("film.mp4", faults),
      responseType: "arraybuffer",
      progress: true,
    };
    const notes = Object.fromEntries(callbacks.map((callback) => [callback, note(callback)]));
    loader.load(context, { onEnd: note("onEnd"), ...notes }, usual);
    if (name === "abort") loader.abort();
    const last = name === "abort" ? "onAbort" : name;
    await expect.poll(() => calls).toContain(`${name}: ${last}`);
    await new Promise((resolve) => setTimeout(resolve, 150));
  }
  expect(calls).toEqual([
    "onLoad: onLoad",
    "onConnect: onLoad",
    "onConnect: onConnect",
    "onProgress: onLoad",
    "onProgress: onConnect",
    "onProgress: onProgress",
    "onError: onLoad",
    "onError: onConnect",
    "onError: onError",
    "abort: onLoad",
    "abort: onAbort",
  ]);
});

/** Hands on so much of the body, and fails then. */
function breakAfter(count: number): typeof fetch {
  return async (input, init) => {
    const answer = await browserFetch(input, init);
    const body = new Uint8Array(await answer.arrayBuffer());
    let isFirst = true;
    const reader = {
      pull(controller: ReadableStreamDefaultController<Uint8Array>) {
        if (isFirst && count > 0) controller.enqueue(body.slice(0, count));
        else controller.error(new Error("broken by the page"));
        isFirst = false;
      },
    };
    const { status, headers } = answer;
    return new Response(new ReadableStream(reader, { highWaterMark: 0 }), { status, headers });
  };
}

test("where the page's own fetch gives nothing, the browser's is used", async () => {
  replacement = breakAfter(0);
  const context = { url: mediaAddress("film.mp4"), preferNative: undefined };
  const { streamed, errors } = await request(context);
  expect(errors).toHaveLength(1);
  expect(streamed).toEqual(film);
});

test("a replaced fetch that fails after the whole body has done its work, after half of it not", async () => {
  const context = { url: mediaAddress("film.mp4"), preferNative: undefined };
  replacement = breakAfter(film.length);
  expect(await request(context)).toMatchObject({ errors: [], streamed: film });
  replacement = breakAfter(film.length / 2);
  expect(await request(context, { maxRetry: 0 })).toMatchObject({ isFailed: true });
});
