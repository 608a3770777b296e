/**
 * With two lines per page, the film's captions aren't those of the editor, which has one for each segment: a
 * long one takes both lines, and the first line of a page stays while the second is spoken.
 */

import { endsSentence } from "#app/contract";
import type { Edit } from "../../model/edit.ts";
import { filmStretches, lengthOf, roundTime } from "../../model/film-time.ts";
import {
  looksOf,
  sealModel,
  type TextClip,
  type TrackModel,
  withSource,
} from "../../model/track-model.ts";
import { captionLines, lineOf, type ShownLine, shownLines } from "./captions.ts";
import type { TranscriptSegment, TranscriptWord } from "./transcript.ts";
import { isCaptionWord } from "./words.ts";

/** In seconds. Over a longer one the first line doesn't stay for the second. */
const LONGEST_PAUSE = 2;

/** Gives the lines that a text needs, and the same list for the same lines. */
type BreakText = (text: string) => readonly string[];

/** The draft with its captions as the film shows them. */
export function layOutPages({ draft, transcript }: Edit, breakText: BreakText): TrackModel {
  const captions = transcript.map((segment) => linesOf(segment, breakText));
  const lines = shownLines(captions.flat(), filmStretches(draft.main));
  const places = placesOf(lines, captions);
  const clips = captionLines(
    lines,
    draft.subtitle[0] ?? [],
    looksOf(draft).captions,
    (index) => places[index],
  );
  const subtitle = clips.map((clip, index) =>
    places[index] < places[index + 1] ? untilPageEnds(clip, clips[index + 1]) : clip,
  );
  return sealModel({ ...draft, subtitle: [subtitle] });
}

/**
 * On which line of its page each one stands, 0 or 1. A page begins with each caption that needs both lines,
 * and with each sentence that goes on after its first line: else one odd line would tear all that follow.
 */
function placesOf(
  lines: readonly ShownLine[],
  captions: readonly (readonly TranscriptSegment[])[],
): number[] {
  const captionOf = new Map(captions.flatMap((own) => own.map((segment) => [segment, own])));
  const isSameCaption = (line?: ShownLine, next?: ShownLine) =>
    line && next && captionOf.get(line.segment) === captionOf.get(next.segment);
  const places: number[] = [];
  lines.forEach((line, index) => {
    const before = lines[index - 1];
    const next = lines[index + 1];
    const beginsCaption = !isSameCaption(before, line) && isSameCaption(line, next);
    const beginsSentence = isSentenceOver(before, line) && !isSentenceOver(line, next);
    const isOnSecondLine = places[index - 1] === 0 && !beginsCaption && !beginsSentence;
    places.push(isOnSecondLine ? 1 : 0);
  });
  return places;
}

/** Whether a line ends with its sentence, as the first and the last line do. */
function isSentenceOver(line?: ShownLine, next?: ShownLine): boolean {
  const last = line?.segment.words.findLast(isCaptionWord);
  const first = next?.segment.words.find(isCaptionWord);
  return !last || !first || endsSentence(last.text.trim() + last.punctuation.trim(), first.text);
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

function untilPageEnds(firstLine: TextClip, secondLine: TextClip): TextClip {
  const { startTime, endTime } = firstLine.base.base.displayRange;
  const second = secondLine.base.base.displayRange;
  if (second.startTime - endTime > LONGEST_PAUSE) return firstLine;
  const displayRange = { startTime, endTime: second.endTime };
  const duration = roundTime(lengthOf(displayRange));
  return withSource(firstLine, {
    duration,
    clipRange: { startTime: 0, endTime: duration },
    displayRange,
  });
}
