/** Times edits of a long film in the page, through the same store that the editor's panels use. */

import { WordState } from "#app/contract";
import { store } from "#app/store";
import { editProject } from "../edits/edit.ts";
import { toggleWordsStateAtom } from "../edits/toggle-words.ts";
import { trackModel2Draft } from "../model/draft-conversion.ts";
import { undo } from "../state/history.ts";
import { draftAtom } from "../state/model.ts";
import { validTranscriptAtom } from "../state/transcript.ts";
import { updateSubtitleTrackFromTranscript } from "../transcript/model/captions.ts";
import { resplitTranscriptByMaxWords } from "../transcript/model/phrasing.ts";
import { mergeSegments } from "../transcript/model/rows.ts";
import { openSample } from "./sample-project.ts";

const RUNS = 30;

/** Milliseconds of each edit, by its name, until everything that the panels read from it is there. */
export function measureEdits(lineCount: number, cutCount: number): Record<string, number[]> {
  // Ten words in each line, silences included.
  openSample(...Array.from({ length: lineCount }, (_, index) => `word${index} and then some more`));
  const toggle = (newState: WordState, segments: number[]) => {
    const words = segments.map((segmentIndex) => ({ segmentIndex, wordIndex: 4 }));
    store.set(toggleWordsStateAtom, { words, newState });
  };
  const everySixth = Array.from({ length: cutCount }, (_, index) => index * 6 + 1);
  toggle(WordState.DELETED, everySixth);

  const times: Record<string, number[]> = {};
  const time = (name: string, edit: () => void) => {
    const start = performance.now();
    edit();
    mergeSegments(store.get(validTranscriptAtom), 40);
    trackModel2Draft(store.get(draftAtom));
    times[name] ??= [];
    times[name].push(performance.now() - start);
  };
  for (let run = 0; run < RUNS; run++) {
    time("delete a word", () => toggle(WordState.DELETED, [run * 6]));
    time("undo it", undo);
    time("restore a word", () => toggle(WordState.NORMAL, [run * 6 + 1]));
    time("change the words per line", () => {
      editProject((edit) => {
        const transcript = resplitTranscriptByMaxWords(edit.transcript, 5 + run);
        return updateSubtitleTrackFromTranscript({ ...edit, transcript });
      });
    });
    undo();
  }
  return times;
}
