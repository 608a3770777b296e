import type { Stretch } from "./sound.ts";

/** Times are in milliseconds of the film. */
export interface SpokenWord {
  /** With its capitals and punctuation. */
  text: string;
  begin_time: number;
  end_time: number;
  /** The sound doesn't fit the word, so that its times are only likely. */
  isDoubtful?: boolean;
  /** The English dictionary lacks it. */
  isUnknown?: boolean;
}

/** Speech that is read as one, without times for its words. Its own are in seconds of the film. */
export interface SpokenPiece {
  start: number;
  end: number;
  /** Where in it somebody speaks, without the pauses. */
  speech: Stretch[];
  text: string;
}
