import { expect, test } from "vitest";
import { concatBytes, KEvents } from "#player/base";
import type { FeedOptions, FragmentOptions } from "#player/testing/feeder";
import { cutTsPackets } from "#player/testing/ts-packets";
import { VIDEO_PID } from "#player/testing/ts-writer";
import { cornerColourAt, feedWorker, secondAt, showSegments } from "#player/testing/worker-player";
import { mediaAddress, secondOfColour } from "#testing/browser";

async function fetchFilm(name: string) {
  return new Uint8Array(await (await fetch(mediaAddress(name))).arrayBuffer());
}

async function expectFilm(source: Uint8Array, options: FeedOptions & FragmentOptions) {
  const feeder = await feedWorker(source, options);
  expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
  const video = await showSegments(feeder);
  expect(video.duration).toBeCloseTo(10, 0);
  const seen: number[] = [];
  for (const second of [0, 3, 9, 5]) {
    seen.push(await secondAt(video, second + 0.5));
  }
  expect(seen).toEqual([0, 3, 9, 5]);
  video.currentTime = 9.5;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
}

test.each([
  ["film.mp4", undefined],
  ["film.mp4", 65536],
  ["film.ts", 65536],
  ["film.flv", 65536],
  ["film.h264", 65536],
  ["film.ivf", 65536],
])("%s in pieces of %s bytes shows the right picture at each second", async (name, pieceSize) => {
  await expectFilm(await fetchFilm(name), { pieceSize });
});

test("a damaged stream that begins between two key pictures plays from the second on", async () => {
  const packets = cutTsPackets(await fetchFilm("film.ts"));
  const pictures = packets.filter(({ pid, startsUnit }) => pid === VIDEO_PID && startsUnit);
  const [tables, rest] = [packets.slice(0, 3), packets.slice(packets.indexOf(pictures[10]))];
  const stream = concatBytes([...tables, ...rest].map(({ bytes }) => bytes));
  const feeder = await feedWorker(
    concatBytes([stream.subarray(0, 40_000), stream.subarray(40_001)]),
    {
      pieceSize: 4096,
    },
  );
  expect(feeder.payloads(KEvents.ERROR)).toHaveLength(1);
  const video = await showSegments(feeder);
  for (const second of [1, 3, 9, 5]) {
    const colour = await cornerColourAt(video, second + 0.1);
    expect(secondOfColour(...colour)).toBe(second);
  }
  video.currentTime = 9;
  await video.play();
  await expect.poll(() => video.ended).toBe(true);
});

test.each([
  ["whole, with the browser's cipher", undefined],
  ["in pieces, in software", 65536],
])("decrypts a film %s", async (_, pieceSize) => {
  const key = new Uint8Array(16).fill(7);
  const iv = new Uint8Array(16).fill(9);
  const cryptoKey = await crypto.subtle.importKey("raw", key, "AES-CBC", false, ["encrypt"]);
  const film = await fetchFilm("film.ts");
  const cipher = await crypto.subtle.encrypt({ name: "AES-CBC", iv }, cryptoKey, film);
  await expectFilm(new Uint8Array(cipher), {
    pieceSize,
    config: { enableSoftwareAES: false },
    decryptdata: { method: "AES-128", key, iv },
  });
});
