import type { Logger } from "#logging";
import type { EngineEmitter } from "#player/base";
import type { PipelineEvents } from "../../records/payloads.ts";
import type { RemuxConfig, TransmuxData, TypeSupported } from "../../records/settings.ts";

export const TAG = "mp4-demuxer";

/** What the readers of coded pictures and sound use of their demuxer. */
export interface CodecContext {
  readonly logger: Logger;
  readonly emitter: EngineEmitter<PipelineEvents>;
  readonly config: RemuxConfig;
  readonly typeSupported: TypeSupported;
  /** Whether pictures are asked for; nothing while that is not known. */
  videoWanted?: boolean;
  /** Seconds: where the bytes that are being read belong. */
  timeOffset: number;
  transmuxData?: TransmuxData;
}
