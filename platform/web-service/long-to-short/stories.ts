import { countCommon, type RatedMoment } from "./rate-moments.ts";
import type { Role } from "./resources.ts";
import {
  byWorth,
  findSpans,
  type IsLeftOut,
  lengthOf,
  type Span,
  stretchOf,
  worthOf,
} from "./spans.ts";
import { tellingWords } from "./words.ts";

/** Seconds of film for each story. */
const FILM_OF_STORY = 180;
const MOST_STORIES = 3;
const LONGEST_STORY = 60;
/** A short film is told in so much of its time. */
const STORY_SHARE = 0.4;

/** Each story is made of spans from several places of the film, in the order of its roles. */
export function chooseStories(
  moments: Span,
  isLeftOut: IsLeftOut,
  roles: readonly Role[],
): Span[][] {
  const duration = lengthOf(moments);
  const length = Math.min(LONGEST_STORY, STORY_SHARE * duration);
  const count = Math.min(MOST_STORIES, Math.max(1, Math.floor(duration / FILM_OF_STORY)));
  const taken = new Set<RatedMoment>();
  const stories: Span[][] = [];
  while (stories.length < count) {
    const isTaken = (moment: RatedMoment) => taken.has(moment) || isLeftOut(moment);
    const story = tellStory(moments, isTaken, roles, length);
    // What is left of the film may not be enough for one more.
    if (story.length === 0 || (stories.length > 0 && story.length < roles.length)) break;
    for (const moment of story.flat()) taken.add(moment);
    stories.push(story);
  }
  return stories;
}

function tellStory(
  moments: Span,
  isLeftOut: IsLeftOut,
  roles: readonly Role[],
  length: number,
): Span[] {
  const story: Span[] = [];
  /** With their neighbours: parts that lie side by side in the film would be one. */
  const told = new Set<RatedMoment>();
  let rest = length;
  for (const [index, role] of roles.entries()) {
    if (rest <= 0) break;
    const isNear = (moment: RatedMoment) => told.has(moment) || isLeftOut(moment);
    const free = moments.filter((moment) => !isNear(moment));
    const longest = Math.max(0, ...free.map((moment) => lengthOf([moment])));
    const max = Math.max(longest, (1.5 * rest) / (roles.length - index));
    const fitness = fitnessFor(role, moments);
    const [best] = byWorth(
      findSpans(moments, isNear, { min: max / 4, max }),
      (span) => worthOf(span) + fitness(span),
    );
    if (!best) break;
    story.push(best);
    rest -= lengthOf(best);
    for (const [at, moment] of moments.entries()) {
      const beside = [moments[at - 1], moment, moments[at + 1]];
      if (beside.some((one) => one && best.includes(one))) told.add(moment);
    }
  }
  return story;
}

/** Of the words that tell a role, more say no more. */
const MOST_CUES = 2;
/** The place in the film counts 1. */
const WORTH_OF_CUE = 1.5;

/** How well a span fits the role, by its place in the film and by what is said. */
function fitnessFor({ from, to, cues }: Role, moments: Span): (span: Span) => number {
  const film = stretchOf(moments);
  const words = tellingWords(cues);
  const worth = new Map(
    moments.map((moment) => {
      const common = Math.min(MOST_CUES, countCommon(moment.words, words));
      return [moment, WORTH_OF_CUE * common];
    }),
  );
  return (span) => {
    const { start, end } = stretchOf(span);
    const place = ((start + end) / 2 - film.start) / (film.end - film.start);
    const isInPlace = place >= from && place <= to;
    return Number(isInPlace) + Math.max(...span.map((moment) => worth.get(moment) ?? 0));
  };
}
