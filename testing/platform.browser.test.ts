import { expect, test } from "vitest";

test("the browser offers what the application builds on", () => {
  expect(crossOriginIsolated).toBe(true);
  expect(MediaSource.isTypeSupported('video/mp4; codecs="avc1.4d4015,mp4a.40.2"')).toBe(true);
  expect(document.createElement("canvas").getContext("webgl2")).not.toBeNull();
});
