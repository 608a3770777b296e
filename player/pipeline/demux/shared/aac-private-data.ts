import type { Logger } from "#logging";
import { timescaleToMs } from "#player/base";
import { AacParser } from "../../codecs/aac/aac-parser.ts";
import type { AudioSample } from "../../records/samples.ts";
import type { RemuxConfig } from "../../records/settings.ts";
import type { AudioTrack } from "../../records/tracks.ts";

/** Adds the private records in an AAC frame to its sample, if the settings ask for them. */
export function addAacPrivateData(
  logger: Logger,
  { enableAacPriv }: RemuxConfig,
  { aacSampleingIndex: index, aot, inputTimescale }: AudioTrack,
  sample: AudioSample,
): void {
  if (!enableAacPriv || index === undefined || aot === undefined) return;
  const found = AacParser.parseAacPriv(logger, sample.unit, index, aot, enableAacPriv);
  if (!found) return;
  const streamTimestamp = timescaleToMs(sample.originPTS, inputTimescale);
  sample.aacPriv = [{ payload: found.priv, streamTimestamp }];
}
