import { WordState } from "#app/contract";
import { cutFilm } from "../../model/film-cuts.ts";
import { filmStretches } from "../../model/film-time.ts";
import { type Film, newMainClip } from "../../model/new-clips.ts";
import { EmptyModel, type TrackModel } from "../../model/track-model.ts";
import { buildCaptions } from "./captions.ts";
import type { TranscriptSegment } from "./transcript.ts";
import { addressesOf, filmRanges } from "./word-states.ts";

/** The edit of a project that has none yet: the film without its deleted words, captioned. */
export function firstEdit(film: Film, transcript: TranscriptSegment[]): TrackModel {
  const deleted = addressesOf(transcript, ({ state }) => state === WordState.DELETED);
  const main = [cutFilm([newMainClip(film)], filmRanges(transcript, deleted))];
  const captions = buildCaptions(transcript, filmStretches(main), [], []);
  return { ...EmptyModel, main, music: [[]], subtitle: [captions] };
}
