import { expect, test } from "vitest";
import { parseUserAgent } from "./user-agent.ts";

const webkit = "AppleWebKit/537.36 (KHTML, like Gecko)";

test.each([
  [
    `Mozilla/5.0 (X11; Linux x86_64) ${webkit} Chrome/120.0.6099.71 Safari/537.36`,
    { name: "chrome", webkit: true, linux: true, mobile: false, ios: false },
    { major: 120, minor: 0, build: 6099, string: "120.0.6099.71" },
  ],
  [
    `Mozilla/5.0 (Windows NT 10.0) ${webkit} Chrome/120.0.0.0 Safari/537.36 Edg/121.0`,
    { name: "msedge", msedge: true, windows: true },
    { major: 121 },
  ],
  [
    "Mozilla/5.0 (iPhone; CPU iPhone OS 17_2 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/16.4 Mobile/15E148 Safari/604.1",
    {
      name: "safari",
      webkit: true,
      iphone: true,
      ios: true,
      model: "iphone",
      platformVersion: "17",
    },
    { major: 16, string: "605.1.15" },
  ],
  [
    `Mozilla/5.0 (Linux; Android 13; SM-G991B Build/TP1A) ${webkit} Version/4.0 Chrome/99.0 XWEB/5 Mobile`,
    {
      name: "chrome",
      android: true,
      mobile: true,
      xweb: true,
      model: "sm-g991b",
      platformVersion: "13",
    },
    { major: 99 },
  ],
  [
    "Mozilla/5.0 (Windows NT 6.1; Trident/7.0; rv:11.0) like Gecko",
    { name: "msie", msie: true },
    { major: 11 },
  ],
  [
    "Mozilla/5.0 (Macintosh; Intel Mac OS X 10.15; rv:121.0) Gecko/20100101 Firefox/121.0",
    { name: "firefox", firefox: true, mac: true },
    { major: 121 },
  ],
  [
    "VersionAppleWebKit/605.1.15 Safari/604.1",
    { name: "safari", webkit: true },
    { major: 604, string: "605.1.15" },
  ],
  ["", { name: "", mobile: false }, { major: 0, string: "" }],
])("recognises %s", (userAgent, info, version) => {
  const parsed = parseUserAgent(userAgent);
  expect(parsed).toMatchObject(info);
  expect(parsed.version).toMatchObject(version);
});
