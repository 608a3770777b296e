/*
 * Checks the parser and the lookup of thumbnail cues on plain strings and arrays. The parser cases
 * cover relative addresses, unusual times and refused files; the lookup cases cover the edges of
 * cues and the gaps between them.
 */
import { expect, test } from "vitest";
import { findThumbnail, parseThumbnails } from "./thumbnail-cues.ts";

const ADDRESS = "https://films.test/a/b/track.vtt?read=1";

// The query of the track's address isn't passed on to the pictures. The last cue has no #xywh part
// and so yields nothing.
test("the texts of a track name parts of pictures, relative to the track", () => {
  const cues = parseThumbnails(
    [
      "WEBVTT",
      "",
      "1",
      "00:00.000 --> 00:05.000 align:start",
      "../sprites/./one.jpg#xywh=0,0,160,90",
      "",
      "1:02:03.5 --> 1:02:08:12",
      "https://pictures.test/x/../two.jpg?v=2#xywh=160,90,160,90",
      "",
      "00:05.000 --> 00:06.000",
      "no-picture.jpg",
    ].join("\r\n"),
    ADDRESS,
  );
  // 1:02:03.5 is 3600 + 120 + 3.5 = 3723.5 s. Of 1:02:08:12 just 1:02:08 is read, which is 3728 s.
  expect(cues).toEqual([
    { start: 0, end: 5, x: 0, y: 0, w: 160, h: 90, url: "https://films.test/a/sprites/one.jpg" },
    {
      start: 3723.5,
      end: 3728,
      x: 160,
      y: 90,
      w: 160,
      h: 90,
      url: "https://pictures.test/two.jpg?v=2",
    },
  ]);
});

// "soon" leaves no current cue, so b.jpg is skipped rather than given the times of a.jpg.
test("a broken time drops its own picture and no other", () => {
  const cues = parseThumbnails(
    "WEBVTT\n0:00 --> 0:05\na.jpg#xywh=0,0,1,1\n0:05 --> soon\nb.jpg#xywh=1,0,1,1",
    ADDRESS,
  );
  expect(cues.map(({ url }) => url)).toEqual(["https://films.test/a/b/a.jpg"]);
});

test("a file that is no track, or has no absolute address, is refused", () => {
  expect(() => parseThumbnails("\nWEBVTT", ADDRESS)).toThrow("Not webVTT");
  // A relative picture can't be resolved against "/a.vtt", so the URL constructor throws.
  expect(() => parseThumbnails("WEBVTT\n0:00 --> 0:05\na.jpg#xywh=0,0,1,1", "/a.vtt")).toThrow();
});

// Both ends belong to a cue, so 5 still finds the first one, while 6 falls into the gap before 10.
// For 29 the search starts at the middle cue, passes its end at 15 and goes on to the right.
test.each([
  [-1, undefined],
  [0, 0],
  [5, 0],
  [6, undefined],
  [12, 10],
  [29, 20],
  [31, undefined],
])("the thumbnail at %s s begins at %s s", (seconds, start) => {
  const cue = (start: number, end: number) => ({ start, end, x: 0, y: 0, w: 1, h: 1, url: "" });
  const cues = [cue(0, 5), cue(10, 15), cue(20, 30)];
  expect(findThumbnail(cues, seconds)?.start).toBe(start);
  expect(findThumbnail([], seconds)).toBeUndefined();
});
