import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { concatBytes } from "#player/base";
import { flvHeader, flvTag } from "#player/testing/flv-writer";
import { EntrySearch, type SearchStep } from "./entry-search.ts";
import { FlvEntryCheck, FlvMarkReader, type Place } from "./flv-mark-reader.ts";

const LENGTH = 1800;
const PIECE = 16 * 1024;
const MEBIBYTE = 1024 * 1024;

interface Film {
  /** Seconds from one key picture to the next; none where there is sound alone. */
  keyDistance?: number;
  /** Of the sounds in a second. */
  sizeAt?(second: number): number;
  /** The size behind each tag is wrong. */
  isOdd?: boolean;
}

/** Two tags a second, and where its entries lie. */
function makeFilm({ keyDistance, sizeAt = () => 8000, isOdd }: Film) {
  const parts: Uint8Array[] = [flvHeader];
  const entries: Place[] = [];
  let position = flvHeader.length;
  for (let time = 0; time < LENGTH; time++) {
    const isKey = keyDistance !== undefined && time % keyDistance === 0;
    const picture = flvTag(9, time * 1000, [isKey ? 0x17 : 0x27, 1, 0, 0, 0]);
    const sound = flvTag(8, time * 1000, [0xaf, 1], new Uint8Array(sizeAt(time)).fill(time));
    if (isKey || !keyDistance) entries.push({ time, position });
    for (const tag of keyDistance ? [picture, sound] : [sound]) {
      if (isOdd) tag.fill(0, -4);
      parts.push(tag);
      position += tag.length;
    }
  }
  return { bytes: concatBytes(parts), entries };
}

function find(bytes: Uint8Array, sec: number, length: number) {
  const search = new EntrySearch(
    // Before anything has come, nobody knows whether there are pictures.
    () => new FlvMarkReader(DefaultLogger, 0, false),
    sec,
    { time: 0, position: 0 },
    { time: length, position: bytes.length },
  );
  let step: SearchStep = search.next();
  let read = 0;
  while ("position" in step) {
    let next: SearchStep | undefined;
    for (let at = step.position; !next; at += PIECE) {
      const piece = bytes.subarray(at, at + PIECE);
      read += piece.length;
      next = piece.length > 0 ? search.append(piece) : search.end();
    }
    step = next;
  }
  return { entry: step.entry, read };
}

const varying = (second: number) => (second > 600 && second < 700 ? 60_000 : 2000);

test.each<[string, Film, length: number, maxSeconds: number]>([
  ["with a key picture every other second", { keyDistance: 2 }, LENGTH, 5],
  ["with a key picture every half minute", { keyDistance: 30 }, LENGTH, 60],
  ["with a key picture every five minutes", { keyDistance: 300 }, LENGTH, 300],
  ["with few key pictures in many bytes", { keyDistance: 600, sizeAt: () => 60_000 }, LENGTH, 600],
  ["with wrong sizes behind its tags", { keyDistance: 2, isOdd: true }, LENGTH, 5],
  ["with sizes that look like tags", { keyDistance: 2, sizeAt: () => 8188 }, LENGTH, 5],
  ["with quite different bitrates", { keyDistance: 2, sizeAt: varying }, LENGTH, 30],
  ["with sound alone", {}, LENGTH, 15],
  ["that is half as long as it says", { keyDistance: 2 }, 2 * LENGTH, 30],
  ["that doesn't say how long it is", { keyDistance: 2 }, Number.POSITIVE_INFINITY, 30],
])("a film %s is entered soon before the wanted time", (_, film, length, maxSeconds) => {
  const { bytes, entries } = makeFilm(film);
  const places = new Map(entries.map(({ time, position }) => [position, time]));
  places.set(0, 0);
  for (const sec of [99.5, 601, 650, 702, 1000.2, 1799]) {
    const { entry, read } = find(bytes, sec, length);
    const { time, position } = entry ?? { time: Number.NaN, position: Number.NaN };
    expect(places.get(position)).toBe(time);
    expect(time).toBeLessThanOrEqual(sec);
    expect(sec - time).toBeLessThan(maxSeconds);
    // Between rare key pictures there is more to read.
    expect(read).toBeLessThan(
      Math.max(bytes.length / 20, (2 * maxSeconds * bytes.length) / LENGTH),
    );
  }
});

const written = makeFilm({ keyDistance: LENGTH }).bytes;

test.each([
  ["in which nothing can be found", 0],
  ["that was written in part only", written.length],
])("a film %s is given up after some megabytes", (_, end) => {
  const bytes = new Uint8Array(100 * MEBIBYTE);
  bytes.set(written.subarray(0, end));
  // The search begins shortly before the wanted time, where there may still be something.
  const length = (LENGTH * bytes.length) / written.length;
  const { entry, read } = find(bytes, LENGTH + 1, length);
  expect(entry).toBeUndefined();
  expect(read).toBeLessThan(25 * MEBIBYTE);
});

const tags = {
  sound: flvTag(8, 0, [0xaf, 1, 0, 0]),
  settings: flvTag(9, 0, [0x17, 0, 0, 0, 0]),
  key: flvTag(9, 0, [0x17, 1, 0, 0, 0]),
  picture: flvTag(9, 0, [0x27, 1, 0, 0, 0]),
};

test.each<[boolean, (keyof typeof tags)[], start: number]>([
  [true, ["key", "picture"], 0],
  [true, ["sound", "settings", "key"], 0],
  [false, ["sound", "picture", "sound", "picture", "key"], 0],
  [false, ["key", "key"], 3],
])("playback can begin at a listed place (%s): %j from byte %i on", (isEntry, names, start) => {
  const bytes = concatBytes(names.map((name) => tags[name])).subarray(start);
  const check = new FlvEntryCheck(DefaultLogger);
  const answers = [bytes.subarray(0, 12), bytes.subarray(12)].map((part) => check.append(part));
  expect(answers.find((answer) => answer !== undefined)).toBe(isEntry);
});
