import type { Stretch } from "../speech/sound.ts";
import {
  byWorth,
  findSpans,
  type IsLeftOut,
  type LengthRange,
  lengthOf,
  type Span,
  stretchOf,
  worthOf,
} from "./spans.ts";

const MOST_CLIPS = 8;
/** What is worth less than this part of the best clip isn't what was asked for. */
const LEAST_WORTH = 0.5;
/** Clips are to leave something out. */
const MOST_OF_FILM = 0.75;

/** Single spans of a length: the best ones, in the order of the film. */
export function chooseRawClips(moments: Span, isLeftOut: IsLeftOut, range: LengthRange): Span[] {
  const found = byWorth(findSpans(moments, isLeftOut, range), worthOf);
  const least = LEAST_WORTH * (found[0] ? worthOf(found[0]) : 0);
  let rest = MOST_OF_FILM * lengthOf(moments);
  const clips: Span[] = [];
  for (const span of found) {
    if (clips.length === MOST_CLIPS || worthOf(span) < least) break;
    const isTaken = clips.some((clip) => overlap(stretchOf(clip), stretchOf(span)));
    if (isTaken || (clips.length > 0 && lengthOf(span) > rest)) continue;
    clips.push(span);
    rest -= lengthOf(span);
  }
  return clips.sort((a, b) => stretchOf(a).start - stretchOf(b).start);
}

const overlap = (a: Stretch, b: Stretch) => a.start < b.end && b.start < a.end;
