/*
 * Hands both functions plain objects in the form that ffprobe's answers take, so no film is
 * needed. The first table leaves the matrix untold and varies codec, lines and range; the second
 * stays at 480 lines and varies what is told.
 */
import { expect, test } from "vitest";
import { isMisread, readColours } from "./film-colours.ts";

const usual = { color_space: "bt709", color_primaries: "bt709", color_transfer: "bt709" };

// As Chromium shows them.
test.each([
  { codec_name: "h264", lines: 480, colours: "bt601" },
  { codec_name: "h264", lines: 1080, colours: "bt709" },
  { codec_name: "h264", lines: 1080, color_range: "pc", colours: "bt601" },
  { codec_name: "vp9", lines: 1080, colours: "bt601" },
  { codec_name: "av1", lines: 1080, colours: "bt601" },
])("what a film doesn't tell is taken as browsers take it: %o", ({ lines, colours, ...told }) => {
  expect(readColours(told, lines).colours).toBe(colours);
  expect(isMisread(told, lines)).toBe(false);
});

// At 480 lines the assumed matrix is bt601: a lone smpte170m amounts to the same, a lone bt709
// doesn't. The slide show has a fitting matrix too, and is misread for its range "pc".
test.each([
  { what: "all told", told: { codec_name: "h264", ...usual }, misread: false },
  {
    what: "a slide show of photos",
    told: { color_range: "pc", color_space: "bt470bg" },
    misread: true,
  },
  { what: "half told, yet rightly guessed", told: { color_space: "smpte170m" }, misread: false },
  { what: "half told, and wrongly guessed", told: { color_space: "bt709" }, misread: true },
  {
    what: "VP9 by its matrix",
    told: { codec_name: "vp9", color_space: "bt709" },
    misread: false,
  },
  { what: "an old gamma", told: { ...usual, color_transfer: "bt470bg" }, misread: true },
])("browsers are known to misread films: $what", ({ told, misread }) => {
  expect(isMisread({ codec_name: "h264", ...told }, 480)).toBe(misread);
});
