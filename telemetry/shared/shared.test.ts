/*
 * Checks the shared telemetry helpers: user agents, page addresses, masking, cookies, ids,
 * counters and time zones. Text helpers are run on tables of input and expected output. Those that
 * read the browser get a fake page first, which stands in as the global window, so it must be
 * opened before they are called. Tests then change its cookie or storage directly to see what the
 * helpers remember.
 */
import { afterEach, expect, test, vi } from "vitest";
import { fillTelemetrySettings } from "../settings.ts";
import { openFakePage } from "../testing/fake-page.ts";
import { mapPage, maskAddresses, splitPageAddress } from "./address.ts";
import { getCookie, getCookieDomain, setCookie } from "./cookies.ts";
import { nextStoredCounter } from "./counters.ts";
import { formatTimeZone } from "./environment.ts";
import { getDeviceId, resolveSessionId } from "./identity.ts";
import { parseUserAgent } from "./user-agent.ts";

// Opening a fake page stubs globals, which would otherwise still be there for the next test.
afterEach(() => vi.unstubAllGlobals());

// The Windows Phone row also names Android, and the iPhone row Mac OS X, so these rows hold the
// order of the parser's checks. Without brackets, as in "SomeAndroid", only the name is found.
test.each([
  ["Mozilla/5.0 (Windows NT 10.0; Win64; x64)", "Windows", "NT 10.0", "Windows"],
  ["Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)", "Mac OS", "10.15.7", "Mac OS"],
  ["Mozilla/5.0 (X11; Linux x86_64)", "Linux", "unknow", "Linux"],
  ["Mozilla/5.0 (iPhone; CPU iPhone OS 14_0 like Mac OS X)", "iOS", "14.0", "iPhone"],
  ["Mozilla/5.0 (Linux; Android 12; Pixel 5)", "Android", "12", "Pixel 5"],
  ["Mozilla/5.0 (Linux; U; Android 4.4; en-us; Nexus Build/KTU)", "Android", "4.4", "Nexus"],
  ["Mozilla/5.0 (Windows Phone 10.0; Android 6; Lumia 950)", "Windows Phone", "10.0", "Lumia 950"],
  ["SomeAndroid", "Android", "unknow", "unknow"],
  ["curl", "unknow", "unknow", "unknow"],
])("%s runs on %s", (userAgent, name, version, model) => {
  expect(parseUserAgent(userAgent)).toEqual({ os: { name, version }, model });
});

test("an address is split into its page and its query", () => {
  expect(splitPageAddress("/editor?id=1&id=2&x&b=c=d")).toEqual({
    page: "/editor",
    params: { id: ["1", "2"], x: undefined, b: "c" },
  });
  // Every plain object inherits these two names, so a careless lookup would take the inherited
  // functions for earlier values and build lists.
  const inherited = splitPageAddress("/a?constructor=1&toString=2").params;
  expect(Object.entries(inherited ?? {})).toEqual([
    ["constructor", "1"],
    ["toString", "2"],
  ]);
  const split = splitPageAddress("/editor/42");
  // Both keys begin the address, and the more specific one has to win over "/".
  expect(mapPage({ "/editor": "editor", "/": "home" }, "/editor/42", split).page).toBe("editor");
  const failing = () => {
    throw new Error("no");
  };
  expect(mapPage(failing, "/editor/42", split)).toEqual({});
});

// Only the whole name counts, in either case, so "unread" stays. A value ends at a quote, a
// backslash or an ampersand, also at an encoded one: %26 ends it, while %2F is still part of it.
test.each([
  ["https://a.b/f.mp4?read=abc&x=1", "https://a.b/f.mp4?read=***&x=1"],
  ['{"u":"https://a.b/f?x=1&read=abc"}', '{"u":"https://a.b/f?x=1&read=***"}'],
  ['{\\"u\\":\\"https://a.b/f?READ=abc\\"}', '{\\"u\\":\\"https://a.b/f?READ=***\\"}'],
  ["/go?to=%2Ff%3Fread%3Da%2Fbc%26y%3D1", "/go?to=%2Ff%3Fread%3D***%26y%3D1"],
  ["/f?unread=1&read", "/f?unread=1&read"],
])("%s leaves the page masked", (text, masked) => {
  fillTelemetrySettings({ secretQueryNames: ["read"] });
  expect(maskAddresses(text)).toBe(masked);
});

test("a cookie is remembered until it is read by force or others have changed", () => {
  // The escape in b is cut short and can't be decoded; that must cost only b, not its neighbours.
  const { page } = openFakePage({ cookie: "a=1; b=%E0%A4%A; c=%20x" });
  expect([getCookie("a"), getCookie("b"), getCookie("c")]).toEqual(["1", undefined, " x"]);
  // The fake cookie is a plain field, so this replaces the whole text, and line by line the old
  // value is still remembered until a forced read.
  page.document.cookie = "a=2; d=3";
  expect(getCookie("a")).toBe("1");
  expect(getCookie("a", undefined, true)).toBe("2");
  setCookie("t", "a b", { expires: 3600 });
  expect(page.document.cookie).toBe("t=a%20b; max-age=3600; path=/");
  expect(["localhost", "a.com", "x.y.a.com"].map(getCookieDomain)).toEqual(["", "", ".a.com"]);
});

test("the device keeps its id where the browser refuses the shared domain", () => {
  const { page } = openFakePage({ address: "http://127.0.0.1:3000/" });
  let kept = "";
  // Acts as a browser that drops each cookie with a domain, and keeps just the name and value of
  // others.
  Object.defineProperty(page.document, "cookie", {
    get: () => kept,
    set: (text: string) => {
      if (!text.includes("domain=")) kept = text.split(";")[0] ?? "";
    },
  });
  const id = getDeviceId();
  expect(kept).toBe(`sondrel_did=${id}`);
});

test("a window keeps its session, and forbidden or odd storage stops nothing", async () => {
  const { page, localStorage } = openFakePage();
  const session = resolveSessionId();
  expect(resolveSessionId()).toBe(session);
  localStorage.setItem("count", "99999999");
  // The count wraps to 0 after eight nines. The second call must already see that, before anything
  // is awaited.
  expect([nextStoredCounter("count"), nextStoredCounter("count")]).toEqual([99_999_999, 0]);
  await Promise.resolve();
  expect(localStorage.getItem("count")).toBe("1");
  // The answer is 0 and not the remembered 1, so storage is read anew in a later turn.
  localStorage.setItem("count", "{nonsense");
  expect(nextStoredCounter("count")).toBe(0);
  await Promise.resolve();
  // Reading the property itself throws here, before any method of the storage is reached.
  for (const name of ["localStorage", "sessionStorage"])
    Object.defineProperty(page, name, {
      get() {
        throw new Error("forbidden");
      },
    });
  // With no storage to read back from, the session can't be found again, while the counter goes on
  // in memory.
  expect(resolveSessionId()).not.toBe(session);
  expect([nextStoredCounter("count"), nextStoredCounter("count")]).toEqual([0, 1]);
});

// Minutes ahead of GMT are positive, the reverse of getTimezoneOffset. -210 is 3 hours 30 behind;
// rounding -3.5 down would wrongly give 4 hours.
test.each([
  [480, "GMT+08:00"],
  [0, "GMT+00:00"],
  [-210, "GMT-03:30"],
  [345, "GMT+05:45"],
])("%i minutes off are %s", (minutes, label) => {
  expect(formatTimeZone(minutes)).toBe(label);
});
