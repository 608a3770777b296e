import { expect, test } from "vitest";
import { scriptConfigSchema } from "./script-config-schema.ts";

const valid = {
  assets: [{ duration: 30 }],
  subject: "s".repeat(100),
  details: "d".repeat(3000),
  scriptStyle: "1",
  aspectRatio: "9:16",
  videoLength: "30",
  language: "auto",
  aiPackaging: true,
};
const videos = (count: number, duration: number) =>
  Array.from({ length: count }, () => ({ duration }));

test.each([
  [{}, undefined],
  [{ assets: [{}, {}, { duration: 1 }] }, undefined],
  [{ assets: videos(2, 10) }, /^To ensure the quality/],
  [{ assets: [] }, /^To ensure the quality/],
  [{ assets: videos(2, 400) }, /exceeds the maximum limit/],
  [{ assets: videos(9, 1) }, /exceeds the maximum limit/],
  [{ subject: "s".repeat(101) }, /^Subject must be less/],
  [{ subject: "" }, "Subject is required"],
  [{ details: "d".repeat(3001) }, /^Details must be less/],
  [{ aspectRatio: "4:3" }, /select/],
])("a form with %j says %s", (change, message) => {
  const { error } = scriptConfigSchema.safeParse({ ...valid, ...change });
  const messages = error?.issues.map(({ message }) => message);
  expect(messages).toEqual(message && [expect.stringMatching(message)]);
});
