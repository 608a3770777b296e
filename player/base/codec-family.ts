import { CodecType } from "./enums.ts";

const hevcLike: ReadonlySet<CodecType | undefined> = new Set([
  CodecType.hevc,
  CodecType.qrx3,
  CodecType.qrx4,
  CodecType.qrx5,
  CodecType.qrx6,
]);

const vvcLike: ReadonlySet<CodecType | undefined> = new Set([
  CodecType.vvc,
  CodecType.bvc2,
  CodecType.qrx30,
]);

/** Whether the codec uses the NAL syntax and the parameter sets of HEVC. */
export function isHevcLike(codecType?: CodecType): boolean {
  return hevcLike.has(codecType);
}

/** Whether the codec uses the NAL syntax and the parameter sets of VVC. */
export function isVvcLike(codecType?: CodecType): boolean {
  return vvcLike.has(codecType);
}

/** Whether details of the codec may show in the published media information. */
export function exposesCodecInfo(codecType?: CodecType): boolean {
  return codecType !== undefined && codecType !== CodecType.qrx30 && codecType !== CodecType.bvc2;
}
