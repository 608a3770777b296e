/** The caption clips of a transcript: one for each line, from its first to its last kept word. */

import { endsSentence } from "#app/contract";
import { ModelUtility } from "#editor-kernel/draft";
import { DefaultSubtitleSetting } from "../../model/default-subtitle-setting.ts";
import type { Edit } from "../../model/edit.ts";
import {
  type FilmStretch,
  filmStretches,
  isSameRange,
  lengthOf,
  roundTime,
  timelineClock,
} from "../../model/film-time.ts";
import { newTextClip } from "../../model/new-clips.ts";
import { looksOf, sealModel, type TextClip, type TimeRange } from "../../model/track-model.ts";
import type { TranscriptSegment, TranscriptWord } from "./transcript.ts";
import { isCaptionWord, wordsToSentence } from "./words.ts";

/** The edit with its captions built anew, in the look that they have. */
export function updateSubtitleTrackFromTranscript({ draft, transcript }: Edit): Edit {
  const film = filmStretches(draft.main);
  const keptLooks = looksOf(draft);
  const captions = buildCaptions(transcript, film, draft.subtitle[0] ?? [], keptLooks.captions);
  return { draft: sealModel({ ...draft, subtitle: [captions], keptLooks }), transcript };
}

/**
 * The captions in the look of the present ones, which may take turns on two lines. `kept` are the first
 * two that there were before a cut, for when there are too few to tell the look from.
 */
export function buildCaptions(
  transcript: readonly TranscriptSegment[],
  film: readonly FilmStretch[],
  present: readonly TextClip[],
  kept: readonly TextClip[],
): TextClip[] {
  return captionLines(shownLines(transcript, film), present, kept, (index) => index % 2);
}

/** A segment that the film still says, with its time there. */
export interface ShownLine {
  segment: TranscriptSegment;
  text: string;
  range: TimeRange;
}

export function shownLines(
  transcript: readonly TranscriptSegment[],
  film: readonly FilmStretch[],
): ShownLine[] {
  const clock = timelineClock(film);
  const shown: ShownLine[] = [];
  let free = 0;
  for (const segment of transcript) {
    const line = lineOf(segment);
    if (!line) continue;
    const startTime = Math.max(clock(line.begin_time / 1000), free);
    const endTime = clock(line.end_time / 1000);
    if (endTime <= startTime) continue;
    free = endTime;
    shown.push({ segment, text: line.text, range: { startTime, endTime } });
  }
  return shown;
}

/**
 * A caption for each line, in the look of the present ones or else of the kept ones.
 * @param placeOf tells on which of two lines each stands, 0 or 1
 */
export function captionLines(
  lines: readonly ShownLine[],
  present: readonly TextClip[],
  kept: readonly TextClip[],
  placeOf: (index: number) => number,
): TextClip[] {
  const look = present[0] ?? kept[0] ?? plainCaption();
  const isLookKept = kept[0]?.base.propertyKeyFrames === look.base.propertyKeyFrames;
  const secondLine = present[1] ?? (isLookKept ? kept[1] : undefined) ?? look;
  const patterns = [look, onLineOf(secondLine, look)];
  return lines.map(({ text, range }, index) =>
    captionLike(patterns[placeOf(index)], text, range, present[index]),
  );
}

/** A caption's look on the line of another one. */
function onLineOf({ base: { propertyKeyFrames } }: TextClip, look: TextClip): TextClip {
  return { ...look, base: { ...look.base, propertyKeyFrames } };
}

/** What a segment says. */
interface Line {
  text: string;
  /** Milliseconds of the film. */
  begin_time: number;
  end_time: number;
}

/** What a segment says stays the same as long as the segment does. */
const lines = new WeakMap<TranscriptSegment, Line | null>();

export function lineOf(segment: TranscriptSegment): Line | null {
  const known = lines.get(segment);
  if (known !== undefined) return known;
  const words = segment.words.filter(isCaptionWord);
  const first = words[0];
  const last = words.at(-1);
  const text = wordsToSentence(words.map(withFullStop));
  const line =
    text && first && last ? { text, begin_time: first.begin_time, end_time: last.end_time } : null;
  lines.set(segment, line);
  return line;
}

/** Captions show no punctuation, but for what parts two sentences on one line. */
function withFullStop(word: TranscriptWord, place: number, words: TranscriptWord[]) {
  const next = words[place + 1];
  const text = word.text.trim() + word.punctuation.trim();
  return next && endsSentence(text, next.text) ? { text } : word;
}

/** A caption in the look of another one. It shares all it can with the clip that was there before. */
function captionLike(
  pattern: TextClip,
  text: string,
  range: TimeRange,
  present: TextClip | undefined,
): TextClip {
  const { propertyKeyFrames } = pattern.base;
  const isSaid = present !== undefined && textOf(present) === text;
  if (
    isSaid &&
    isSameRange(present.base.base.displayRange, range) &&
    present.base.propertyKeyFrames === propertyKeyFrames
  )
    return present;
  const duration = roundTime(lengthOf(range));
  return {
    ...pattern,
    type: "subtitle",
    base: {
      ...pattern.base,
      base: {
        id: present?.base.base.id ?? ModelUtility.generateAssetId(),
        duration,
        clipRange: { startTime: 0, endTime: duration },
        displayRange: range,
      },
      compInfo: isSaid ? present.base.compInfo : withText(pattern.base.compInfo, text),
    },
  };
}

function textOf({ base }: TextClip): string | undefined {
  return base.compInfo.layerInfos[0].textInfo.text;
}

function withText(compInfo: TextClip["base"]["compInfo"], text: string) {
  const [first, ...others] = compInfo.layerInfos;
  const layerInfos = [{ ...first, textInfo: { ...first.textInfo, text } }, ...others];
  return { ...compInfo, layerInfos };
}

/** A caption without a style: at the bottom of the frame, readable on any film. */
export function plainCaption(): TextClip {
  const { fontId, stroke, lineSpace } = DefaultSubtitleSetting;
  const range = { startTime: 0, endTime: 0 };
  const caption = newTextClip(
    { ...range, text: "", fontId, positionY: 88, scale: 5.8 },
    "subtitle",
  );
  const { textInfo } = caption.base.compInfo.layerInfos[0];
  textInfo.stroke = [stroke];
  textInfo.lineSpace = lineSpace;
  return caption;
}
