import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { ConfigProcessor } from "./config-processor.ts";

const { processConfig } = ConfigProcessor;

test("the caller's settings replace the defaults, which depend on the source", () => {
  expect(processConfig({})).toMatchObject({ maxRetry: 3, videoFrameBufferSize: 512 * 2 ** 20 });
  expect(processConfig({ box: "hls", isLive: true })).toMatchObject({
    maxRetry: 1,
    videoFrameBufferSize: 100 * 2 ** 20,
  });
  expect(processConfig({ box: "hls_ts", maxRetry: 5 }).maxRetry).toBe(5);
  expect(processConfig({ startPlayBufferSec: 9 }).startPlayBufferSec).toBe(5);
  expect(processConfig({ startPlayBufferSec: -2 }).startPlayBufferSec).toBe(0);
});

test("objects of the caller's own stay the same ones, even where they refer to themselves", () => {
  const src = new File([], "film.mp4");
  const logger = Object.assign(Object.create(DefaultLogger), { self: {} });
  logger.self = logger;
  const preprocessUrl = { stream: (url: string) => url };
  const config = processConfig({ src, logger, preprocessUrl });
  expect(config.src).toBe(src);
  expect(config.logger).toBe(logger);
  expect(config.preprocessUrl).toBe(preprocessUrl);
});

test("of the rules for catching up, those that can't hold go, and the fastest comes first", () => {
  const rules = [
    { rate: 1.2, lower: 5, upper: 9 },
    { rate: 0, lower: 1, upper: 2 },
    { rate: 1.5, lower: 10, upper: 20 },
    { rate: 1.1, lower: 3, upper: 3 },
  ];
  const rulesFor = (rule: typeof rules) =>
    processConfig({ autoPlaybackRateConf: { startDelay: 0, interval: 1, rule } })
      .autoPlaybackRateConf?.rule;
  expect(rulesFor(rules)).toEqual([rules[2], rules[0]]);
  expect(rulesFor(rules.slice(0, 2))).toEqual(rules.slice(0, 2));
});
