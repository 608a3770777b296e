import { readFile } from "node:fs/promises";
import { expect, test } from "vitest";
import { Logger } from "#logging";
import { describeColorInfo } from "#player/base";
import { BitWriter } from "#player/testing/bit-writer";
import { damagedCopies } from "#player/testing/damage";
import { encode } from "#player/testing/encode";
import { makeMedia } from "#testing";
import { VideoConfig } from "../video-config.ts";
import { Av1ObuParser } from "./obu.ts";
import { Av1SequenceHeaderParser } from "./sequence-header.ts";

const logger = new Logger().setLevel("none");
const fast = ["-c:v", "libaom-av1", "-cpu-used", "8", "-usage", "realtime"];

const encodings: [what: string, source: string, chroma: string, options: string][] = [
  ["Main", "s=1920x1080", "4:2:0", "-pix_fmt yuv420p"],
  [
    "10 bits, odd size, colours",
    "s=321x181",
    "4:2:0",
    "-pix_fmt yuv420p10le -color_range pc -colorspace bt709 -color_primaries bt709 -color_trc bt709",
  ],
  ["High", "s=320x180", "4:4:4", "-pix_fmt yuv444p"],
  [
    "RGB",
    "s=320x180",
    "4:4:4",
    "-pix_fmt gbrp -colorspace rgb -color_primaries bt709 -color_trc iec61966-2-1",
  ],
  ["Professional", "s=320x180", "4:2:2", "-pix_fmt yuv422p"],
  ["12 bits", "s=320x180", "4:2:0", "-pix_fmt yuv420p12le"],
  ["one plane", "s=320x180", "4:2:0", "-pix_fmt gray"],
];

test.each(encodings)("reads %s like ffprobe", async (_what, source, chroma, options) => {
  const args = [...fast, ...options.split(" ")];
  const { probed, record } = await encode(`testsrc=${source}`, "av1C", args);
  const config = VideoConfig.parseAV1C(logger, record, Av1ObuParser.createCtx());
  const { sh, marker, version, initial_presentation_delay_present: delay, ...fields } = config;
  expect([marker, version, delay]).toEqual([1, 1, 0]);
  if (!sh) throw new Error("No sequence header was found.");

  expect([sh.width, sh.height]).toEqual([probed.width, probed.height]);
  expect(sh.profile_string).toBe(probed.profile);
  expect(sh.chroma_format_string).toBe(chroma);
  const bitDepth = /1[02](?=le$)/.exec(probed.pix_fmt)?.[0] ?? "08";
  const level = String(probed.level).padStart(2, "0");
  const profile = ["Main", "High", "Professional"].indexOf(probed.profile);
  expect(sh.codec).toBe(`av01.${profile}.${level}M.${bitDepth}`);
  expect(sh).toMatchObject(fields);
  const { color_range, color_space, color_primaries, color_transfer } = probed;
  if (color_space === "bt709") expect(describeColorInfo(sh.color_info)).toBe("(pc bt709)");
  if (color_space === "gbr") {
    const words = `(${color_range} gbr/${color_primaries}/${color_transfer})`;
    expect(describeColorInfo(sh.color_info)).toBe(words);
  }
  expect(VideoConfig.generateAV1C(logger, sh).subarray(0, 4)).toEqual(record.subarray(0, 4));
});

test("tells key frames in a stream of units", async () => {
  const source = ["-f", "lavfi", "-i", "testsrc=s=320x180", "-frames:v", "5", "-g", "3"];
  const bytes = await readFile(await makeMedia("coded.obu", [...source, ...fast]));
  const context = Av1ObuParser.createCtx();
  const units = Av1ObuParser.parseOBU(bytes, context);
  expect(Buffer.concat(units.map((unit) => unit.data)).equals(bytes)).toBe(true);
  const frames = units.flatMap(({ content }) => (content && "keyframe" in content ? content : []));
  expect(frames.map((frame) => frame.keyframe)).toEqual([true, false, false, true, false]);
  expect(context.sh?.width).toBe(320);

  const showExisting = Uint8Array.of(0x1a, 1, 0x80);
  expect(Av1ObuParser.parseOBU(showExisting, context)[0].content).toEqual({ keyframe: false });
  const keyFrameWithoutSize = Uint8Array.of(0x1c, 0x48, 0x10, 0xff);
  expect(Av1ObuParser.parseOBU(keyFrameWithoutSize, context)).toEqual([
    expect.objectContaining({ temporal_id: 2, spatial_id: 1, content: { keyframe: true } }),
  ]);
});

test("reads a header with decoder model, two operating points and no screen content", () => {
  const writer = new BitWriter().u(3, 0).u(1, 0, 0);
  writer.u(1, 1).u(32, 1, 25).u(1, 1).ue(0).u(1, 1).u(5, 9).u(32, 1).u(5, 3, 3); // Timing
  writer.u(1, 1).u(5, 1); // Display delays, two points
  writer.u(12, 1).u(5, 12).u(1, 1, 1).u(10, 5, 5).u(1, 0, 1).u(4, 3);
  writer.u(12, 2).u(5, 4).u(1, 0, 0);
  writer.u(4, 10, 10).u(11, 1919, 1079);
  writer.u(1, 1).u(7, 0).u(3, 0).u(4, 0).u(1, 1).u(2, 0);
  writer.u(1, 0, 0).u(3, 6).u(3, 0);
  writer.u(1, 1, 0, 1).u(8, 9, 16, 9).u(1, 0).u(2, 2).u(1, 0, 0);
  expect(Av1SequenceHeaderParser.parse(writer.toBytes())).toMatchObject({
    codec: "av01.0.12H.10",
    level_string: "5.0",
    width: 1920,
    height: 1080,
    chroma_sample_position: 2,
    chroma_format_string: "4:2:0",
    color_info: { colorRange: 1, colourPrimaries: 9, transferCharacteristics: 16 },
  });

  for (const payload of damagedCopies(writer.toBytes(), 5000)) {
    Av1SequenceHeaderParser.parse(payload);
    Av1ObuParser.parseOBU(payload, Av1ObuParser.createCtx());
  }
});
