import { TrackType } from "#player/base";
import { AacParser } from "../../codecs/aac/aac-parser.ts";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import { cutEncryptionData } from "./encryption-boxes.ts";
import type { TrackFragment, TrackRun } from "./fragment-boxes.ts";
import type { FragmentDefaults } from "./movie.ts";
import { SampleClock, shortestDuration } from "./sample-clock.ts";
import type { Mp4SampleTable, SampleSpan } from "./sample-table.ts";

/** Samples whose place counts from the start of the media data that follows. */
export interface UnplacedSamples {
  table: Mp4SampleTable;
  from: number;
  to: number;
}

/**
 * Samples that are all alike need no bytes in the run, so a few bytes can speak of any number. A
 * table that has this many takes no more of them.
 */
const MAX_EQUAL_SAMPLES = 2 ** 18;

/** The samples of one movie fragment: where they lie, in time and in the source. */
export class FragmentReader {
  readonly unplaced: UnplacedSamples[] = [];
  /** Where the next run without an offset begins in the media data. */
  private unplacedEnd = 0;

  /** `position` is that of the moof box. */
  constructor(private readonly position: number) {}

  /**
   * Appends the fragment's samples to the table, behind those of the track's fragment before. Answers
   * when they are decoded.
   */
  read(
    { tfhd, tfdt, trun, ...encryption }: TrackFragment,
    table: Mp4SampleTable,
    track: VideoTrack | AudioTrack,
    { timescale, offset, extension }: FragmentDefaults,
    before: SampleSpan | undefined,
  ): SampleSpan | undefined {
    if (!tfhd || trun.length === 0) return before;
    if (timescale) track.inputTimescale = timescale;
    track.sampleDescIndex = tfhd.sampleDescriptionIndex || extension?.sampleDescriptionIndex;
    if (encryption.senc) track.useSubSampleEnc = encryption.senc.useSubSampleEnc;

    const defaultSize = tfhd.defaultSampleSize || extension?.defaultSampleSize || 0;
    const defaultDuration = tfhd.defaultSampleDuration || extension?.defaultSampleDuration || 0;
    const base = tfhd.baseDataOffset || this.position;
    const nextEncryption = cutEncryptionData(encryption);
    const decodeTime = (tfdt?.baseMediaDecodeTime ?? 0) - offset;
    const clock = startClock(decodeTime, track.inputTimescale, before);
    const first = table.length;
    let written = 0;
    /** Where the run before ended, if that is known. */
    let end: number | undefined;

    for (const run of trun) {
      const isPlaced = run.dataOffset !== 0 || end !== undefined;
      const from = table.length;
      let position = run.dataOffset !== 0 ? base + run.dataOffset : (end ?? this.unplacedEnd);
      const count = countSamples(run, table);
      for (let i = 0; i < count; i++) {
        written = run.sampleDuration[i] ?? (defaultDuration || written);
        if (!written && track.type === TrackType.AUDIO && track.samplerate) {
          written = AacParser.getFrameDuration(track.samplerate, track.inputTimescale);
        }
        const { dts, duration } = clock.take(written);
        const cts = run.sampleCompositionTimeOffset[i] ?? 0;
        const size = run.sampleSize[i] ?? defaultSize;
        table.push({
          dts,
          cts,
          duration,
          start: position,
          size,
          auxiliaryInfo: nextEncryption(),
        });
        position += size;
      }
      if (isPlaced) end = position;
      else {
        this.unplaced.push({ table, from, to: table.length });
        this.unplacedEnd = position;
      }
    }
    return table.spanFrom(first) ?? before;
  }
}

/** Decode times must ascend from one fragment to the next, whatever these say. */
function startClock(
  decodeTime: number,
  timescale: number,
  before: SampleSpan | undefined,
): SampleClock {
  if (!before) return new SampleClock(decodeTime, timescale);
  // The file tells no times, or they have begun anew.
  if (decodeTime <= before.start) return new SampleClock(before.end, timescale);
  // Samples that were written to last too long end where the next ones begin.
  const start = Math.max(decodeTime, before.last + shortestDuration(timescale));
  return new SampleClock(start, timescale, start - decodeTime);
}

function countSamples({ sampleCount, ...run }: TrackRun, { length }: Mp4SampleTable): number {
  const isListed =
    run.sampleDuration.length +
      run.sampleSize.length +
      run.sampleFlags.length +
      run.sampleCompositionTimeOffset.length >
    0;
  return isListed ? sampleCount : Math.min(sampleCount, Math.max(0, MAX_EQUAL_SAMPLES - length));
}
