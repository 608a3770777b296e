/**
 * With two lines per page, the film's captions aren't those of the editor, which has one for each segment: a
 * long one takes both lines, and the first line of a page stays while the second is spoken.
 */

import type { Edit } from "../../model/edit.ts";
import { lengthOf, roundTime } from "../../model/film-time.ts";
import { sealModel, type TextClip, type TrackModel, withSource } from "../../model/track-model.ts";
import { lineOf, updateSubtitleTrackFromTranscript } from "./captions.ts";
import type { TranscriptSegment, TranscriptWord } from "./transcript.ts";
import { isCaptionWord } from "./words.ts";

/** In seconds. Over a longer one the first line doesn't stay for the second. */
const LONGEST_PAUSE = 2;

/** Gives the lines that a text needs, and the same list for the same lines. */
type BreakText = (text: string) => readonly string[];

/** The draft with its captions as the film shows them. */
export function layOutPages({ draft, transcript }: Edit, breakText: BreakText): TrackModel {
  const lines = transcript.flatMap((segment) => linesOf(segment, breakText));
  const { subtitle } = updateSubtitleTrackFromTranscript({ draft, transcript: lines }).draft;
  return sealModel({ ...draft, subtitle: subtitle.map((track) => track.map(untilPageEnds)) });
}

/** Of segments that an edit has left as they are, the lines stay too. */
const known = new WeakMap<
  TranscriptSegment,
  { texts: readonly string[]; lines: TranscriptSegment[] }
>();

function linesOf(segment: TranscriptSegment, breakText: BreakText): TranscriptSegment[] {
  const texts = breakText(lineOf(segment)?.text ?? "");
  if (texts.length < 2) return [segment];
  const last = known.get(segment);
  if (last?.texts === texts) return last.lines;
  const lines = splitIntoLines(segment, texts);
  known.set(segment, { texts, lines });
  return lines;
}

function splitIntoLines(segment: TranscriptSegment, texts: readonly string[]): TranscriptSegment[] {
  const lines: TranscriptWord[][] = texts.map(() => []);
  let line = 0;
  let lettersLeft = lettersIn(texts[0]);
  for (const word of segment.words) {
    while (isCaptionWord(word) && lettersLeft <= 0 && line < texts.length - 1) {
      line++;
      lettersLeft += lettersIn(texts[line]);
    }
    if (isCaptionWord(word)) lettersLeft -= lettersIn(word.text);
    lines[line].push(word);
  }
  return lines.map((words) => ({ ...segment, words }));
}

/** Only some of the punctuation is shown. */
function lettersIn(text: string): number {
  return text.match(/[\p{L}\p{N}]/gu)?.length ?? 0;
}

function untilPageEnds(caption: TextClip, index: number, captions: TextClip[]): TextClip {
  const isFirstLine = index % 2 === 0;
  const second = captions[index + 1]?.base.base.displayRange;
  const { startTime, endTime } = caption.base.base.displayRange;
  if (!isFirstLine || !second || second.startTime - endTime > LONGEST_PAUSE) return caption;
  const displayRange = { startTime, endTime: second.endTime };
  const duration = roundTime(lengthOf(displayRange));
  return withSource(caption, {
    duration,
    clipRange: { startTime: 0, endTime: duration },
    displayRange,
  });
}
