interface Quotation {
  words: string;
  /** What stands between it and the one before. */
  before: string;
}

/**
 * Words in the quotation marks of any language. An apostrophe is none, nor is the mark of 24" that stands
 * for inches.
 */
const quotation = new RegExp(
  [
    String.raw`(?<!\d)"[^"]+"`,
    "“[^“”]+”",
    "„[^„“”]+[“”]",
    "”[^”]+”",
    "«[^«»]+»",
    "»[^«»]+«",
    "「[^「」]+」",
    "『[^『』]+』",
    "＂[^＂]+＂",
    // Between letters, after one or before a number it is an apostrophe.
    String.raw`(?<![\p{L}\p{N}])['‘](?![\s\d]).{2,}?(?<!\s)['’](?![\p{L}\p{N}])`,
  ].join("|"),
  "gu",
);

export function quotationsIn(text: string): Quotation[] {
  let end = 0;
  return Array.from(text.matchAll(quotation), ({ 0: whole, index }) => {
    const before = text.slice(end, index);
    end = index + whole.length;
    return { before, words: whole.slice(1, -1).trim() };
  }).filter(({ words }) => words !== "");
}

/** What is to be written on a picture: the words that a prompt quotes, or else the whole prompt. */
export function wordsToWrite(prompt: string): string {
  const quoted = quotationsIn(prompt).map(({ words }) => words);
  return quoted.length > 0 ? quoted.join("\n") : prompt;
}
