import type { TrackModel } from "../../model/track-model.ts";
import { type BrollIndicator, BrollTrackTypes, isBrollIndicator } from "./broll-indicator.ts";
import type { TranscriptSegment, TranscriptWord } from "./transcript.ts";

/** Tells the marks where their clips lie now. Segments in which nothing changes stay the same objects. */
export function relocateMarks(
  transcript: TranscriptSegment[],
  draft: TrackModel,
): TranscriptSegment[] {
  const positions = new Map<number, BrollIndicator["trackPosition"]>();
  for (const trackType of BrollTrackTypes) {
    draft[trackType].forEach((clips, track) => {
      for (const { base } of clips) {
        const { id: assetId, displayRange } = base.base;
        positions.set(assetId, { trackType, track, assetId, startTime: displayRange.startTime });
      }
    });
  }
  if (positions.size === 0) return transcript;
  return changeMarks(transcript, (mark) => {
    const position = positions.get(mark.trackPosition.assetId);
    const { track, startTime } = mark.trackPosition;
    const isSame = !position || (position.track === track && position.startTime === startTime);
    return isSame ? mark : { ...mark, trackPosition: position };
  });
}

/**
 * Replaces every mark by what `change` gives for it, and drops it for nothing. Where nothing changes, the
 * transcript stays the same object, and so the words that the user has selected in it.
 */
export function changeMarks(
  transcript: TranscriptSegment[],
  change: (mark: BrollIndicator) => BrollIndicator | undefined,
): TranscriptSegment[] {
  const changeWord = (word: TranscriptWord): TranscriptWord => {
    if (!word.brolls) return word;
    const brolls = word.brolls.flatMap((entry) =>
      isBrollIndicator(entry) ? (change(entry) ?? []) : [entry],
    );
    return isSameList(brolls, word.brolls) ? word : { ...word, brolls };
  };
  const changed = transcript.map((segment) => {
    if (!segment.words.some(({ brolls }) => brolls)) return segment;
    const words = segment.words.map(changeWord);
    return isSameList(words, segment.words) ? segment : { ...segment, words };
  });
  return isSameList(changed, transcript) ? transcript : changed;
}

function isSameList(a: readonly unknown[], b: readonly unknown[]): boolean {
  return a.length === b.length && a.every((item, index) => item === b[index]);
}
