import { expect, test, vi } from "vitest";
import { Logger } from "#logging";
import { describeColorInfo } from "#player/base";
import { BitWriter } from "#player/testing/bit-writer";
import { damagedCopies } from "#player/testing/damage";
import { encode } from "#player/testing/encode";
import { VideoConfig } from "../video-config.ts";
import { H264PpsParser } from "./pps.ts";
import { H264SpsParser } from "./sps.ts";

const logger = new Logger().setLevel("none");

const encodings: [
  what: string,
  profile: string,
  chroma: string,
  source: string,
  options: string,
][] = [
  ["Baseline, odd cropping", "Baseline", "4:2:0", "s=322x182:r=30000/1001", "-profile:v baseline"],
  ["High, scaling lists", "High", "4:2:0", "s=1920x1080:r=25", "-x264-params cqm=jvt"],
  ["High, one plane", "High", "Unknown", "s=320x180:r=24", "-pix_fmt gray"],
  ["High 10, interlaced", "High10", "4:2:0", "s=1920x1080", "-pix_fmt yuv420p10le -flags +ildct"],
  ["4:2:2", "High422", "4:2:2", "s=322x181:r=50", "-pix_fmt yuv422p"],
  [
    "4:4:4, its scaling lists, VUI",
    "High444",
    "4:4:4",
    "s=321x181:r=60,setsar=4/3",
    "-pix_fmt yuv444p -x264-params cqm=jvt -color_range pc -colorspace bt709 -color_primaries bt709 -color_trc bt709",
  ],
  ["extended aspect ratio", "High", "4:2:0", "s=320x180:r=5,setsar=7/5", "-refs 5"],
];

test.each(encodings)("reads %s like ffprobe", async (_what, profile, chroma, source, options) => {
  const args = [
    "-c:v",
    "libx264",
    "-preset",
    "medium",
    "-pix_fmt",
    "yuv420p",
    ...options.split(" "),
  ];
  const { probed, record } = await encode(`testsrc=${source}`, "avcC", args);
  const config = VideoConfig.parseAVCC(logger, record);
  const sps = config?.paramSets.sps;
  const pps = config?.paramSets.pps;
  if (!config || !sps || !pps) throw new Error("The record was refused.");

  expect(sps.codec_size).toEqual({ width: probed.width, height: probed.height });
  expect(sps.profile_string).toBe(profile);
  expect(sps.chroma_format_string).toBe(chroma);
  expect(sps.bit_depth_luma).toBe(probed.pix_fmt.endsWith("10le") ? 10 : 8);
  expect(sps.level_string).toBe((probed.level / 10).toFixed(1));
  expect(`${sps.sar.width}:${sps.sar.height}`).toBe(probed.sample_aspect_ratio);
  const [rate, scale] = probed.r_frame_rate.split("/").map(Number);
  expect(sps.frame_rate.fps).toBeCloseTo(rate / scale, 6);
  if (probed.color_primaries) expect(describeColorInfo(sps.color_info)).toBe("(pc bt709)");
  const hex = Buffer.from(record.subarray(1, 4)).toString("hex");
  expect(sps.codec).toBe(`avc1.${hex}`);
  expect(pps.cabac).toBe(profile === "Baseline" ? 0 : 1);

  const written = VideoConfig.generateAVCC(logger, config.paramSets);
  expect(written).toEqual(record.subarray(0, written?.length));
});

/** A record of version 1, Main profile, level 3.1. */
function avcc(spsList: Uint8Array[], ppsList: Uint8Array[], lengthSize = 4): Uint8Array {
  const writer = new BitWriter().u(8, 1, 77, 0, 31, 0xfc | (lengthSize - 1));
  writer.u(8, 0xe0 | spsList.length);
  for (const sps of spsList) writer.u(16, sps.length).u(8, ...sps);
  if (ppsList.length > 0) writer.u(8, ppsList.length);
  for (const pps of ppsList) writer.u(16, pps.length).u(8, ...pps);
  return writer.toBytes();
}

function mainSps(id: number, refFrames = 4): Uint8Array {
  const writer = new BitWriter().u(8, 0x67, 77, 0, 31).ue(id, 0);
  writer.ue(1).u(1, 0).se(-3, 1).ue(2).se(5, -6); // picture order by a cycle of two pictures
  return writer.ue(refFrames).u(1, 0).ue(19, 14).u(1, 1, 1, 0, 0).toNal();
}

/** References 3 and 2, weighted prediction, deblocking and redundant pictures. */
function basicPps(id: number, sliceGroups = (writer: BitWriter) => writer.ue(0)): Uint8Array {
  const writer = sliceGroups(new BitWriter().u(8, 0x68).ue(id, 0).u(1, 0, 1));
  return writer.ue(2, 1).u(1, 1).u(2, 2).se(0, 0, -2).u(1, 1, 0, 1).toNal();
}

test("reads a picture order by cycle", () => {
  expect(H264SpsParser.parse(mainSps(3))).toMatchObject({
    sps_id: 3,
    pic_order_cnt_type: 1,
    offset_for_non_ref_pic: -3,
    offset_for_top_to_bottom_field: 1,
    offset_for_ref_frame: [5, -6],
    ref_frame_count: 4,
    chroma_format_string: "4:2:0",
    codec_size: { width: 320, height: 240 },
    frame_rate: { fixed: true, fps: 0, fps_den: 0, fps_num: 0 },
  });
});

test.each([
  ["interleaved", (writer: BitWriter) => writer.ue(2, 0, 4, 5, 6)],
  ["dispersed", (writer: BitWriter) => writer.ue(2, 1)],
  ["foreground", (writer: BitWriter) => writer.ue(2, 2, 1, 7, 9, 20)],
  ["evolving", (writer: BitWriter) => writer.ue(1, 4).u(1, 1).ue(8)],
  ["explicit", (writer: BitWriter) => writer.ue(2, 6, 4).u(2, 0, 1, 2, 1, 0)],
])("steps over the %s map of slice groups", (_what, sliceGroups) => {
  expect(H264PpsParser.parse(basicPps(7, sliceGroups))).toMatchObject({
    pps_id: 7,
    ref_count: [3, 2],
    weighted_pred: 1,
    weighted_bipred_idc: 2,
    chroma_qp_index_offset: [-2],
    deblocking_filter_parameters_present: 1,
    constrained_intra_pred: 0,
    redundant_pic_cnt_present: 1,
  });
});

test("keeps several sets by their id, the last as current", () => {
  const record = avcc([mainSps(0), mainSps(2, 20)], [basicPps(5)]);
  const sets = VideoConfig.parseAVCC(logger, record)?.paramSets;
  if (!sets) throw new Error("The record was refused.");
  expect(sets.spsList.map((sps) => sps?.sps_id)).toEqual([0, undefined, 2]);
  expect(sets.sps).toBe(sets.spsList[2]);
  expect(VideoConfig.getDPB264(sets)).toBe(16);
  expect(VideoConfig.avcDecoderConfigToNalu(sets).map(({ type }) => type)).toEqual([7, 7, 8]);
  expect(VideoConfig.generateAVCC(logger, sets)).toEqual(record.with(4, 0xff));

  expect(VideoConfig.onH264SPSNalu(mainSps(2, 20), sets)).toBe(false);
  expect(VideoConfig.onH264SPSNalu(mainSps(2, 0), sets)).toBe(true);
  expect(sets.spsList).toHaveLength(1);
  expect(VideoConfig.getDPB264(sets)).toBe(2);
});

test("refuses records that can't be used, and says why", () => {
  const written = vi.spyOn(console, "log").mockReturnValue();
  const talkative = new Logger().setLevel("v");
  const sps = mainSps(0);
  for (const record of [
    new Uint8Array(),
    avcc([sps], [basicPps(0)], 2),
    avcc([], []),
    avcc([sps], []),
  ]) {
    expect(VideoConfig.parseAVCC(talkative, record)).toBeUndefined();
  }
  expect(written.mock.calls.map(([, text]) => text)).toEqual([
    "Invalid AVCDecoderConfigurationRecord",
    "MP4: Strange NaluLengthSizeMinusOne: 1",
    "Invalid H264 SPS count: 0",
  ]);
  written.mockRestore();
  expect(() => VideoConfig.parseAVCC(logger, avcc([sps], []).subarray(0, 7))).toThrow(
    "out of range",
  );
});

test("survives damaged sets", () => {
  for (const nal of damagedCopies(mainSps(1), 5000)) H264SpsParser.parse(nal);
  for (const nal of damagedCopies(
    basicPps(1, (writer) => writer.ue(7, 0)),
    5000,
  )) {
    H264PpsParser.parse(nal);
  }
  const endless = new BitWriter().u(8, 0x67, 77, 0, 31).u(32, 0).u(1, 1).toNal();
  expect(H264SpsParser.parse(endless)).toMatchObject({ codec: "avc1.4d001f", level_string: "3.1" });
});
