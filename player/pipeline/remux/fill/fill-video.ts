import {
  CodecType,
  ColorPrimaries,
  ColorRange,
  ColorSpace,
  ColorTransferCharacteristic,
  fromHex,
  TrackId,
  toTimescale,
} from "#player/base";
import { H264NalType } from "../../codecs/shared/unit-types.ts";
import type { VideoSample, VideoUnit } from "../../records/samples.ts";
import type { VideoTrack } from "../../records/tracks.ts";

/** What the pictures lie under: sound, or the pictures that the element doesn't get. */
export interface FillTiming {
  inputTimescale: number;
  samples: readonly Pick<VideoSample, "dts" | "originDTS" | "originPTS">[];
}

const DEFAULT_FPS = 15;
/** In one track; a damaged time stamp may lie a day away. Longer sound gets longer pictures. */
const MAX_PICTURES = 100_000;

/** One black picture of 480 by 270 in H.264 Main profile, level 2.1. */
const sps = fromHex("674d4015eca0f047f58088000003000800000300f078b16cb0");
const pps = fromHex("68ebe3cb20");
const picture = fromHex(
  "658884002ffffef6aefccb2b747e952e1d597bb351f2e84972fd88307d6800000300000302cae1a7eaddb2fcfe30" +
    "0000220001af286872449c34942884e63d78e60000e281",
);

/** AVCDecoderConfigurationRecord: one set of each kind, lengths of four bytes. */
const decConf = Uint8Array.from([
  1,
  sps[1],
  sps[2],
  sps[3],
  0xff,
  0xe1,
  0,
  sps.length,
  ...sps,
  1,
  0,
  pps.length,
  ...pps,
]);

const units: VideoUnit[] = [{ type: H264NalType.H264_NAL_IDR_SLICE, data: picture }];

/** Makes the video track one of black key pictures that covers the samples. */
function getFillTrackBySamples(videoTrack: VideoTrack, timing: FillTiming): VideoTrack | undefined {
  const firstSample = timing.samples.at(0);
  const lastSample = timing.samples.at(-1);
  if (!firstSample || !lastSample) return undefined;
  describeBlackVideo(videoTrack);

  const { inputTimescale, samples } = videoTrack;
  const convert = (time: number) => toTimescale(time, inputTimescale, timing.inputTimescale, true);
  const first = convert(firstSample.dts);
  const last = convert(lastSample.dts);
  const duration = Math.max(
    inputTimescale / videoTrack.fps || inputTimescale / 1000,
    (last - first) / MAX_PICTURES,
  );
  videoTrack.sampleDuration = duration;
  const originDTS = convert(firstSample.originDTS);
  const originPTS = convert(firstSample.originPTS);
  for (let dts = first; dts <= last; dts += duration) {
    samples.push(blackSample(dts, originDTS + dts - first, originPTS + dts - first));
    videoTrack.fillDuration += duration;
  }
  return videoTrack;
}

function blackSample(time: number, originDTS: number, originPTS: number): VideoSample {
  return {
    units,
    dts: time,
    pts: time,
    cts: 0,
    originDTS,
    originPTS,
    key: true,
    size: 0,
    isFill: true,
  };
}

function describeBlackVideo(track: VideoTrack): void {
  Object.assign(track, {
    id: TrackId.video,
    codec: "avc1.4d4015",
    codecType: CodecType.h264,
    profile: "Main",
    level: "2.1",
    codedWidth: 480,
    codedHeight: 270,
    bitDepth: 8,
    chromaFormat: "4:2:0",
    sar: { width: 1, height: 1 },
    fps: track.fps || DEFAULT_FPS,
    colorInfo: {
      colorRange: ColorRange.AVCOL_RANGE_MPEG,
      colourPrimaries: ColorPrimaries.AVCOL_PRI_BT709,
      transferCharacteristics: ColorTransferCharacteristic.AVCOL_TRC_GAMMA22,
      matrixCoefficients: ColorSpace.AVCOL_SPC_UNSPECIFIED,
    },
    duration: Number.POSITIVE_INFINITY,
    outputRaw: false,
    decConf,
  } satisfies Partial<VideoTrack>);
}

/** Black video for media-source buffers that must have a picture. */
export const FillVideo = { getFillTrackBySamples };
