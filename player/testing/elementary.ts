import { Logger } from "#logging";
import { concatBytes } from "#player/base";
import type { NalEntry } from "../pipeline/codecs/shared/records.ts";
import { VideoConfig } from "../pipeline/codecs/video-config.ts";
import type { CutSamples } from "./cut-samples.ts";
import { AUDIO_PID, packUnits, type TimedUnit, VIDEO_PID, writeTs } from "./ts-writer.ts";

const withStartCode = ({ data }: { data: Uint8Array }) => [Uint8Array.of(0, 0, 0, 1), data];

export interface ElementaryOptions {
  codec?: "h264" | "hevc" | "av1";
  /** Every access unit begins with a delimiter. */
  delimiters?: boolean;
  /** Ticks of the MPEG clock at which the film begins. */
  start?: number;
}

const streamTypes = { h264: 0x1b, hevc: 0x24, av1: 0x06 };
/** A registration descriptor, "AV01". */
const av1Descriptors = [5, 4, 0x41, 0x56, 0x30, 0x31];

/** A film with AAC as a transport stream. */
export function toTs(
  film: CutSamples,
  pack: typeof packUnits = packUnits,
  options: ElementaryOptions = {},
): Uint8Array {
  const { codec = "h264" } = options;
  const descriptors = codec === "av1" ? av1Descriptors : [];
  const packets = pack(toAccessUnits(film, options));
  return writeTs([
    { pid: VIDEO_PID, type: streamTypes[codec], descriptors, packets },
    { pid: AUDIO_PID, type: 0x0f, packets: pack(toAdtsFrames(film, options)) },
  ]);
}

/** The pictures of a film as access units of a byte stream, parameter sets in front of key ones. */
function toAccessUnits(
  { video, videoTimescale, decConf }: CutSamples,
  { codec = "h264", delimiters = true, start = 90_000 }: ElementaryOptions = {},
): TimedUnit[] {
  const isHevc = codec === "hevc";
  const sets = isHevc ? readHevcSets(decConf) : readH264Sets(decConf);
  const delimiter = {
    type: 0,
    data: isHevc ? Uint8Array.of(0x46, 1, 0x50) : Uint8Array.of(9, 0xf0),
  };
  const toTicks = (time: number) => start + Math.round((time * 90_000) / videoTimescale);
  return video.map(({ pts, dts, key, units }) => {
    const all = [...(delimiters ? [delimiter] : []), ...(key ? sets : []), ...units];
    const bytes = codec === "av1" ? units.map(({ data }) => data) : all.flatMap(withStartCode);
    return { pts: toTicks(pts), dts: toTicks(dts), data: concatBytes(bytes) };
  });
}

function readH264Sets(record: Uint8Array): NalEntry[] {
  const config = VideoConfig.parseAVCC(new Logger(), record);
  return config ? VideoConfig.avcDecoderConfigToNalu(config.paramSets) : [];
}

function readHevcSets(record: Uint8Array): NalEntry[] {
  return VideoConfig.hevDecoderConfigToNalu(VideoConfig.parseHVCC(new Logger(), record).paramSets);
}

/** The sound of a film, AAC at 48 kHz in stereo, with ADTS headers. */
function toAdtsFrames(
  { audio, audioTimescale }: CutSamples,
  { start = 90_000 }: ElementaryOptions = {},
): TimedUnit[] {
  return audio.map(({ unit, pts }) => {
    const time = start + Math.round((pts * 90_000) / audioTimescale);
    const length = unit.length + 7;
    const sizes = [0x80 | (length >> 11), length >> 3, ((length & 7) << 5) | 0x1f];
    const header = Uint8Array.of(0xff, 0xf1, 0x4c, ...sizes, 0xfc);
    return { pts: time, dts: time, data: concatBytes([header, unit]) };
  });
}
