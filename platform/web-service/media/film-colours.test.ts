import { expect, test } from "vitest";
import { readColours } from "./film-colours.ts";

const usual = { color_space: "bt709", color_primaries: "bt709", color_transfer: "bt709" };

// As Chromium shows them.
test.each([
  { codec_name: "h264", lines: 480, colours: "bt601" },
  { codec_name: "h264", lines: 1080, colours: "bt709" },
  { codec_name: "h264", lines: 1080, color_range: "pc", colours: "bt601" },
  { codec_name: "vp9", lines: 1080, colours: "bt601" },
  { codec_name: "av1", lines: 1080, colours: "bt601" },
])("what a film doesn't tell is taken as browsers take it: %o", ({ lines, colours, ...told }) => {
  expect(readColours(told, lines)).toMatchObject({ colours, isMisread: false });
});

test.each([
  { what: "all told", told: { codec_name: "h264", ...usual }, isMisread: false },
  {
    what: "a slide show of photos",
    told: { color_range: "pc", color_space: "bt470bg" },
    isMisread: true,
  },
  { what: "half told, yet rightly guessed", told: { color_space: "smpte170m" }, isMisread: false },
  { what: "half told, and wrongly guessed", told: { color_space: "bt709" }, isMisread: true },
  {
    what: "VP9 by its matrix",
    told: { codec_name: "vp9", color_space: "bt709" },
    isMisread: false,
  },
  { what: "an old gamma", told: { ...usual, color_transfer: "bt470bg" }, isMisread: true },
])("browsers are known to misread films: $what", ({ told, isMisread }) => {
  expect(readColours({ codec_name: "h264", ...told }, 480).isMisread).toBe(isMisread);
});
