import { readUint32 } from "#player/base";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import type { Mp4Box } from "./boxes.ts";
import { type Descriptor, Mp4DescriptorParser } from "./descriptors.ts";

/** BitRateBox: ISO/IEC 14496-12, 8.5.2.2. */
interface Bitrates {
  bufferSizeDB: number;
  /** Bits a second. */
  maxBitrate: number;
  avgBitrate: number;
}

/** PixelAspectRatioBox: 12.1.4. */
interface PixelAspect {
  hSpacing: number;
  vSpacing: number;
}

export function readBitrates({ data }: Mp4Box): Bitrates | undefined {
  if (!data) return undefined;
  return {
    bufferSizeDB: readUint32(data, 0),
    maxBitrate: readUint32(data, 4),
    avgBitrate: readUint32(data, 8),
  };
}

export function readPixelAspect({ data }: Mp4Box): PixelAspect | undefined {
  return data && { hSpacing: readUint32(data, 0), vSpacing: readUint32(data, 4) };
}

/** ESDBox: ISO/IEC 14496-14, 6.7.2. */
export function readEsDescriptor({ data }: Mp4Box): Descriptor | undefined {
  return data && Mp4DescriptorParser.parseOneDescriptor({ data, pos: 4 });
}

/** Takes over the bit rates of a btrt box, which a track has in thousands. */
export function takeBitrates(track: AudioTrack | VideoTrack, box: Mp4Box): void {
  const bitrates = readBitrates(box);
  if (!bitrates) return;
  track.maxBitrate = bitrates.maxBitrate / 1000;
  track.bitrate = bitrates.avgBitrate / 1000;
}
