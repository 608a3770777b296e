import type { Language } from "./language.ts";
import { withoutBullets } from "./list-bullets.ts";

/** Marks, lines, "and/or", and the stroke of "students / commuters", but neither that of "24/7" nor of "w/ kids". */
const BETWEEN_LISTS =
  /\s*[;；\n]\s*|(?<!\S)(?:and|et|und) ?\/ ?(?:or|ou|oder)\s|和\/或\s*|\s+\/\s+|(?<=\p{L}{2})\/(?=\p{L})/iu;
/** But not that of "10,000". */
const COMMA = /\s*(?:[，、]|,(?!\d))\s*/u;
/** In all languages, since the audience may have another than the script. But not that of "e-bikes". */
const AND = /(?<!\S)(?:and|or|e|ou|y|o|u|et|und|oder|sowie|및|또는|그리고)\s/iu;
const AND_AT_START = new RegExp(`^${AND.source}+`, AND.flags);
const END_MARKS = /[\s.,?!。，、？！]+$/u;

/**
 * Audiences as one says them: "students, commuters" as "students and commuters". What reads as a sentence already
 * stays as it was typed.
 */
export function listAudiences(typed: string, language: Language): string {
  const audiences = withoutBullets(typed)
    .trim()
    .split(BETWEEN_LISTS)
    .flatMap((list) =>
      // Recommended audiences are added without a blank.
      isSentence(list, language) ? list.replace(/,(?=\p{L})/gu, ", ") : list.split(COMMA),
    )
    .map((audience, index) => (index > 0 ? audience.replace(AND_AT_START, "") : audience))
    .map((audience) => audience.replace(END_MARKS, ""));
  return new Intl.ListFormat(language).format(audiences.filter(Boolean));
}

/** What tells of a sentence. */
const signs = [
  AND,
  /\s&\s|[和与及或]|または|および/u,
  /(?<!\p{L})(?:etc|usw)(?!\p{L})/iu,
  // "students, especially new ones"
  /,\s*(?:who|especially|including|such as|like|aged|que|especialmente|principalmente)(?!\p{L})/iu,
  /,\s*(?:qui|surtout|notamment|die|besonders|vor allem)(?!\p{L})/iu,
  /[,，、]\s*(?:尤其|特别|包括|比如|特に|특히)/u,
  // "women, 25 to 40"
  /(?:,\s+|，)\d/u,
];
const PLACE = /\s\p{Lu}[^\s,]*,\s*\p{Lu}/u;

function isSentence(text: string, language: Language): boolean {
  // "people in Paris, France" are one audience, but all German nouns look like names.
  return signs.some((sign) => sign.test(text)) || (language !== "de" && PLACE.test(text));
}
