/** Where sentences end: the card of a script shows them as paragraphs, its film as captions. */

const END_MARKS = /([.?!;。？！；])\1*/g;
/** Behind a quotation that ends with a mark of its own: "“Great!”, she says". And within an address: "?page=2". */
const goesOn =
  /^(?:["”“»」』)]*[,:]|(?:["”“»」』)]+| »)(?:\s?\p{Ll}|と|\p{Script=Hangul})|[\w-]+=)/u;

/** Initials, titles and what else is always shortened, as a part of patterns. */
export const SHORTENED_WORDS = String.raw`\p{Lu}|Dr|Mr|Mrs|Ms|[Pp]rof|St|Sra?|Av|vs|[Ee]\. ?g|[Ii]\. ?e|p\. ?e[jx]|d\. ?h|z\. ?B|u\. ?a|u|od|[FH]r|[Aa]pp?rox|[Cc]a|[Ee]nv|[Ii]n[ck]l|bzw|EE`;

/** A dot ends no sentence where the text before it, and the text behind it, fit one of these pairs. */
const innerDots: [before: RegExp, behind: RegExp][] = [
  // "2.5", "lumora.example", "Ph.D.", "8 a.m. - 6 p.m."
  [/\.$/, /^(?:[\p{Ll}\dºª]|\p{L}\.|\s*[-–])/u],
  [new RegExp(String.raw`(?:^|[\s(])(?:${SHORTENED_WORDS})\.$`, "u"), /^/],
  // German counts with a dot: "am 3. Oktober".
  [/(?<!\p{L})(?:am|ab|bis|seit|dem|den|der|das|zum|zur|vom) \d{1,2}\.$/iu, /^/],
  // "z. B.", "a. m."
  [/(?<!\p{L})\p{L}\.$/u, /^ \p{L}\./u],
  // "Tel. 555", "no. 1", "Sept. 30", "Fri. 8 a.m."
  [
    /(?<!\p{L})(?:tel|no|nr|núm|n[º°]|max|min|jan|feb|mar|apr|aug|sept?|oct|nov|dec|mon|tue|wed|thu|fri?|sat?|sun)\.$/iu,
    /^\s+\d/,
  ],
  // "at 8 a.m. every day", "soap, oil, etc. for the bath"
  [/(?:\p{L}\. ?\p{L}|(?<!\p{L})(?:etc|usw))\.$/u, /^\s+\p{Ll}/u],
  // Whoever began this sentence with a capital would begin the next one so, too.
  [/^(?![^\p{L}\d]*\p{Ll}).*\.$/su, /^\s+\p{Ll}/u],
];

/**
 * Whether a sentence goes on after the marks that it ends with so far: within a number or an address,
 * after an initial or a title.
 */
export function isUnfinishedSentence(pending: string, following = ""): boolean {
  if (/^\s*\n/.test(following)) return false;
  return (
    goesOn.test(following) ||
    innerDots.some(([before, behind]) => before.test(pending) && behind.test(following))
  );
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
