/** Languages that scripts are written and spoken in: the codes of `LanguageOptions` without "auto". */
export const languages = ["en", "zh", "pt", "es", "fr", "de", "ja", "ko"] as const;
export type Language = (typeof languages)[number];

/** Scripts of which one letter tells the language. Japanese comes first: it has Chinese letters too. */
const letters: [Language, RegExp][] = [
  ["ja", /[\p{Script=Hiragana}\p{Script=Katakana}]/u],
  ["ko", /\p{Script=Hangul}/u],
  ["zh", /\p{Script=Han}/u],
];

/** Small words that hardly stand in texts of the other languages. */
const smallWords: [Language, RegExp][] = [
  ["en", /\b(the|and|with|for|your?|is|are|of|to|it)\b/giu],
  ["pt", /(?<!\p{L})(o|os|e|com|para|não|uma?|você|é|do|da|em|seu)(?!\p{L})/giu],
  ["es", /(?<!\p{L})(el|los|las|y|con|para|una?|es|del|en|su|tu)(?!\p{L})/giu],
  ["fr", /(?<!\p{L})(le|les|et|avec|pour|une?|est|des|vous|votre|dans)(?!\p{L})/giu],
  ["de", /(?<!\p{L})(der|die|das|und|mit|für|eine?|ist|sie|ihr|im|auf)(?!\p{L})/giu],
];

/** The language that a text is written in, as far as it tells; else English. */
export function languageOf(text: string): Language {
  const told = letters.find(([, letter]) => letter.test(text));
  if (told) return told[0];
  const counts = smallWords.map(([language, words]) => ({
    language,
    count: text.match(words)?.length ?? 0,
  }));
  return counts.reduce((best, next) => (next.count > best.count ? next : best)).language;
}

/** Voices for the letters of languages that the service itself writes nothing in. */
const otherVoices: [string, RegExp][] = [
  ["ar", /\p{Script=Arabic}/u],
  ["he", /\p{Script=Hebrew}/u],
  ["ru", /\p{Script=Cyrillic}/u],
  ["el", /\p{Script=Greek}/u],
  ["hi", /\p{Script=Devanagari}/u],
  ["th", /\p{Script=Thai}/u],
];

/** The voice that reads a sentence: that of its script, if it knows the letters. */
export function voiceOf(sentence: string, language: string): string {
  const isKnown =
    letters.some(([other]) => other === language) || /\p{Script=Latin}/u.test(sentence);
  if (isKnown) return language;
  const [voice] = [...letters, ...otherVoices].find(([, letter]) => letter.test(sentence)) ?? [];
  return voice ?? language;
}

/** Seconds that the voices need for a letter, or for a word of the other scripts. */
const lengths: [RegExp, number][] = [
  [/\p{Script=Han}/gu, 0.29],
  [/[\p{Script=Hiragana}\p{Script=Katakana}]/gu, 0.12],
  [/\p{Script=Hangul}/gu, 0.2],
  [
    /(?:(?![\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}])[\p{L}\p{N}\p{M}'’.-])+/gu,
    0.4,
  ],
];

/** About how long it takes to say a text, in seconds. */
export function secondsToSay(text: string): number {
  return lengths.reduce((sum, [unit, length]) => {
    return sum + length * (text.match(unit)?.length ?? 0);
  }, 0);
}
