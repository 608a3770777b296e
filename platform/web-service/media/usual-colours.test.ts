/*
 * Encodes one flat colour under several colour descriptions and checks that the light copy, the
 * cover and the reader used for exports show it alike. Each case makes its own short film, sends
 * it down the three ways and compares one pixel from each. The pixel from `FilmReader` is the
 * yardstick for the other two, and a case with `shown` also pins that yardstick to fixed numbers.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { makeMedia, readFrames } from "#testing";
import { FilmReader } from "../render/film-reader.ts";
import { canPagePlay, makeLightCopy } from "./light-copy.ts";
import { readMediaFacts, takeCover } from "./media-facts.ts";
import { probe } from "./probe.ts";

/**
 * Primaries and matrix without a transfer curve: each case puts its own curve in front, or leaves
 * these out to get a description with gaps.
 */
const wide = "colorprim=bt2020:colormatrix=bt2020nc";
const encodeWide = (told: string) => [
  "-vf",
  "scale=out_color_matrix=bt2020",
  "-pix_fmt",
  "yuv420p10le",
  "-c:v",
  "libx264",
  "-x264-params",
  told,
];

test.each([
  { kind: "HLG", encoding: encodeWide(`transfer=arib-std-b67:${wide}`) },
  { kind: "PQ", encoding: encodeWide(`transfer=smpte2084:${wide}`) },
  { kind: "HLG, but for the rest untold,", encoding: encodeWide("transfer=arib-std-b67") },
  { kind: "H.264 without a matrix", encoding: ["-c:v", "libx264rgb"] },
  // Chromium plays it itself, and shows this.
  { kind: "BT.2020", encoding: encodeWide(`transfer=bt709:${wide}`), shown: [158, 94, 66] },
])(
  "a film in $kind has one look in the preview, on its cover and in exports",
  async ({ kind, encoding, shown }) => {
    const film = await makeMedia(`${kind.replace(/\W/g, "")}.mp4`, [
      "-f",
      "lavfi",
      "-i",
      "color=#8c6446:s=320x180:r=25:d=0.2",
      ...encoding,
    ]);
    const folder = mkdtempSync(join(tmpdir(), "colours-"));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const { signal } = new AbortController();
    const facts = await readMediaFacts(film);

    // Only the case with fixed numbers is one the page can play itself, so `shown` doubles as the
    // expected answer.
    expect(await canPagePlay(film, facts)).toBe(shown !== undefined);
    const copy = join(folder, "copy.mp4");
    await makeLightCopy(film, copy, facts, { signal, report() {} });
    const cover = join(folder, "cover.jpg");
    writeFileSync(cover, await takeCover(film, facts));
    const [seen, pictured] = await Promise.all(
      [copy, cover].map(async (path) => (await readFrames(path, facts))[0]?.(50, 50)),
    );

    // Where a film is scaled for an export, its sides are often odd.
    const { picture } = await probe(film);
    if (!picture) throw new Error("The film has no picture");
    const reader = new FilmReader(
      { ...picture, path: film, start: 0, firstPicture: 0, size: { width: 101, height: 57 } },
      0,
      signal,
    );
    const { data } = await reader.at(0);
    reader.stop();
    // These three bytes are the corner pixel, the others come from 50, 50; on a flat colour the
    // place makes no difference.
    for (const [index, colour] of [...data.subarray(0, 3)].entries()) {
      // Without `shown` the colour is compared with itself, which passes.
      expect(Math.abs((shown?.[index] ?? colour) - colour)).toBeLessThan(6);
      // A frame that is missing counts as 0, far from a colour near 140, 100, 70, so it fails
      // here.
      expect(Math.abs((seen?.[index] ?? 0) - colour)).toBeLessThan(6);
      expect(Math.abs((pictured?.[index] ?? 0) - colour)).toBeLessThan(6);
    }
  },
);
