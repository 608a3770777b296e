import type { Language } from "./language.ts";

/** Marks, lines, and the stroke of "students / commuters", but not that of "24/7". */
const BETWEEN_LISTS = /\s*(?:[;；\n]|\/(?!\d))\s*/u;
/** But not that of "10,000". */
const COMMA = /\s*(?:[，、]|,(?!\d))\s*/u;
const END_MARKS = /[\s.,?!。，、？！]+$/u;

/**
 * Audiences as one says them: "students, commuters" as "students and commuters". What reads as a sentence already
 * stays as it was typed.
 */
export function listAudiences(typed: string, language: Language): string {
  const audiences = typed
    .trim()
    .split(BETWEEN_LISTS)
    .flatMap((list) =>
      // Recommended audiences are added without a blank.
      isSentence(list, language) ? list.replace(/,(?=\p{L})/gu, ", ") : list.split(COMMA),
    )
    .map((audience) => audience.replace(END_MARKS, ""));
  return new Intl.ListFormat(language).format(audiences.filter(Boolean));
}

/** What tells of a sentence, in all languages, since the audience may have another than the script. */
const signs = [
  /(?<!\p{L})(?:and|or|e|ou|y|o|u|et|und|oder|sowie|및|또는|그리고)(?!\p{L})/iu,
  /[&和与及或]|または|および/u,
  // "students, especially new ones"
  /,\s*(?:but|who|whose|especially|particularly|including|such as|like|aged)(?!\p{L})/iu,
  /,\s*(?:mas|pero|que|especialmente|principalmente|sobretudo|sobre todo|inclu\p{L}+|como)(?!\p{L})/iu,
  /,\s*(?:mais|qui|dont|surtout|notamment|en particulier|y compris|comme)(?!\p{L})/iu,
  /,\s*(?:aber|die|deren|besonders|insbesondere|vor allem|auch|wie)(?!\p{L})/iu,
  /[,，、]\s*(?:但|尤其|特别|包括|比如|とくに|特に|특히)/u,
  // "women, 25 to 40"
  /(?:,\s+|，)\d/u,
];
const PLACE = /\s\p{Lu}[^\s,]*,\s*\p{Lu}/u;

function isSentence(text: string, language: Language): boolean {
  // "people in Paris, France" are one audience, but all German nouns look like names.
  return signs.some((sign) => sign.test(text)) || (language !== "de" && PLACE.test(text));
}
