import { CodecType } from "#player/base";
import type { Level } from "./level.ts";

/** The sample entries that a codec string may begin with, from the registry of ISO base media files. */
const sampleEntries = {
  video: new Set(
    [
      "avc1 avc2 avc3 avc4 avcp drac dvav dvhe encv hev1 hvc1 mjp2 mp4v mvc1 mvc2 mvc3 mvc4 resv",
      "rv60 s263 svc1 svc2 vc-1 vp08 vp09",
    ].flatMap((line) => line.split(" ")),
  ),
  audio: new Set(
    [
      "a3ds ac-3 ac-4 alac alaw dra1 dts+ dts- dtsc dtse dtsh ec-3 enca g719 g726 m4ae mha1 mha2",
      "mhm1 mhm2 mlpa mp4a Opus samr sawb sawp sevc sqcp ssmv twos ulaw",
    ].flatMap((line) => line.split(" ")),
  ),
};

/** Of several codecs for one track these are the ones to ask for. */
const PREFERRED = /^(avc1|av01|hev1|hvc1|mp4a)/;

const codecTypes: [sampleEntry: string, type: CodecType][] = [
  ["avc1", CodecType.h264],
  ["hev1", CodecType.hevc],
  ["hvc1", CodecType.hevc],
  ["av01", CodecType.av1],
];

const splitList = (codecs: string) => codecs.split(/[ ,]+/);

/** Sorts a list of codecs into those of the level's video, of its sound, and the rest. */
export function splitCodecs(codecs: string, level: Level): void {
  let rest = splitList(codecs);
  for (const kind of ["video", "audio"] as const) {
    const found = rest.filter((codec) => sampleEntries[kind].has(codec.slice(0, 4)));
    const [first] = found;
    if (first === undefined) continue;
    level[`${kind}Codec`] = found.find((codec) => PREFERRED.test(codec)) ?? first;
    rest = rest.filter((codec) => !found.includes(codec));
  }
  level.codec = rest.join(",");
}

/** The video and the audio codec of a list; empty where it names none. */
export function splitV2Codecs(codecs: string): { video: string; audio: string } {
  const list = splitList(codecs);
  return {
    video: list.findLast((codec) => /^(avc1|hev1|hvc1|av01|qrx)/.test(codec)) ?? "",
    audio: list.findLast((codec) => codec.startsWith("mp4a")) ?? "",
  };
}

export function codecTypeFromString(codec: string): CodecType {
  const found = codecTypes.find(([sampleEntry]) => codec.startsWith(sampleEntry));
  return found?.[1] ?? CodecType.unknown;
}
