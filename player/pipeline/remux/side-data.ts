import type { KeyTimeEntry } from "../records/payloads.ts";
import type { SamplePrivNal, SampleSei, VideoSample } from "../records/samples.ts";

/** What playback is told about the video samples of a payload, beside the pictures. */
interface VideoSideData {
  keyTime: KeyTimeEntry[];
  sei: SampleSei[];
  privNal: SamplePrivNal[];
}

export function newVideoSideData(): VideoSideData {
  return { keyTime: [], sei: [], privNal: [] };
}

/** `timescale` is that of the sample's times. Answers the sample's key-time entry, if it has one. */
export function collectSideData(
  sample: VideoSample,
  timescale: number,
  { keyTime, sei, privNal }: VideoSideData,
): KeyTimeEntry | undefined {
  if (sample.sei) sei.push(sample.sei);
  if (sample.privNal) privNal.push(sample.privNal);
  if (!(sample.key && !sample.isFill) && !sample.keyTime) return undefined;
  const entry: KeyTimeEntry = {
    key: sample.key,
    pts: sample.pts / timescale,
    cts: (sample.pts - sample.dts) / timescale,
    originPTS: sample.originPTS / timescale,
    ...(sample.lead && { late: sample.lead.sec }),
  };
  keyTime.push(entry);
  return entry;
}
