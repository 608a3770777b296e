import type { KeyframeEntry } from "../../records/payloads.ts";
import type { EditOffset } from "./edit-list.ts";
import { cutEncryptionData, type EncryptionBoxes } from "./encryption-boxes.ts";
import type { TimeHeader } from "./movie-boxes.ts";
import { type ListedSamples, Mp4SampleTable } from "./sample-table.ts";
import type { SampleSizes, SampleTableBox, SampleToChunk } from "./sample-table-boxes.ts";

/**
 * Samples of one size need no bytes in the file each, so a few bytes can speak of any number. More
 * than these, which last for hours, are left out.
 */
const MAX_EQUAL_PICTURES = 2 ** 18;
const MAX_EQUAL_SOUNDS = 2 ** 21;

interface Chunks extends SampleToChunk {
  /** Where each chunk begins in the source. */
  positions: Uint32Array | Float64Array;
}

/**
 * Finds the time and the place of each sample. Times begin at 0 for the first picture shown, before
 * the edit list applies. The table has no samples when the movie leaves them to its fragments.
 */
export function buildSampleTable(
  boxes: SampleTableBox,
  { timescale, duration }: TimeHeader,
  edits: EditOffset | undefined,
  isVideo: boolean,
): Mp4SampleTable {
  const { stsd, stsc, stco, stsz } = boxes;
  const table = new Mp4SampleTable();
  // Views would keep the whole index in memory.
  const entries = stsd?.sampleEntrys ?? [];
  table.description = entries.map((entry) => ({ ...entry, data: entry.data.slice() }));
  table.duration = timescale > 0 ? duration / timescale : 0;
  if (stco && stsc && stsz && stsz.sampleCount > 0) {
    if (stsc.sampleToChunkBox.firstChunk.length === 0) {
      throw new Error("mp4 stbl error. sampleToChunkBox undefined");
    }
    const chunks = { ...stsc.sampleToChunkBox, positions: stco.chunkOffset };
    placeSamples(table, boxes, chunks, stsz, timescale, isVideo);
  }
  if (edits) applyEdits(table, edits, timescale);
  table.listed = table.length;
  return table;
}

/**
 * A film has hundreds of thousands of samples, and the code that places them runs once, before it is
 * compiled well: short loops over one column each are several times faster than one over all.
 */
function placeSamples(
  table: Mp4SampleTable,
  { stts, ctts, stss, ...encryption }: SampleTableBox,
  chunks: Chunks,
  { sampleCount, SampleSize }: SampleSizes,
  timescale: number,
  isVideo: boolean,
): void {
  const { sampleCount: durationRuns, sampleDelta } = stts?.timeToSample ?? {};
  if (!durationRuns?.length || !sampleDelta) throw new Error("mp4 stbl error. timeToSample");
  const { sampleCount: offsetRuns, sampleOffset } = ctts?.compositionOffset ?? {};
  if (offsetRuns?.length === 0) throw new Error("mp4 stbl error. compositionOffset");

  const maxEqual = isVideo ? MAX_EQUAL_PICTURES : MAX_EQUAL_SOUNDS;
  const listed =
    typeof SampleSize === "number" ? Math.min(sampleCount, maxEqual) : SampleSize.length;
  const inRuns = countInRuns(chunks);
  const count = Math.min(
    listed,
    inRuns.reduce((sum, samples) => sum + samples, 0),
  );
  const sizes =
    typeof SampleSize === "number"
      ? new Uint32Array(count).fill(SampleSize)
      : SampleSize.subarray(0, count);
  const descriptions = new Uint32Array(table.description.length > 1 ? count : 0);
  spread(inRuns, chunks.sampleDescriptionIndex, descriptions);
  const offsets = new Int32Array(count);
  if (offsetRuns && sampleOffset) spread(offsetRuns, sampleOffset, offsets);
  let samples: ListedSamples = {
    durations: { counts: durationRuns, values: sampleDelta },
    offsets,
    starts: placeInChunks(chunks, sizes),
    sizes,
    keys: listKeys(stss?.sampleNumber, count),
    encryption: listEncryption(encryption, count),
    descriptions,
  };
  if (chunks.positions.includes(0)) samples = leaveOutLost(samples);
  table.list(samples, timescale);

  let last = -1;
  for (const index of samples.keys) {
    if (index === last || index >= table.length) continue;
    last = index;
    const isFirst = table.keyframes.length === 0;
    const time = isFirst ? 0 : Math.round((table.ptsAt(index) / timescale) * 1000) / 1000;
    const entry: KeyframeEntry = { time, position: table.startAt(index) };
    if (isVideo && stss) entry.videoIdx = index;
    table.keyframes.push(entry);
  }
}

/** Writes the value of each sample. The last run goes on for ever. */
function spread(
  counts: ArrayLike<number>,
  values: ArrayLike<number>,
  target: Int32Array | Uint32Array,
): void {
  const last = counts.length - 1;
  let at = 0;
  for (let run = 0; run < last; run++) {
    const value = values[run];
    const end = Math.min(at + counts[run], target.length);
    for (; at < end; at++) target[at] = value;
  }
  target.fill(values[last], at);
}

/** The first chunk behind a run of chunks with equally many samples. The last run goes on to the end. */
function endOfRun({ firstChunk, positions }: Chunks, run: number): number {
  if (run + 1 === firstChunk.length) return positions.length;
  return Math.min(firstChunk[run + 1] - firstChunk[0], positions.length);
}

/** The samples in each run of chunks. */
function countInRuns(chunks: Chunks): Float64Array {
  const counts = new Float64Array(chunks.firstChunk.length);
  let chunk = 0;
  for (let run = 0; run < counts.length; run++) {
    const end = endOfRun(chunks, run);
    if (end <= chunk) continue;
    counts[run] = (end - chunk) * chunks.samplesPerChunk[run];
    chunk = end;
  }
  return counts;
}

/** Where each sample lies; 0 for those of a chunk that has no place. */
function placeInChunks(chunks: Chunks, sizes: Uint32Array): Float64Array {
  const { firstChunk, samplesPerChunk, positions } = chunks;
  const starts = new Float64Array(sizes.length);
  let chunk = 0;
  let index = 0;
  for (let run = 0; run < firstChunk.length; run++) {
    const endChunk = endOfRun(chunks, run);
    const samples = samplesPerChunk[run];
    for (; chunk < endChunk; chunk++) {
      let start = positions[chunk];
      const end = Math.min(index + samples, sizes.length);
      if (start === 0) index = end;
      for (; index < end; index++) {
        starts[index] = start;
        start += sizes[index];
      }
    }
  }
  return starts;
}

/** Samples at which decoding can start; only the first when the file names none. */
function listKeys(numbers: Uint32Array | undefined, count: number): number[] {
  if (!numbers) return [0];
  const keys: number[] = [];
  let next = 0;
  for (let i = 0; i < numbers.length && next < count; i++) {
    const key = Math.max(numbers[i] - 1, next);
    keys.push(key);
    next = key + 1;
  }
  return keys;
}

function listEncryption(boxes: EncryptionBoxes, count: number): ListedSamples["encryption"] {
  if (!boxes.senc) return [];
  return Array.from({ length: count }, cutEncryptionData(boxes));
}

/** Without the samples that have no place. A key frame among them is left to the next sample. */
function leaveOutLost({ durations, starts, ...samples }: ListedSamples): ListedSamples {
  const isPlaced = (_: unknown, index: number) => starts[index] > 0;
  const all = new Uint32Array(starts.length);
  spread(durations.counts, durations.values, all);
  const values = all.filter(isPlaced);
  let at = 0;
  let lost = 0;
  return {
    durations: { counts: new Uint32Array(values.length).fill(1), values },
    offsets: samples.offsets.filter(isPlaced),
    sizes: samples.sizes.filter(isPlaced),
    starts: starts.filter(isPlaced),
    keys: samples.keys.map((key) => {
      for (; at < key; at++) if (starts[at] === 0) lost++;
      return key - lost;
    }),
    encryption: samples.encryption.filter(isPlaced),
    descriptions: samples.descriptions.filter(isPlaced),
  };
}

/**
 * The first picture is at 0 already, so what an edit list cuts off for its composition offset must
 * not be cut off again.
 */
function applyEdits(table: Mp4SampleTable, edits: EditOffset, timescale: number): void {
  const { mediaStart, delay, length } = edits;
  const shownFrom = mediaStart === undefined ? 0 : mediaStart - (table.at(0)?.cts ?? 0);
  const offset = shownFrom - delay;
  const seconds = offset / timescale;
  table.shift(-offset);
  // Films in fragments often don't tell how long they are.
  if (table.duration > 0) table.duration -= seconds;
  if (length !== undefined) endTable(table, delay + length, timescale);
  if (offset >= 0) return;
  for (const entry of table.keyframes.slice(1)) entry.time = Math.max(entry.time - seconds, 0);
}

function endTable(table: Mp4SampleTable, end: number, timescale: number): void {
  table.cutAt(end, timescale);
  table.duration = Math.min(table.duration, end / timescale);
  table.keyframes = table.keyframes.filter(({ videoIdx = 0 }) => videoIdx < table.length);
}
