import type { Logger } from "#logging";
import type { EngineEmitter } from "../../base/emitter.ts";
import { readUint32 } from "../../io/bytes.ts";
import type { RemuxConfig, TransmuxData, TypeSupported } from "../../records/settings.ts";
import type { Mp4Box } from "./boxes.ts";

export const TAG = "mp4-demuxer";

/** What the readers of coded pictures and sound use of their demuxer. */
export interface CodecContext {
  readonly logger: Logger;
  readonly emitter: EngineEmitter;
  readonly config: RemuxConfig;
  readonly typeSupported: TypeSupported;
  /** Whether pictures are asked for; nothing while that is not known. */
  videoWanted?: boolean;
  /** Seconds: where the bytes that are being read belong. */
  timeOffset: number;
  transmuxData?: TransmuxData;
}

/** BitRateBox: ISO/IEC 14496-12, 8.5.2.2. */
export function readBitrates({ data }: Mp4Box) {
  if (!data) return undefined;
  return {
    bufferSizeDB: readUint32(data, 0),
    maxBitrate: readUint32(data, 4),
    avgBitrate: readUint32(data, 8),
  };
}

/** PixelAspectRatioBox: 12.1.4. */
export function readPixelAspect({ data }: Mp4Box) {
  return data && { hSpacing: readUint32(data, 0), vSpacing: readUint32(data, 4) };
}
