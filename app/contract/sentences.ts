/** Where sentences end: the card of a script shows them as paragraphs, its film as captions. */

const END_MARKS = /([.?!;。？！；])\1*/g;
/** The dot belongs to what stands before it. */
const abbreviation =
  /(?:^|[\s(])(?:\p{Lu}|Dr|Mr|Mrs|Ms|[Pp]rof|St|Sra?|Av|vs|p\. ?ex|z\. ?B|u\. ?a|u|od|[FH]r|[Aa]pp?rox|[Cc]a|[Ee]nv|[Ii]n[ck]l|bzw|EE)\.$/u;
/** With these a sentence may end, too: "at 8 a.m.", "and so on, etc." */
const ambiguous = /(?:\p{L}\. ?\p{L}|(?<!\p{L})(?:etc|usw))\.$/u;
/** "Tel. 555", "no. 1", "Sept. 30", "Fri. 8 a.m." */
const beforeNumber =
  /(?<!\p{L})(?:tel|no|nr|núm|n[º°]|max|min|jan|feb|mar|apr|aug|sept?|oct|nov|dec|mon|tue|wed|thu|fri?|sat?|sun)\.$/iu;
/** The first letter of "z. B." or "a. m." */
const singleLetter = /(?<!\p{L})\p{L}\.$/u;
/** German counts with a dot: "am 3. Oktober". */
const ordinal = /(?<!\p{L})(?:am|ab|bis|seit|dem|den|der|das|zum|zur|vom) \d{1,2}\.$/iu;

/** Behind a quotation that ends with a mark of its own: "“Great!”, she says". And within an address: "?page=2". */
const goesOn =
  /^(?:["”“»」』)]*[,:]|(?:["”“»」』)]+| »)(?:\s?\p{Ll}|と|\p{Script=Hangul})|[\w-]+=)/u;

/**
 * Whether a sentence goes on after the marks that it ends with so far: within a number or an address,
 * after an initial or a title.
 */
export function isUnfinishedSentence(pending: string, following = ""): boolean {
  if (/^\s*\n/.test(following)) return false;
  if (goesOn.test(following)) return true;
  if (!pending.endsWith(".")) return false;
  // "2.5", "lumora.example", "Ph.D.", "8 a.m. - 6 p.m."
  if (/^(?:[\p{Ll}\dºª]|\p{L}\.|\s*[-–])/u.test(following)) return true;
  if (abbreviation.test(pending) || ordinal.test(pending)) return true;
  if (/^ \p{L}\./u.test(following) && singleLetter.test(pending)) return true;
  if (/^\s+\d/.test(following)) return beforeNumber.test(pending);
  // Only who began this sentence without a capital would begin the next one so, too.
  const lacksCapital = /^[^\p{L}\d]*\p{Ll}/u.test(pending);
  return /^\s+\p{Ll}/u.test(following) && (!lacksCapital || ambiguous.test(pending));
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
