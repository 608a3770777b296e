/** What becomes of an edit when words are deleted or restored. */

import { WordState } from "#app/contract";
import type { Edit } from "../../model/edit.ts";
import { cutFilm, restoreFilm } from "../../model/film-cuts.ts";
import { filmStretches } from "../../model/film-time.ts";
import { followFilm } from "../../model/overlays.ts";
import { looksOf, sealModel, type TimeRange } from "../../model/track-model.ts";
import { isBrollIndicator } from "./broll-indicator.ts";
import { updateSubtitleTrackFromTranscript } from "./captions.ts";
import type { TranscriptSegment, TranscriptWord, WordAddress } from "./transcript.ts";
import { SMALLEST_HOLE } from "./words.ts";

/**
 * The edit with these words cut from the film or put back: the film, its captions and everything over it
 * follow.
 */
export function changeWordStates(
  edit: Edit,
  words: readonly WordAddress[],
  state: WordState,
): Edit {
  const { draft, transcript } = edit;
  const changed = words.filter(({ segmentIndex, wordIndex }) => {
    const word = transcript[segmentIndex]?.words[wordIndex];
    return word !== undefined && word.state !== state;
  });
  if (changed.length === 0) return edit;

  const [film = [], ...otherTracks] = draft.main;
  const keptLooks = looksOf(draft);
  const stretches = filmRanges(transcript, changed);
  const newFilm =
    state === WordState.DELETED
      ? cutFilm(film, stretches)
      : restoreFilm(film, stretches, keptLooks.film);
  const main = [newFilm, ...otherTracks];
  const before = filmStretches(draft.main);
  const after = filmStretches(main);

  const newTranscript = withStates(transcript, changed, state);
  const overlays = followFilm(draft, before, after, filmTimesOfMarks(transcript, changed));
  const changedDraft = sealModel({ ...draft, main, ...overlays, keptLooks });
  return updateSubtitleTrackFromTranscript({ draft: changedDraft, transcript: newTranscript });
}

/** The transcript with these words in another state; segments without any of them stay the same objects. */
export function withStates(
  transcript: readonly TranscriptSegment[],
  words: readonly WordAddress[],
  state: WordState,
): TranscriptSegment[] {
  const changed = [...transcript];
  for (const { segmentIndex, wordIndex } of words) {
    const segment = changed[segmentIndex];
    if (segment === transcript[segmentIndex])
      changed[segmentIndex] = { ...segment, words: [...segment.words] };
    const { words: list } = changed[segmentIndex];
    list[wordIndex] = { ...list[wordIndex], state };
  }
  return changed;
}

/** Where the words stand for which `test` holds. */
export function addressesOf(
  transcript: readonly TranscriptSegment[],
  test: (word: TranscriptWord) => boolean,
): WordAddress[] {
  return transcript.flatMap(({ words }, segmentIndex) =>
    words.flatMap((word, wordIndex) => (test(word) ? { segmentIndex, wordIndex } : [])),
  );
}

/** What the film says during these words, in its order; words that follow one another make one range. */
export function filmRanges(
  transcript: readonly TranscriptSegment[],
  words: readonly WordAddress[],
): TimeRange[] {
  const ranges: TimeRange[] = [];
  const inOrder = words.toSorted(
    (a, b) => a.segmentIndex - b.segmentIndex || a.wordIndex - b.wordIndex,
  );
  for (const { segmentIndex, wordIndex } of inOrder) {
    const word = transcript[segmentIndex].words[wordIndex];
    const next =
      transcript[segmentIndex].words[wordIndex + 1] ?? transcript[segmentIndex + 1]?.words[0];
    const startTime = word.begin_time / 1000;
    const endTime = endOfWord(word, next) / 1000;
    const last = ranges.at(-1);
    if (last && startTime <= last.endTime) last.endTime = Math.max(last.endTime, endTime);
    else if (startTime < endTime) ranges.push({ startTime, endTime });
  }
  return ranges;
}

/** A word ends where the next one begins, unless something else lies between them. */
function endOfWord(word: TranscriptWord, next: TranscriptWord | undefined): number {
  return next && next.begin_time - word.end_time <= SMALLEST_HOLE ? next.begin_time : word.end_time;
}

/** For marked clips, the moment of the film at which their word begins. */
function filmTimesOfMarks(
  transcript: readonly TranscriptSegment[],
  words: readonly WordAddress[],
): Map<number, number> {
  const times = new Map<number, number>();
  for (const { segmentIndex, wordIndex } of words) {
    const { brolls = [], begin_time } = transcript[segmentIndex].words[wordIndex];
    for (const mark of brolls.filter(isBrollIndicator))
      times.set(mark.trackPosition.assetId, begin_time / 1000);
  }
  return times;
}
