import type { Stretch } from "./sound.ts";

/** Times are in milliseconds of the film. */
export interface SpokenWord {
  /** With its capitals and punctuation. */
  text: string;
  begin_time: number;
  end_time: number;
  /** How well the sound fits the sentence around the word, 0 at best. Absent where nothing tells it. */
  fit?: number;
}

/** Speech that is read as one, without times for its words. Its own are in seconds of the film. */
export interface SpokenPiece {
  start: number;
  end: number;
  /** Where in it somebody speaks, without the pauses. */
  speech: Stretch[];
  text: string;
}
