import { isRecord } from "#player/base";
import type { KeyframeEntry, MetadataPayload } from "../../records/payloads.ts";

/** The content of "onMetaData", with the table of key pictures as a list. */
export function readMetadata(content: unknown): MetadataPayload {
  if (!isRecord(content)) return {};
  const { duration, keyframes, ...fields } = content;
  const metadata: MetadataPayload = fields;
  if (typeof duration === "number") metadata.duration = duration;
  if (isRecord(keyframes)) metadata.keyframes = readKeyframes(keyframes);
  return metadata;
}

function readKeyframes({
  times,
  filepositions,
}: Record<string, unknown>): KeyframeEntry[] | undefined {
  if (!Array.isArray(times) || !Array.isArray(filepositions)) return undefined;
  if (times.length !== filepositions.length) return undefined;
  return times.map((time, i) => ({ time: Number(time), position: Number(filepositions[i]) }));
}
