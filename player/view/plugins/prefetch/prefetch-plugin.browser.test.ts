/*
 * Checks which requests the prefetch plugin sends, by looking at the methods of requests that
 * carry a given mark in their query. A HEAD request stands for a connection made ahead of
 * playback.
 */
import { expect, test } from "vitest";
import { mediaAddress, mediaRequests } from "#testing/browser";
import { showPlayer } from "../../testing/show-player.ts";
import { firstAddresses } from "./origins.ts";
import { PrefetchPlugin } from "./prefetch-plugin.ts";

/** Addresses that no other test requests. */
const filmAddress = (mark: string) => `${mediaAddress("film.mp4")}?prefetch=${mark}`;
const methods = async (mark: string) =>
  (await mediaRequests(`prefetch=${mark}`)).map(({ method }) => method);

test("the host of a film that waits for its viewer is met once", async () => {
  const { player } = showPlayer(PrefetchPlugin, { src: filmAddress("first"), prefetch: true });
  await expect.poll(() => methods("first")).toEqual(["HEAD"]);
  // Same host as the first film, so no request may follow.
  player.src = filmAddress("second");
  // Addresses inside an object aren't compared with the hosts met before, so this one is requested
  // although its host is known. The null checks that the walk skips empty entries.
  player.src = { list: [null, { url: filmAddress("manifest") }] };
  await expect.poll(() => methods("manifest")).toEqual(["HEAD"]);
  // Asked after the manifest's request has arrived, which gives a wrong request for the second
  // film time to show up.
  expect(await methods("second")).toEqual([]);
});

test("nothing is asked for a film that loads by itself", async () => {
  showPlayer(PrefetchPlugin, { src: filmAddress("loads"), prefetch: true, preload: "auto" });
  await expect.poll(() => methods("loads")).not.toEqual([]);
  expect(await methods("loads")).not.toContain("HEAD");
});

test("each host of a manifest is met by the first of its addresses", () => {
  const manifest = {
    id: null,
    levels: [{ url: "https://a.test/1" }, { url: "https://a.test:8080/2" }],
    backup: ["HTTPS://c.test/3", "http://b.test/4", "a.test"],
  };
  expect(firstAddresses(manifest)).toEqual(["https://a.test/1", "http://b.test/4"]);
});
