import type { EditOffset } from "./edit-list.ts";
import { cutEncryptionData } from "./encryption-boxes.ts";
import type { TimeHeader } from "./movie-boxes.ts";
import { Mp4SampleTable } from "./sample-table.ts";
import type { SampleSizes, SampleTableBox, SampleToChunk } from "./sample-table-boxes.ts";

/**
 * Samples of one size need no bytes in the file each, so a few bytes can speak of any number. More
 * than these, which last for hours, are left out.
 */
const MAX_EQUAL_PICTURES = 2 ** 18;
const MAX_EQUAL_SOUNDS = 2 ** 21;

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
    const chunks = listChunks(stsc.sampleToChunkBox, stco.chunkOffset.length);
    placeSamples(table, boxes, stco.chunkOffset, chunks, stsz, timescale, isVideo);
  }
  table.listed = table.length;
  if (edits) applyEdits(table, edits, timescale);
  return table;
}

/** The number of samples in each chunk. */
function listChunks(
  { firstChunk, samplesPerChunk }: SampleToChunk,
  chunkCount: number,
): Uint32Array {
  const counts = new Uint32Array(chunkCount);
  let run = 0;
  for (let chunk = 0; chunk < chunkCount; chunk++) {
    while (chunk + firstChunk[0] >= firstChunk[run + 1]) run++;
    counts[chunk] = samplesPerChunk[run];
  }
  return counts;
}

function placeSamples(
  table: Mp4SampleTable,
  { stts, ctts, stss, ...encryption }: SampleTableBox,
  chunkOffsets: ArrayLike<number>,
  chunks: Uint32Array,
  { sampleCount, SampleSize: sizes }: SampleSizes,
  timescale: number,
  isVideo: boolean,
): void {
  const { sampleCount: durationRuns, sampleDelta } = stts?.timeToSample ?? {};
  if (!durationRuns?.length || !sampleDelta) throw new Error("mp4 stbl error. timeToSample");
  const { sampleCount: offsetRuns, sampleOffset } = ctts?.compositionOffset ?? {};
  if (offsetRuns?.length === 0) throw new Error("mp4 stbl error. compositionOffset");

  const durations = readRuns(durationRuns, sampleDelta);
  const offsets = offsetRuns && sampleOffset ? readRuns(offsetRuns, sampleOffset) : () => 0;
  const nextEncryption = cutEncryptionData(encryption);
  const minDuration = Math.ceil(timescale / 1000);
  const maxEqual = isVideo ? MAX_EQUAL_PICTURES : MAX_EQUAL_SOUNDS;
  const count = Math.min(
    typeof sizes === "number" ? Math.min(sampleCount, maxEqual) : sizes.length,
    chunks.reduce((sum, samples) => sum + samples, 0),
  );
  table.reserve(count);
  const syncNumbers = stss?.sampleNumber;
  let nextSync = 0;
  let isKeyframe = !syncNumbers;
  let dts: number | undefined;
  let index = 0;
  for (let chunk = 0; chunk < chunks.length && index < count; chunk++) {
    let start = chunkOffsets[chunk];
    const end = Math.min(index + chunks[chunk], count);
    for (; index < end; index++) {
      if (syncNumbers && index >= syncNumbers[nextSync] - 1) {
        nextSync++;
        isKeyframe = true;
      }
      const duration = Math.max(durations(), minDuration);
      const cts = offsets();
      const auxiliaryInfo = nextEncryption();
      if (start === 0) continue;

      const size = typeof sizes === "number" ? sizes : sizes[index];
      dts ??= 0 - cts;
      if (isKeyframe) {
        const isFirst = table.keyframes.length === 0;
        const time = isFirst ? 0 : Math.round(((dts + cts) / timescale) * 1000) / 1000;
        const videoIdx = isVideo && syncNumbers ? { videoIdx: table.length } : {};
        table.keyframes.push({ time, position: start, ...videoIdx });
        isKeyframe = false;
      }
      table.push({ dts, cts, duration, start, size, auxiliaryInfo });
      dts += duration;
      start += size;
    }
  }
}

/** The value of one sample after the other. The last run goes on for ever. */
function readRuns(counts: ArrayLike<number>, values: ArrayLike<number>): () => number {
  let run = 0;
  let left = counts[0];
  return () => {
    while (left === 0 && run + 1 < counts.length) {
      run++;
      left = counts[run];
    }
    if (left > 0) left--;
    return values[run];
  };
}

/**
 * The first picture is at 0 already, so what an edit list cuts off for its composition offset must
 * not be cut off again.
 */
function applyEdits(table: Mp4SampleTable, edits: EditOffset, timescale: number): void {
  const { mediaStart, delay } = edits;
  const shownFrom = mediaStart === undefined ? 0 : mediaStart - (table.at(0)?.cts ?? 0);
  const offset = shownFrom - delay;
  const seconds = offset / timescale;
  table.shift(-offset);
  table.duration -= seconds;
  if (offset >= 0) return;
  for (const entry of table.keyframes.slice(1)) entry.time = Math.max(entry.time - seconds, 0);
}
