import { expect, test } from "vitest";
import { Logger } from "#logging";
import { describeColorInfo } from "#player/base";
import { BitWriter } from "#player/testing/bit-writer";
import { damagedCopies } from "#player/testing/damage";
import { VideoConfig } from "../video-config.ts";
import { VvcPpsParser } from "./pps.ts";
import { VvcSpsParser } from "./sps.ts";

const logger = new Logger().setLevel("none");
const spsHeader = [0x00, 0x79];

/** Two sub-layers, two sub-pictures, every coding tool, buffer model and VUI. */
function makeFullSps(): Uint8Array {
  const writer = new BitWriter()
    .u(8, ...spsHeader)
    .u(4, 0, 1)
    .u(3, 1)
    .u(2, 1, 2)
    .u(1, 1);
  // Profile, tier, level, general constraints with six more bits, one sub-layer, one sub-profile
  writer.u(7, 1).u(1, 1).u(8, 83).u(2, 0b10).u(1, 1).u(24, 0, 0).u(23, 0).u(8, 6).u(6, 0).align();
  writer.u(1, 1).align().u(8, 80, 1).u(32, 7);
  writer.u(1, 0, 1, 0).ue(1920, 1088).u(1, 1).ue(0, 0, 0, 4);
  // Sub-pictures: left and right
  writer.u(1, 1).ue(1).u(1, 0, 0).u(4, 7, 8).u(1, 1, 0).u(4, 8, 0).u(1, 1, 0);
  writer.ue(0).u(1, 1, 1, 0, 1);
  writer.ue(2).u(1, 1, 1).u(4, 4).u(1, 1).ue(3).u(2, 1).u(8, 0).u(2, 1).u(8, 0);
  writer.u(1, 1).ue(1, 0, 0, 4, 2, 0);
  // Partitioning, transforms, tables of chroma quantisers, filters
  writer.ue(0).u(1, 1).ue(1, 3, 2, 2).u(1, 1).ue(1, 3, 2, 1, 1, 3, 2, 2);
  writer.u(1, 1, 1).ue(3).u(1, 1, 1, 1, 1, 1);
  writer.u(1, 1, 0).se(0).ue(0, 3, 4).se(-2).ue(1, 3, 4, 5, 6).se(1).ue(0, 1, 1);
  writer.u(1, 1, 1, 1, 1);
  // Reference lists: short-term, long-term, short-term without distance; another layer; none
  writer.u(1, 1, 0, 1, 1, 1, 0);
  writer.ue(2).ue(3).u(1, 0).u(1, 0, 1).ue(0).u(1, 1).u(1, 0, 0).u(8, 5).u(1, 0, 1).ue(0);
  writer.ue(1).u(1, 1).u(1, 1).ue(0);
  writer.ue(1).ue(0);
  // Inter tools
  writer.u(1, 0, 1, 1, 1, 1, 1, 1, 1, 0, 1, 1).ue(0).u(1, 1);
  writer.u(1, 1).ue(0).u(1, 1, 1, 1, 1).u(1, 1, 1, 1).ue(1, 0);
  // Intra tools, palette, block copy, deblocking by brightness, scaling lists, virtual boundaries
  writer.u(1, 1, 1, 1, 1, 1, 0, 1).ue(1).u(1, 1).ue(2);
  writer.u(1, 1).u(2, 1).se(1, 1).ue(1).se(-1).ue(1).u(1, 1, 1, 1, 0);
  writer.u(1, 1, 1).ue(1, 3, 0);
  // Timing and buffer model
  writer.u(1, 1).u(32, 1001, 60000).u(1, 1, 1, 0, 1).u(8, 0).u(4, 1, 2, 3).ue(1);
  writer.u(1, 1).u(1, 0, 0);
  const bufferSizes = () => writer.ue(1, 2, 3, 4).u(1, 0).ue(5, 6, 7, 8).u(1, 0);
  bufferSizes();
  bufferSizes();
  writer.u(1, 1).ue(0);
  bufferSizes();
  bufferSizes();
  writer.u(1, 0, 1).ue(9).align();
  writer.u(4, 0b1000).u(1, 1, 0).u(8, 255).u(16, 4, 3).u(1, 1, 0).u(1, 1).u(8, 9, 16, 9).u(1, 1, 0);
  return writer.u(1, 1).align().u(1, 0).toNal();
}

test("reads a set that uses everything, to its end", () => {
  const sps = VvcSpsParser.parse(makeFullSps());
  expect(sps).toMatchObject({
    width: 1920,
    height: 1080,
    bitdepth: 10,
    chroma_format_string: "4:2:0",
    codec: "vvc1.1.H83",
    profile_string: "MAIN_10",
    level_string: "5.1",
    sps_num_ref_pic_lists: [2, 1],
    hrd_cpb_cnt_minus1: 1,
    fps: 60000 / 1001,
  });
  expect(describeColorInfo(sps.color_info)).toBe("(pc bt2020nc/bt2020/smpte2084)");
});

/** One plane, no profile, no timing, hardly a tool. */
function makePlainSps(): Uint8Array {
  const writer = new BitWriter()
    .u(8, ...spsHeader)
    .u(4, 0, 0)
    .u(3, 0)
    .u(2, 0, 0)
    .u(1, 0);
  writer.u(1, 0, 0).ue(64, 48).u(1, 1).ue(1, 0, 0, 3).u(1, 0).ue(0);
  writer.u(1, 0, 0).u(4, 0).u(1, 0).u(2, 0, 0);
  writer.ue(0).u(1, 0).ue(0, 0, 0, 0); // Partitioning
  writer.u(1, 0, 0, 0, 0, 0, 0); // Transforms and filters
  writer.u(1, 0, 0, 0, 0, 1).ue(1, 1, 4).u(1, 1); // One list of one picture
  writer.u(1, 0, 0, 0, 0, 0, 0, 0).ue(5).u(1, 0, 0, 0, 0).ue(0); // Inter tools
  writer.u(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0); // Intra tools, virtual boundaries
  writer.u(1, 0, 1).ue(4).align().u(1, 1, 0, 0, 0, 0, 0, 1).u(8, 1, 1, 1).u(1, 0, 0, 1);
  return writer.align().u(1, 0).toNal();
}

test("reads a plain set", () => {
  const sps = VvcSpsParser.parse(makePlainSps());
  expect(sps).toMatchObject({ width: 63, height: 45, chroma_format_string: "Monochrome", fps: 0 });
  expect(describeColorInfo(sps.color_info)).toBe("(tv bt709)");
});

const vps = new BitWriter().u(8, 0, 0x71).u(4, 6, 0).toNal();
const pps = new BitWriter().u(8, 0, 0x81).u(6, 3).u(4, 1).u(1, 0).ue(64, 48).u(1, 1).ue(1, 0, 0, 3);
const sei = Uint8Array.of(0, 0xb9, 1, 0x80);

/** A decoder's capabilities (which have no count), then the sets and a message, after `head`. */
function makeRecord(...head: number[]): Uint8Array {
  const writer = new BitWriter()
    .u(8, ...head)
    .u(8, 13)
    .u(16, 3)
    .u(8, 0, 0x69, 0x80);
  for (const unit of [vps, makePlainSps(), pps.toNal(), sei]) {
    writer
      .u(8, 0x80 | (unit[1] >> 3))
      .u(16, 1, unit.length)
      .u(8, ...unit);
  }
  return writer.toBytes();
}

/** Of three sub-layers, one with a level, and one sub-profile; then the largest picture's size. */
const profile = (flags: number) => [1, 2, 83, 0xaa, flags, 80, 1, 0, 0, 0, 7, 0, 64, 0, 48, 0, 0];

test.each([
  ["vvcC without a profile", VideoConfig.parseVvcC, [0, 0, 0, 0, 0xfe, 5]],
  [
    "vvcC with a profile",
    VideoConfig.parseVvcC,
    [0, 0, 0, 0, 0xff, 0, 0x31, 0x5f, ...profile(0x80), 5],
  ],
  [
    "vvcC with flags aside",
    VideoConfig.parseVvcC,
    [0, 0, 0, 0, 0xff, 0, 0x31, 0x5f, ...profile(0x02), 5],
  ],
  ["bv2C", VideoConfig.parseBV2C, new Array<number>(19).fill(0xff)],
  ["qrLC", VideoConfig.parseQrLC, new Array<number>(6).fill(0xff)],
])("finds the sets in %s", (name, parse, head) => {
  const { paramSets } = parse(logger, makeRecord(...head));
  expect(paramSets.vpsList).toEqual([{ vps_id: 6, data: vps }]);
  expect(paramSets.sps).toMatchObject({ width: 63, height: 45 });
  expect(paramSets.pps).toMatchObject({ pps_id: 3, sps_id: 1, pps_conf_win_bottom_offset: 3 });
  const { units } = VideoConfig.vvcDecoderConfigToSample(paramSets, 0);
  expect(units.map(({ type }) => type)).toEqual(
    name === "qrLC" ? [13, 14, 15, 16, 23] : [14, 15, 16],
  );
  expect(VideoConfig.onVVCPPSNalu(pps.toNal(), paramSets)).toBe(false);
  expect(VideoConfig.onVVCSPSNalu(makeFullSps(), paramSets)).toBe(true);
});

test("survives damaged sets", () => {
  for (const sps of [makeFullSps(), makePlainSps()]) {
    for (const nal of damagedCopies(sps, 10000)) VvcSpsParser.parse(nal);
  }
  for (const nal of damagedCopies(pps.toNal(), 1000)) VvcPpsParser.parse(nal);
  for (const record of damagedCopies(makeRecord(0, 0, 0, 0, 0xfe, 5), 2000)) {
    try {
      VideoConfig.parseVvcC(logger, record);
    } catch (error) {
      expect(String(error)).toContain("out of range");
    }
  }
});
