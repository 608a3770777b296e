/** A spoken film for tests: every word takes 400 ms and is followed by a silence of 100 ms. */

import { WordState, WordType } from "#app/contract";
import { store } from "#app/store";
import type { BrollMaterial } from "../model/raw-material.ts";
import type { TrackModel } from "../model/track-model.ts";
import { initHistory, initTranscriptHistory } from "../state/history.ts";
import { modelAtom } from "../state/model.ts";
import { transcriptAtom } from "../state/transcript.ts";
import type { MaterialType } from "../transcript/model/broll-indicator.ts";
import { firstEdit } from "../transcript/model/first-edit.ts";
import type { TranscriptSegment, TranscriptWord } from "../transcript/model/transcript.ts";

const WORD = 400;
const SILENCE = 100;

/** One segment for each text; a number among the words is a silence of that many milliseconds. */
export function sampleTranscript(...lines: string[]): TranscriptSegment[] {
  let time = 0;
  const next = (text: string, length: number, word_type: WordType): TranscriptWord => {
    const begin_time = time;
    time += length;
    const state = WordState.NORMAL;
    return {
      text,
      punctuation: "",
      begin_time,
      end_time: time,
      state,
      word_type,
      brolls: undefined,
    };
  };
  return lines.map((line) => {
    const begin_time = time;
    const words = line
      .split(" ")
      .flatMap((text) =>
        Number(text)
          ? next("", Number(text), WordType.SILENCE)
          : [next(text, WORD, WordType.WORD), next("", SILENCE, WordType.SILENCE)],
      );
    return { begin_time, end_time: time, words };
  });
}

/** The first edit of the film to a transcript. */
export function sampleModel(transcript: TranscriptSegment[]): TrackModel {
  const duration = (transcript.at(-1)?.end_time ?? 0) / 1000;
  return firstEdit(
    { url: "https://host/film.mp4", width: 1920, height: 1080, duration },
    transcript,
  );
}

/** Opens a project as the page does, and gives its transcript. */
export function openSample(...lines: string[]): TranscriptSegment[] {
  const transcript = sampleTranscript(...lines);
  const aspectRatio = { num: 16, den: 9 };
  store.set(modelAtom, { draft: sampleModel(transcript), aspectRatio, maximumWords: 32 });
  initHistory();
  store.set(transcriptAtom, transcript);
  initTranscriptHistory();
  return transcript;
}

export function sampleMaterial(duration: number, mediaType: MaterialType): BrollMaterial {
  const url = "https://host/material";
  return {
    duration,
    width: 640,
    height: 360,
    materialId: "1",
    previewHls: { url },
    mediaType,
    materialName: "Material",
    wordId: "0-0",
  };
}
