import { WordState } from "#app/contract";
import { cutFilm } from "../../model/film-cuts.ts";
import { filmStretches } from "../../model/film-time.ts";
import { type Film, newMainClip } from "../../model/new-clips.ts";
import { EmptyModel, type TrackModel } from "../../model/track-model.ts";
import { buildCaptions, plainCaption } from "./captions.ts";
import type { TranscriptSegment } from "./transcript.ts";
import { addressesOf, filmRanges } from "./word-states.ts";

/** The edit of a project that has none yet: the film without its deleted words, captioned in this look. */
export function firstEdit(
  film: Film,
  transcript: TranscriptSegment[],
  caption = plainCaption(),
): TrackModel {
  const deleted = addressesOf(transcript, ({ state }) => state === WordState.DELETED);
  const whole = newMainClip(film);
  const main = [cutFilm([whole], filmRanges(transcript, deleted))];
  const captions = buildCaptions(transcript, filmStretches(main), [], [caption]);
  const keptLooks = { film: whole, captions: [caption] };
  return { ...EmptyModel, main, music: [[]], subtitle: [captions], keptLooks };
}
