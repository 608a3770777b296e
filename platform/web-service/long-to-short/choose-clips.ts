import { type LongToShortRequest, LongToShortType } from "#app/contract";
import type { Moment } from "./moments.ts";
import { countCommon, isUnwanted, rateMoments, type Taste } from "./rate-moments.ts";
import { chooseRawClips } from "./raw-clips.ts";
import { rawClipOptions, scenes, storyLineStyles } from "./resources.ts";
import { lengthOf, type Span } from "./spans.ts";
import { chooseStories } from "./stories.ts";
import { meansPrices, readWishes, tellingWords, type Wishes } from "./words.ts";

export type ClippingRequest = Exclude<
  LongToShortRequest,
  { type: typeof LongToShortType.NO_CLIPPING }
>;

/** The clips that the user asks for: each one span of the film, or several that are joined. */
export function chooseClips(request: ClippingRequest, moments: readonly Moment[]): Span[][] {
  const taste = tasteOf(request);
  const rated = rateMoments(moments, taste);
  const unwanted = new Set(rated.filter((moment) => isUnwanted(moment, taste)));
  if (request.type === LongToShortType.RAW_CLIPS_EXTRACTION) {
    const duration = lengthOf(rated);
    const { clip_length_min: min = duration / 6, clip_length_max: max = duration / 2 } = request;
    const clips = chooseRawClips(rated, (moment) => unwanted.has(moment), { min, max });
    return clips.map((clip) => [clip]);
  }
  const style = storyLineStyles.find(({ id }) => id === request.story_line_id);
  const isSpoken = moments.some(({ text }) => text);
  return chooseStories(
    rated,
    // A story isn't told by silence.
    (moment) => unwanted.has(moment) || (isSpoken && !moment.text),
    (style ?? storyLineStyles[0])?.roles ?? [],
  );
}

function tasteOf(request: ClippingRequest): Taste {
  const isStory = request.type === LongToShortType.STORYLINE_REFINEMENT;
  const words = isStory ? request.story_line_custom : request.raw_clip_option_custom;
  const wishes = readWishes(words ?? "");
  const scene = scenes.find(({ id }) => id === request.scene_id);
  const kinds = rawClipOptions.filter(({ id, cues }) => {
    const isChosen = !isStory && request.raw_clip_option_ids.includes(id);
    // Who writes "funny" wants more than the clips in which that word is said.
    return isChosen || countCommon(tellingWords(cues), wishes.wanted) > 0;
  });
  return {
    wishes,
    kinds: tellingWords(kinds.map(({ cues }) => cues).join(" ")),
    scene: tellingWords(scene?.cues ?? ""),
    prices: pricesIn(wishes, request.keep_price_info),
  };
}

/** What the user writes goes before the switch, which most scenes don't have. */
function pricesIn({ wanted, unwanted }: Wishes, isKept = false): Taste["prices"] {
  if (meansPrices(unwanted)) return "left out";
  if (meansPrices(wanted)) return "wanted";
  return isKept ? "kept" : "left out";
}
