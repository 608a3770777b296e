// Thousands of random edits, undone and redone: whatever the user does, film, words, captions and clips
// stay in step.
import { current } from "immer";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { updateTranscriptBroll } from "./edits/broll-marks.ts";
import { deleteClip } from "./edits/clip-edits.ts";
import { editProject } from "./edits/edit.ts";
import { changeTranscript, correctWords } from "./edits/edit-words.ts";
import { toggleWordsStateAtom } from "./edits/toggle-words.ts";
import { ClipId } from "./model/clip-id.ts";
import { draft2TrackModel, trackModel2Draft } from "./model/draft-conversion.ts";
import { filmStretches, isNear, lengthOf, roundTime, timelineClock } from "./model/film-time.ts";
import { newTextClip } from "./model/new-clips.ts";
import { decodeDraft } from "./model/stored-draft.ts";
import { type TrackClip, trackKinds, tracksOf } from "./model/track-model.ts";
import { addNewClip, getDraftVideoDuration } from "./model/tracks.ts";
import {
  editDraft,
  initHistory,
  initTranscriptHistory,
  redo,
  transcriptHistoryAtom,
  undo,
} from "./state/history.ts";
import { draftAtom, maximumWordsAtom, modelAtom, selectedClipsAtom } from "./state/model.ts";
import { transcriptAtom, validTranscriptAtom } from "./state/transcript.ts";
import { openSample, sampleMaterial } from "./testing/sample-project.ts";
import { storedDraft, storedTranscript } from "./testing/stored-texts.ts";
import { findPhraseMatches } from "./transcript/correction/find-phrase-matches.ts";
import { isBrollIndicator, PENDING_ASSET_ID } from "./transcript/model/broll-indicator.ts";
import { updateSubtitleTrackFromTranscript } from "./transcript/model/captions.ts";
import { mergeWords } from "./transcript/model/merge-words.ts";
import { resplitTranscriptByMaxWords } from "./transcript/model/phrasing.ts";
import { mergeSegments } from "./transcript/model/rows.ts";
import { readTranscription } from "./transcript/model/stored-transcript.ts";
import {
  correctAllGroups,
  mergeTranscript,
  splitTranscript,
} from "./transcript/model/text-edits.ts";
import { type MergedSegment, type ValidWord, wordKey } from "./transcript/model/transcript.ts";
import { addressesOf } from "./transcript/model/word-states.ts";
import { findRestOfWord, isCaptionWord, wordsToSentence } from "./transcript/model/words.ts";
import { displayedRows } from "./transcript/panel/displayed-rows.ts";
import { offeredOperations, WordOperation } from "./transcript/panel/offered-operations.ts";
import { TranscriptViewMode } from "./transcript/panel/transcript-view-mode.ts";

const lines = [
  "so we went down to the river",
  "and 700 um there was nobody there",
  "at all 1900 which was strange",
  "because it was a sunday",
  "and on sundays the whole town",
  "comes to swim",
];

/** The same numbers for the same seed, so that a failure can be looked at again. */
function dice(seed: number) {
  let state = seed;
  const next = () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  const below = (limit: number) => Math.floor(next() * limit);
  return {
    below,
    pick: <Item>(items: readonly Item[]): Item | undefined => items[below(items.length)],
  };
}
type Dice = ReturnType<typeof dice>;

/** The timeline may have cut some of a word's film: who then deletes and restores the word has all of it again. */
function isPartlyCut({ begin_time, end_time, adjustedBegin, adjustedEnd }: ValidWord): boolean {
  const shown = adjustedEnd - adjustedBegin;
  return !isNear(shown, 0) && !isNear(shown, (end_time - begin_time) / 1000);
}

/** Some words that follow one another. */
function pickWords({ below }: Dice): ValidWord[] {
  const words = store.get(validTranscriptAtom).flatMap((segment) => segment.words);
  const start = below(words.length);
  return words.slice(start, start + 1 + below(6));
}

/** Words that can be corrected together, as one of the panel's views shows them: captions without cut words. */
function pickShownWords(dice: Dice): { rows: MergedSegment[]; words: ValidWord[] } {
  const viewMode = dice.pick(Object.values(TranscriptViewMode)) ?? TranscriptViewMode.subtitle;
  const wordsPerRow = viewMode === TranscriptViewMode.subtitle ? 1 : 40;
  const merged = mergeSegments(store.get(validTranscriptAtom), wordsPerRow);
  const rows = displayedRows(merged, viewMode);
  const shown = dice.pick(rows)?.words ?? [];
  const start = dice.below(shown.length);
  const words = shown.slice(start, start + 1 + dice.below(6));
  const last = words.at(-1);
  const offered = last ? offeredOperations(rows, words, last, viewMode) : [];
  // Of a word that is partly cut, nobody can tell which of its new words are.
  const isPicked = offered.includes(WordOperation.Correct) && !words.some(isPartlyCut);
  return { rows, words: isPicked ? words : [] };
}

function pickText({ pick }: Dice, words: ValidWord[]): string {
  const shorter = [words.slice(1), words.slice(0, -1)].map(wordsToSentence);
  return pick(["a", "quite another thing", "", ...shorter]) ?? "";
}

const edits: Record<string, (dice: Dice) => void> = {
  deleteWords: (dice) =>
    store.set(toggleWordsStateAtom, { words: pickWords(dice), newState: WordState.DELETED }),
  restoreWords: (dice) =>
    store.set(toggleWordsStateAtom, { words: pickWords(dice), newState: WordState.NORMAL }),

  /** Between two words, with another volume behind. */
  splitFilm: (dice) => {
    const time = pickWords(dice)[0].begin_time / 1000;
    editDraft(({ main: [film] }) => {
      const index = film.findIndex(({ base: { base } }) => {
        const { startTime, endTime } = base.clipRange;
        return startTime + 0.01 < time && time < endTime - 0.01;
      });
      if (index < 0) return;
      const right = structuredClone(current(film[index]));
      const { clipRange, displayRange } = film[index].base.base;
      const half = roundTime(time - clipRange.startTime);
      right.base.base.id = dice.below(2 ** 40) + 1;
      right.base.base.clipRange.startTime = time;
      right.base.base.displayRange.startTime += half;
      right.base.volume = dice.below(3) / 2;
      clipRange.endTime = time;
      displayRange.endTime = displayRange.startTime + half;
      film.splice(index + 1, 0, right);
    });
  },

  deleteFilmClip: ({ below }) => {
    const clipIndex = below(store.get(draftAtom).main[0].length);
    const id = new ClipId({ trackType: "main", trackIndex: 0, clipIndex, clipType: "video" });
    store.set(selectedClipsAtom, [id]);
    deleteClip();
  },

  correct: (dice) => {
    const { words: picked } = pickShownWords(dice);
    const last = picked.at(-1);
    if (!last) return;
    const words = [...picked, ...findRestOfWord(store.get(validTranscriptAtom), last)];
    const corrected = mergeWords(words, pickText(dice, picked));
    if (corrected !== words) correctWords(corrected, words);
  },
  correctAll: (dice) => {
    const { rows, words } = pickShownWords(dice);
    const { matchedGroups } = findPhraseMatches(rows, words);
    if (matchedGroups.flat().some(isPartlyCut)) return;
    changeTranscript((copy) => {
      correctAllGroups(copy, matchedGroups, pickText(dice, words));
      return [];
    });
  },
  breakLine: (dice) => {
    const [{ segmentIndex, wordIndex }] = pickWords(dice);
    changeTranscript((copy) => {
      splitTranscript(copy, segmentIndex, wordIndex);
      return [];
    });
  },
  mergeDown: (dice) => {
    const [{ segmentIndex, wordIndex }] = pickWords(dice);
    changeTranscript((copy) => {
      mergeTranscript(copy, segmentIndex, wordIndex);
      return [];
    });
  },
  rephrase: ({ below }) => {
    const most = 3 + below(10);
    store.set(maximumWordsAtom, most);
    editProject((edit) => {
      const transcript = resplitTranscriptByMaxWords(edit.transcript, most);
      return updateSubtitleTrackFromTranscript({ ...edit, transcript });
    });
  },

  addBroll: (dice) => {
    const [word] = pickWords(dice);
    if (word.state !== WordState.NORMAL) return;
    const startTime = timelineClock(filmStretches(store.get(draftAtom).main))(
      word.begin_time / 1000,
    );
    const mediaType = "MATERIAL_TYPE_VIDEO";
    const trackPosition = {
      trackType: "video",
      track: 0,
      assetId: PENDING_ASSET_ID,
      startTime,
    } as const;
    updateTranscriptBroll(
      { brollType: "video", mediaType, trackPosition },
      {
        action: "accept",
        material: sampleMaterial(0.5 + dice.below(4), mediaType),
        wordId: wordKey(word),
      },
    );
  },
  addText: ({ below }) =>
    editDraft((draft) => {
      const startTime = below(getDraftVideoDuration(draft) * 25) / 25;
      const look = { text: "Lumora", positionY: 50, fontId: "-1", scale: 10 };
      addNewClip(
        draft,
        "text",
        newTextClip({ ...look, startTime, endTime: startTime + 3 }, "text"),
      );
    }),
};

/** Another colour for all captions, on one line or two. */
function styleCaptions({ below }: Dice) {
  const [textColor, distance] = [below(2 ** 24), 10 * below(2)];
  editDraft(({ subtitle: [captions = []] }) => {
    captions.forEach(({ base }, index) => {
      base.compInfo.layerInfos[0].textInfo.textColor = textColor;
      base.propertyKeyFrames[0].assetTransform.positionY = 80 + (index % 2) * distance;
    });
  });
}

/** Film, captions and what lies over the film, wherever clips begin and end. */
function whatPlays() {
  const { main, subtitle, video, text } = store.get(draftAtom);
  const film: number[][] = [];
  for (const { film: part } of filmStretches(main)) {
    const last = film.at(-1);
    if (last && Math.abs(last[1] - part.startTime) < 1e-4) last[1] = part.endTime;
    else film.push([part.startTime, part.endTime]);
  }
  const clips = [subtitle, video, text].map((tracks) =>
    tracks.flatMap((track: TrackClip[]) =>
      track.length > 0
        ? [track.map(({ base: { base } }) => [base.clipRange, base.displayRange])]
        : [],
    ),
  );
  const words = store.get(transcriptAtom).flatMap((segment) => segment.words);
  const looks = subtitle.flat().map(({ base }) => {
    const { textColor } = base.compInfo.layerInfos[0].textInfo;
    return [textColor, base.propertyKeyFrames[0].assetTransform.positionY];
  });
  return { film, clips, looks, words: words.map(({ text, state }) => [text, state]) };
}

/** What must hold after any edit. */
function check() {
  const draft = store.get(draftAtom);
  const transcript = store.get(transcriptAtom);
  const film = filmStretches(draft.main);

  // The film plays without holes and repeats, and shows the kept words alone.
  const words = transcript.flatMap((segment) => segment.words);
  const clock = timelineClock(film);
  let [time, filmTime] = [0, 0];
  const faults: unknown[] = [
    ...draft.main[0].filter(({ base: { base } }) => {
      const { displayRange, clipRange } = base;
      const isNext = isNear(displayRange.startTime, time) && clipRange.startTime >= filmTime;
      const length = lengthOf(clipRange);
      [time, filmTime] = [displayRange.endTime, clipRange.endTime];
      return !isNext || !(length > 0) || !isNear(lengthOf(displayRange), length);
    }),
    ...words.filter(({ begin_time, end_time, state }) => {
      const shown = clock(end_time / 1000) - clock(begin_time / 1000);
      return 2 * shown >= (end_time - begin_time) / 1000 !== (state === WordState.NORMAL);
    }),
    // Words follow one another, and each has a time of its own. No comparison holds for what isn't a number.
    ...transcript.filter((segment) => segment.words.length === 0),
    ...words.filter(
      ({ begin_time, end_time }, index) =>
        !(begin_time < end_time && begin_time >= (words[index - 1]?.end_time ?? 0)),
    ),
  ];

  // Each line is captioned while its words are spoken.
  const captions = transcript.flatMap(({ words }) => {
    const kept = words.filter(isCaptionWord);
    const [first, last] = [kept[0], kept.at(-1)];
    const text = wordsToSentence(kept);
    return first && last && text
      ? { text, startTime: clock(first.begin_time / 1000), endTime: clock(last.end_time / 1000) }
      : [];
  });
  const shown = (draft.subtitle[0] ?? []).map(({ base }) => ({
    text: base.compInfo.layerInfos[0].textInfo.text,
    ...base.base.displayRange,
  }));
  expect(shown).toEqual(captions);

  // Nothing overlaps on its track, every clip has an id of its own, every mark its clip.
  const tracks = trackKinds.flatMap((kind) => tracksOf(draft, kind));
  const starts = new Map(
    tracks.flat().map(({ base: { base } }) => [base.id, base.displayRange.startTime]),
  );
  expect(starts.size).toBe(tracks.flat().length);
  for (const track of tracks)
    faults.push(
      ...track.filter(({ base: { base } }, index) => {
        const previous = track[index - 1]?.base.base.displayRange.endTime ?? 0;
        const { startTime, endTime } = base.displayRange;
        return !(startTime >= previous && endTime > startTime);
      }),
    );
  const marks = words.flatMap(({ brolls = [] }) => brolls).filter(isBrollIndicator);
  faults.push(
    ...marks.filter(
      ({ trackPosition: { assetId, startTime } }) => starts.get(assetId) !== startTime,
    ),
  );
  expect(faults).toEqual([]);
}

/** The project as the next window has it. */
function reopen() {
  const model = store.get(modelAtom);
  const details = { version: 1, model_type: "test" };
  const transcript = storedTranscript(store.get(transcriptAtom), details);
  const stored = decodeDraft(storedDraft(trackModel2Draft(model.draft)));
  store.set(modelAtom, { ...model, draft: draft2TrackModel(stored, { urls: [] }) });
  initHistory();
  store.set(transcriptAtom, readTranscription(transcript));
  initTranscriptHistory();
}

const presentState = () => ({
  draft: store.get(draftAtom),
  transcript: store.get(transcriptAtom),
  maximumWords: store.get(maximumWordsAtom),
});

describe("random edits", () => {
  // The panel goes on after an edit that has failed.
  beforeEach(() => {
    vi.spyOn(console, "error").mockImplementation((...args) => {
      throw new Error("An edit has failed", { cause: args });
    });
  });

  it.each(Array.from({ length: 40 }, (_, seed) => seed))("keep all in step (%i)", (seed) => {
    const random = dice(seed);
    openSample(...lines);
    const states = [presentState()];
    for (let count = 0; count < 80; count++) {
      const name = random.pick(Object.keys(edits)) ?? "";
      const steps = () => store.get(transcriptHistoryAtom).past.length;
      const before = steps();
      edits[name](random);
      try {
        check();
      } catch (error) {
        throw new Error(`after ${count} edits, the last of which was ${name}`, { cause: error });
      }
      if (steps() > before) states.push(presentState());

      const back = random.below(8);
      if (back < 5) continue;
      for (let undone = 0; undone < back; undone++) undo();
      const reached = states.at(-1 - Math.min(back, states.length - 1));
      expect(presentState()).toEqual(reached);
      for (let redone = 0; redone < back; redone++) redo();
      expect(presentState()).toEqual(states.at(-1));
    }
    const stored = decodeDraft(storedDraft(trackModel2Draft(store.get(draftAtom))));
    expect(storedDraft(trackModel2Draft(draft2TrackModel(stored, { urls: [] })))).toBe(
      storedDraft(stored),
    );
  });

  it.each(Array.from({ length: 20 }, (_, seed) => seed))("go on after a restart (%i)", (seed) => {
    const [never, always] = [() => {}, reopen].map((between) => {
      const random = dice(seed);
      openSample(...lines);
      return Array.from({ length: 40 }, () => {
        // By times, everything is cut and restored.
        const all = addressesOf(store.get(transcriptAtom), () => true);
        const newState = random.pick([WordState.DELETED, WordState.NORMAL]) ?? WordState.NORMAL;
        if (random.below(10) === 0) store.set(toggleWordsStateAtom, { words: all, newState });
        edits[random.pick(Object.keys(edits)) ?? ""](random);
        styleCaptions(random);
        between();
        return whatPlays();
      });
    });
    expect(always).toEqual(never);
  });

  it.each(Array.from({ length: 20 }, (_, seed) => seed))("restore what was cut (%i)", (seed) => {
    const random = dice(seed);
    openSample(...lines);
    for (let count = 0; count < 80; count++) {
      edits[random.pick(Object.keys(edits)) ?? ""](random);
      const words = pickWords(random).filter(
        (word) => word.state === WordState.NORMAL && !isPartlyCut(word),
      );
      const before = whatPlays();
      store.set(toggleWordsStateAtom, { words, newState: WordState.DELETED });
      store.set(toggleWordsStateAtom, { words, newState: WordState.NORMAL });
      expect(whatPlays()).toEqual(before);
    }
  });
});
