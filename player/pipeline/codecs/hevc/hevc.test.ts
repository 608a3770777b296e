import { expect, test } from "vitest";
import { Logger } from "#logging";
import { type CodecType, describeColorInfo } from "#player/base";
import { BitWriter } from "#player/testing/bit-writer";
import { damagedCopies } from "#player/testing/damage";
import { encode } from "#player/testing/encode";
import { VideoConfig } from "../video-config.ts";
import { HevcPpsParser } from "./pps.ts";
import { HevcSpsParser } from "./sps.ts";
import { HevcVpsParser } from "./vps.ts";

const logger = new Logger().setLevel("none");

const encodings: [what: string, profile: string, source: string, options: string][] = [
  ["Main, cropped", "Main", "s=322x182:r=30000/1001", "-x265-params bframes=0"],
  [
    "scaling lists, two sub-layers",
    "Main",
    "s=1920x1080",
    "-x265-params scaling-list=default:temporal-layers=1",
  ],
  [
    "Main 10, high tier, VUI",
    "Main 10",
    "s=320x180:r=50,setsar=4/3",
    "-pix_fmt yuv420p10le -color_range pc -colorspace bt709 -color_primaries bt709 -color_trc bt709 -x265-params level-idc=4.1:high-tier=1",
  ],
  ["4:2:2", "Rext", "s=322x181", "-pix_fmt yuv422p"],
  [
    "4:4:4, odd size, its scaling lists",
    "Rext",
    "s=321x181",
    "-pix_fmt yuv444p -x265-params scaling-list=default:wpp=0",
  ],
  ["one plane", "Rext", "s=320x180", "-pix_fmt gray"],
  ["interlaced", "Main", "s=720x576", "-x265-params interlace=tff"],
];

test.each(encodings)("reads %s like ffprobe", async (_what, profile, source, options) => {
  const args = ["-c:v", "libx265", "-preset", "fast", "-pix_fmt", "yuv420p", ...options.split(" ")];
  const { probed, record } = await encode(`testsrc=${source}`, "hvcC", args);
  const { paramSets } = VideoConfig.parseHVCC(logger, record);
  const { sps } = paramSets;
  if (!sps) throw new Error("No SPS was found.");

  expect([sps.width, sps.height]).toEqual([probed.width, probed.height]);
  expect(sps.profile_string).toBe(profile);
  expect(sps.bit_depth_luma).toBe(probed.pix_fmt.endsWith("10le") ? 10 : 8);
  expect(sps.chroma_format_string).toBe(probed.pix_fmt === "yuv444p" ? "4:4:4" : "4:2:0");
  expect(Number(sps.level_string)).toBe(probed.level / 30);
  expect(`${sps.sar.width}:${sps.sar.height}`).toBe(probed.sample_aspect_ratio);
  const [rate, scale] = probed.r_frame_rate.split("/").map(Number);
  expect(sps.fps).toBeCloseTo(rate / scale, 6);
  if (probed.color_primaries) expect(describeColorInfo(sps.color_info)).toBe("(pc bt709)");
  // Profile to level, then chroma format and bit depths, as the muxer wrote them.
  const written = VideoConfig.generateHVCC(logger, paramSets);
  if (!written) throw new Error("A set is missing.");
  expect(written.subarray(0, 15)).toEqual(record.subarray(0, 15));
  expect(written.subarray(16, 19)).toEqual(record.subarray(16, 19));
  expect(written[15]).toBe(options.includes("wpp=0") ? 0xfd : 0xff);
  expect(VideoConfig.parseHVCC(logger, written).paramSets.sps).toEqual(sps);
});

/** Profile, tier, compatibility flags 1 and 2, first constraint byte. */
function profile(writer: BitWriter, tier = 0): BitWriter {
  return writer.u(2, 0).u(1, tier).u(5, 1).u(32, 0x60000000).u(8, 0x90, 0, 0, 0, 0, 0);
}

interface SpsOptions {
  tier?: number;
  shortTermSets?: number;
  codecType?: CodecType;
}

/** Three sub-layers, the first with a profile and a level, the second with a level. */
function makeSps({ tier, shortTermSets = 3, codecType = "hevc" }: SpsOptions = {}): Uint8Array {
  const writer = new BitWriter().u(8, 0x42, 1).u(4, 2).u(3, 2).u(1, 1);
  profile(writer, tier).u(8, 93).u(2, 0b11, 0b01, 0, 0, 0, 0, 0, 0);
  profile(writer).u(8, 60, 63);
  writer.ue(1, 1, 1288, 720).u(1, 1).ue(2, 2, 0, 0).ue(0, 0, 4);
  writer.u(1, 1).ue(1, 0, 0, 2, 0, 0, 4, 2, 0);
  writer.ue(0, 3);
  if (codecType !== "hevc") writer.ue(...(codecType === "qrx3" ? [] : [9]), 1, 5, 6);
  writer.ue(1, 3, 0, 0).u(1, 1, 0, 0, 0, 0);
  writer.ue(shortTermSets);
  if (shortTermSets > 64) return writer.toNal();
  writer.ue(1, 1, 0).u(1, 1).ue(0).u(1, 1); // One picture before, one behind
  writer.u(1, 1, 0).ue(0).u(1, 1, 0, 0, 0, 1); // From these: used, dropped, kept for later
  writer.u(1, 1, 0).ue(0).u(1, 1, 1, 1); // Two pictures were left
  writer.u(1, 1).ue(2).u(9, 3, 4).u(1, 0, 0); // Two long-term pictures
  writer.u(1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 1).u(32, 1001, 24000).u(1, 0);
  return writer.toNal();
}

test.each<[CodecType, string]>([
  ["hevc", "hev1.1.6.H93.90"],
  ["qrx3", "qrx3.1.6.H93.90"],
  ["qrx4", "qrx4.1.6.H93.90"],
])("reads the sub-layers and reference sets of %s", (codecType, codec) => {
  expect(HevcSpsParser.parse(makeSps({ codecType, tier: 1 }), codecType)).toMatchObject({
    vps_id: 2,
    sps_id: 1,
    codec,
    profile_string: "Main",
    level_string: "3.1",
    width: 1280,
    height: 720,
    ctb_width: 21,
    ctb_height: 12,
    log2_ctb_size: 6,
    log2_min_tb_size: 3,
    log2_max_trafo_size: 6,
    log2_max_poc_lsb: 8,
    temporal_layer: [2, 3, 5].map((size) => ({ max_dec_pic_buffering: size })),
    fps: 24000 / 1001,
    ptl: {
      sub_layer_ptl: [{ profile_string: "Main", level_string: "2" }, { level_string: "2.1" }],
    },
  });
});

test("keeps what it read of a set beyond the standard's limits", () => {
  const sps = HevcSpsParser.parse(makeSps({ shortTermSets: 65 }));
  expect(sps).toMatchObject({ width: 1280, bit_depth_luma: 8, codec: "", profile_string: "" });
});

function makeVps(reserved = 0xffff): Uint8Array {
  const writer = new BitWriter().u(8, 0x40, 1).u(4, 5).u(2, 3).u(6, 0).u(3, 1).u(1, 1);
  profile(writer.u(16, reserved)).u(8, 93).u(2, 0, 0, 0, 0, 0, 0, 0, 0);
  writer.u(1, 1).ue(1, 0, 0, 4, 2, 0).u(6, 1).ue(1).u(1, 1, 0);
  return writer.u(1, 1).u(32, 1, 50).u(1, 0, 0).toNal();
}

test("reads the frame rate of a video parameter set", () => {
  expect(HevcVpsParser.parse(logger, makeVps())).toMatchObject({ vps_id: 5, fps: 50 });
  expect(HevcVpsParser.parse(logger, makeVps(0xfffe))).toMatchObject({ vps_id: 5, fps: 0 });
});

test("hands the SEI units of a record to the decoder first", () => {
  const units = [makeVps(), makeSps(), Uint8Array.of(0x44, 1, 0xc1), Uint8Array.of(0x4e, 1, 5)];
  const record = new BitWriter().u(8, ...new Uint8Array(22), units.length);
  for (const unit of units)
    record
      .u(8, unit[0] >> 1)
      .u(16, 1, unit.length)
      .u(8, ...unit);
  const { paramSets } = VideoConfig.parseHVCC(logger, record.toBytes());
  const sample = VideoConfig.hevDecoderConfigToSample(paramSets, 40);
  expect(sample).toMatchObject({ originPTS: 40, pts: 0, key: false });
  expect(sample.units.map(({ type }) => type)).toEqual([39, 32, 33, 34]);
  expect(VideoConfig.getDPBHEVC(paramSets)).toBe(5);
  expect(VideoConfig.onHEVCSPSNalu(makeSps(), paramSets)).toBe(false);
});

test("survives damaged sets and records", () => {
  for (const nal of damagedCopies(makeSps(), 10000)) HevcSpsParser.parse(nal);
  for (const nal of damagedCopies(makeVps(), 5000)) HevcVpsParser.parse(logger, nal);
  for (const nal of damagedCopies(Uint8Array.of(0x44, 1, 0xc1, 0x73, 0xc0), 5000)) {
    HevcPpsParser.parse(nal);
  }
  const { paramSets } = VideoConfig.parseHVCC(logger, new Uint8Array(30).fill(0xff));
  expect(VideoConfig.isParamSetsReady(paramSets)).toBe(false);
});
