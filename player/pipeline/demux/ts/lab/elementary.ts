import { Logger } from "#logging";
import { VideoConfig } from "../../../codecs/config-records.ts";
import type { NalEntry } from "../../../codecs/records.ts";
import { concatBytes } from "../../../io/bytes.ts";
import type { CutSamples } from "../../../remux/lab/cut-samples.ts";
import { AUDIO_PID, packUnits, type TimedUnit, VIDEO_PID, writeTs } from "./ts-writer.ts";

const startCode = Uint8Array.of(0, 0, 0, 1);

export interface ElementaryOptions {
  isHevc?: boolean;
  /** Every access unit begins with a delimiter. */
  delimiters?: boolean;
  /** Ticks of the MPEG clock at which the film begins. */
  start?: number;
}

/** A film of H.264 or HEVC and AAC as a transport stream. */
export function toTs(
  film: CutSamples,
  pack: typeof packUnits = packUnits,
  options: ElementaryOptions = {},
): Uint8Array {
  const type = options.isHevc ? 0x24 : 0x1b;
  return writeTs([
    { pid: VIDEO_PID, type, packets: pack(toAccessUnits(film, options)) },
    { pid: AUDIO_PID, type: 0x0f, packets: pack(toAdtsFrames(film, options)) },
  ]);
}

/** The pictures of a film as access units of a byte stream, parameter sets in front of key ones. */
function toAccessUnits(
  { video, videoTimescale, decConf }: CutSamples,
  { isHevc = false, delimiters = true, start = 90_000 }: ElementaryOptions = {},
): TimedUnit[] {
  const sets = isHevc ? readHevcSets(decConf) : readH264Sets(decConf);
  const delimiter = {
    type: 0,
    data: isHevc ? Uint8Array.of(0x46, 1, 0x50) : Uint8Array.of(9, 0xf0),
  };
  const toTicks = (time: number) => start + Math.round((time * 90_000) / videoTimescale);
  return video.map(({ pts, dts, key, units }) => {
    const all = [...(delimiters ? [delimiter] : []), ...(key ? sets : []), ...units];
    const data = concatBytes(all.flatMap((unit) => [startCode, unit.data]));
    return { pts: toTicks(pts), dts: toTicks(dts), data };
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
