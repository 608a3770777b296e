/*
 * Pins down the shell's policy with plain calls: where a new window goes, which addresses count as
 * web addresses and which headers a response keeps. Near misses stand beside accepted addresses,
 * since a loose text match would let them through.
 */
import { describe, expect, test } from "vitest";
import { decideWindow, isWebAddress, rewriteHeaders } from "./policy.ts";

const application = "https://app.example/dashboard/";

// Addresses are compared after parsing: "/dashboard/../docs/privacy" becomes "/docs/privacy" and
// lies outside. The path gets a slash before the prefix check, so "/dashboard" matches as
// "/dashboard/" while "/dashboards/" doesn't.
test.each([
  ["https://accounts.google.com/o/oauth2/v2/auth?x=1", "sign-in"],
  ["https://www.google.com/gsi/select", "sign-in"],
  ["http://accounts.google.com/", "system-browser"],
  ["https://accounts.google.com.evil.example/", "system-browser"],
  ["https://evil.example/?to=accounts.google.com", "system-browser"],
  ["https://notgoogle.com/gsi/select", "system-browser"],
  ["javascript:alert('accounts.google.com')", "refused"],
  ["https://app.example/dashboard", "application"],
  ["https://app.example/dashboard/editor/42?from=asset", "application"],
  ["https://app.example/dashboards", "system-browser"],
  ["https://app.example/dashboard/../docs/privacy", "system-browser"],
  ["http://app.example/dashboard/asset", "system-browser"],
  ["https://example.org/", "system-browser"],
  ["mailto:someone@example.org", "refused"],
  ["file:///etc/passwd", "refused"],
  ["about:blank", "refused"],
  ["", "refused"],
])("a window of %s: %s", (address, decision) => {
  expect(decideWindow(address, application)).toBe(decision);
});

test("only web addresses may leave for the system browser", () => {
  const addresses = [
    "http://a.example",
    "HTTPS://a.example",
    "mailto:a@b.c",
    "httpx://a",
    "--help",
  ];
  // Parsing lowercases the scheme, so "HTTPS:" passes, while "--help" doesn't parse at all.
  expect(addresses.filter(isWebAddress)).toEqual(["http://a.example", "HTTPS://a.example"]);
});

describe("response headers", () => {
  // The lower-case name has to be replaced too, or both spellings would remain with different
  // values.
  const sent = { "cross-origin-opener-policy": "unsafe-none", "Content-Type": "text/html" };

  test("a page is isolated, whatever it sends itself", () => {
    // The second has google.com only in its query, and the host alone decides.
    for (const address of [application, "https://evil.example/?google.com"])
      expect(rewriteHeaders(address, sent)).toEqual({
        "Content-Type": "text/html",
        "Cross-Origin-Opener-Policy": "same-origin",
        "Cross-Origin-Embedder-Policy": "require-corp",
      });
  });

  test("Google's sign-in domains keep theirs", () => {
    for (const address of ["https://accounts.google.com/", "https://ssl.gstatic.com/x.js"])
      expect(rewriteHeaders(address, sent)).toEqual(sent);
  });
});
