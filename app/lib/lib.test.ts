/*
 * Checks the helpers for times, sizes, file names, data addresses and accepted types, mostly as
 * tables of an input and the expected text. The cases sit where rounding, decoding or cutting
 * changes the result. Only the date test touches shared state, the clock, which is put back after
 * each test.
 */
import { afterEach, expect, test, vi } from "vitest";
import {
  dataURLtoBlob,
  dataURLtoFile,
  extractFileNameFromUrl,
  fitFileName,
  formatFileSize,
  isValidFileType,
} from "./files.ts";
import {
  convertToSystemTimezone,
  formatDuration,
  formatLocalDate,
  formatTimestamp,
  secondToTime,
} from "./time.ts";

afterEach(() => vi.useRealTimers());

test("dates are in the system's time zone", () => {
  // Built from local parts, month 0 being January, so the expected texts hold in whatever time
  // zone the test runs.
  const time = new Date(2026, 0, 5, 9, 4, 7);
  expect(convertToSystemTimezone(time.getTime())).toEqual({ timeString: "2026-01-05 09:04:07" });
  expect(formatTimestamp(time.getTime())).toBe("2026-01-05 09:04");
  // `formatLocalDate` is called without a time, so the clock itself has to stand still.
  vi.useFakeTimers({ now: time });
  expect(formatLocalDate()).toBe("2026-01-05 09.04.07");
});

// Fractions are cut, not rounded: 65.9 reads as 65 seconds. NaN, which a video has as its duration
// before it is loaded, reads as zero.
test.each([
  [0, "00:00:00", "00:00", "0:00"],
  [65.9, "00:01:05", "01:05", "1:05"],
  [600, "00:10:00", "10:00", "10:00"],
  [3661, "01:01:01", "01:01:01", "1:01:01"],
  [Number.NaN, "00:00:00", "00:00", "0:00"],
])("%d s reads as %s, %s or %s", (seconds, clock, short, tile) => {
  expect(secondToTime(seconds)).toBe(clock);
  expect(secondToTime(seconds, false)).toBe(short);
  expect(formatDuration(seconds)).toBe(tile);
});

// One byte less than a megabyte is 1023.999 KB, which would be shown as 1024 and therefore moves
// up to "1 MB".
test.each([
  [0, "0 B"],
  [1023, "1023 B"],
  [1536, "1.5 KB"],
  [1024 ** 2 - 1, "1 MB"],
  [5 * 1024 ** 3, "5 GB"],
])("%d bytes read as %s", (bytes, text) => {
  expect(formatFileSize(bytes)).toBe(text);
});

// The slash within the query must not count as the last one of the path, and a lone "%" leaves the
// name undecoded.
test.each([
  ["https://host/clips/a%20b.mp4?token=1/2#x", "a b.mp4"],
  ["https://host/100%.mp4", "100%.mp4"],
  ["clip.mp4", "clip.mp4"],
  ["https://host/clips/", ""],
])("the file name of %s is %j", (url, name) => {
  expect(extractFileNameFromUrl(url)).toBe(name);
});

test("data addresses are read, and broken ones are told apart", async () => {
  const file = await dataURLtoFile("data:image/png;base64,AP8=", "mask.png");
  expect([file.name, file.type]).toEqual(["mask.png", "image/png"]);
  expect(new Uint8Array(await file.arrayBuffer())).toEqual(new Uint8Array([0, 255]));
  // Only the first comma separates type and data, so the last one stays in the text.
  const markup = dataURLtoBlob("data:image/svg+xml;charset=utf-8,%3Csvg%3E%C3%A9,");
  expect(await markup?.text()).toBe("<svg>é,");
  // In turn: no data address, invalid base64, and a broken percent escape.
  for (const broken of ["https://host/a.png", "data:image/png;base64,*", "data:text/plain,%"]) {
    expect(dataURLtoBlob(broken)).toBeUndefined();
  }
  await expect(dataURLtoFile("", "mask.png")).rejects.toThrow("mask.png");
});

test.each([
  ["image/png, image/jpeg", true],
  ["IMAGE/*", true],
  [".PNG", true],
  ["video/*,image/jpeg", false],
  ["", false],
])("a PNG file against %j: %j", (accept, valid) => {
  expect(isValidFileType(new File([], "Photo.png", { type: "image/png" }), accept)).toBe(valid);
});

test("a file's name is cut to what disks take, between its characters", () => {
  expect(fitFileName("Red Boat 4.mp4")).toBe("Red Boat 4.mp4");
  // The extension takes 4 of the 200 bytes. Each character takes 3, so 65 of them fill 195 of the
  // remaining 196.
  expect(fitFileName(`${"船".repeat(100)} 4.mp4`)).toBe(`${"船".repeat(65)}.mp4`);
});

test("a phone's film counts as one where the browser doesn't know its type", () => {
  expect(isValidFileType(new File([], "IMG_0042.MOV"), "video/mp4,video/quicktime")).toBe(true);
});
