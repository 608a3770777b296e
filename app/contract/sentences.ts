/** Where sentences end: the card of a script shows them as paragraphs, its film as captions. */

const END_MARKS = /([.?!;。？！；])\1*/g;
/** The dot belongs to what stands before it. */
const abbreviation =
  /(?:^|[\s(])(?:\p{Lu}|Dr|Mr|Mrs|Ms|Prof|St|Sr|Sra|vs|e\.g|i\.e|p\. ?ex|z\. ?B|[Aa]pp?rox|[Cc]a|[Ee]nv|[Ii]n[ck]l|bzw|EE)\.$/u;

/** With these a sentence may end, too: "at 8 a.m.", "No." */
const ambiguous = /(?:\p{L}\.\p{L}|(?<!\p{L})(?:etc|usw|max|min|no|nr|núm|n[º°]|UU))\.$/iu;
/** German counts with a dot: "am 3. Oktober". */
const ordinal = /(?<!\p{L})(?:am|dem|den|der|das|zum|zur|vom) \d{1,2}\.$/iu;

/**
 * Whether a sentence goes on after the marks that it ends with so far: within a number or an address,
 * after an initial or a title.
 */
export function isUnfinishedSentence(pending: string, following = ""): boolean {
  if (!pending.endsWith(".")) return false;
  if (/^[\p{Ll}\d]/u.test(following)) return true;
  if (abbreviation.test(pending) || ordinal.test(pending)) return true;
  return ambiguous.test(pending) && /^\s+[\p{Ll}\d]/u.test(following);
}

/** Cuts a text after each sentence. White space stays behind its sentence, so that nothing is lost. */
export function cutIntoSentences(text: string): string[] {
  const pieces: string[] = [];
  let start = 0;
  for (const { 0: marks, index } of text.matchAll(END_MARKS)) {
    const end = index + marks.length;
    const following = text.slice(end);
    if (isUnfinishedSentence(text.slice(start, end), following)) continue;
    const next = end + following.length - following.trimStart().length;
    pieces.push(text.slice(start, next));
    start = next;
  }
  if (start < text.length) pieces.push(text.slice(start));
  return pieces;
}

/** The sentences of a text, without the white space around them. */
export function SentenceSplitter(text: string): string[] {
  return cutIntoSentences(text)
    .map((sentence) => sentence.trim())
    .filter(Boolean);
}
