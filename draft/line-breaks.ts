/** Where the lines of a text break when it is too long for one. */

/** The width of a text in its own font. */
export type MeasureText = (text: string) => number;

/** Characters of scripts that are written without blanks. */
const unspaced = String.raw`\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}`;
/** They never end a line, and those that close never begin one. */
const OPENING = "（［｛〈《「『【〔“‘";
const CLOSING = "）］｝〉》」』】〕”’、。，．：；！？…";
/** Two of them also close, as in „German“: then no such character follows. */
const IN_WORDS = `[“‘](?![${unspaced}])`;

/** A word, or one character of such a script, with its marks and the blanks before. */
const unbroken = new RegExp(
  String.raw`\s*[${OPENING}]*(?:[${unspaced}]\p{M}*|(?:[^\s${unspaced}${OPENING}]|${IN_WORDS})+)[${CLOSING}]*|\s*[${OPENING}]+|\s+$`,
  "gu",
);

/** What stays on one line each. Together they are the text. */
export function unbrokenParts(text: string): string[] {
  return text.match(unbroken) ?? [];
}

/** Such a word mostly leads on to the next one: "the", "of", "de". */
const SHORT_WORD = /(^|\s)\p{L}{1,3}$/u;
/** A line that ends with one is as bad as one that is off by this part of the widest line. */
const SHORT_WORD_PRICE = 0.3;

interface Piece {
  text: string;
  width: number;
  /** Without the blanks before it, which a line doesn't begin with. */
  ownWidth: number;
  /** Of a line that ends with it. */
  price: number;
}

/** A way to break a text from one of its pieces on. */
interface Breaks {
  /** The piece after the first line. */
  end: number;
  lineCount: number;
  /** Squares of the lines' widths, whose sum is smallest for the most even lines, and the pieces' prices. */
  price: number;
}

/** As few lines as the text fits into, and these of like length, so that no word is left alone at the end. */
export function breakLines(line: string, maxWidth: number, measure: MeasureText): string[] {
  const text = line.trimEnd();
  if (measure(text) <= maxWidth) return [text];

  const pieces = cutIntoPieces(text, maxWidth, measure);
  const best: Breaks[] = [];
  best[pieces.length] = { end: pieces.length, lineCount: 0, price: 0 };
  for (let start = pieces.length - 1; start >= 0; start--) {
    const lineTo = (end: number, width: number): Breaks => {
      const { lineCount, price } = best[end];
      return {
        end,
        lineCount: lineCount + 1,
        price: price + width ** 2 + pieces[end - 1].price,
      };
    };
    let width = pieces[start].ownWidth;
    let found = lineTo(start + 1, width);
    for (let end = start + 2; end <= pieces.length; end++) {
      width += pieces[end - 1].width;
      if (width > maxWidth) break;
      const longer = lineTo(end, width);
      if (isBetter(longer, found)) found = longer;
    }
    best[start] = found;
  }

  const lines: string[] = [];
  for (let start = 0; start < pieces.length; start = best[start].end) {
    const texts = pieces.slice(start, best[start].end).map((piece) => piece.text);
    lines.push(texts.join("").trim());
  }
  return lines;
}

function isBetter(one: Breaks, other: Breaks): boolean {
  if (one.lineCount !== other.lineCount) return one.lineCount < other.lineCount;
  return one.price < other.price;
}

function cutIntoPieces(text: string, maxWidth: number, measure: MeasureText): Piece[] {
  return unbrokenParts(text)
    .flatMap((word) => cutLongWord(word, maxWidth, measure))
    .map((word) => ({
      text: word,
      width: measure(word),
      ownWidth: measure(word.trimStart()),
      price: SHORT_WORD.test(word) ? (SHORT_WORD_PRICE * maxWidth) ** 2 : 0,
    }));
}

/** A word with the blanks before it; one that is longer than a line, in parts that fit. */
function cutLongWord(word: string, maxWidth: number, measure: MeasureText): string[] {
  const parts: string[] = [];
  let rest = word;
  while (measure(rest.trimStart()) > maxWidth) {
    const head = longestHead(rest, maxWidth, measure);
    if (head === rest) break;
    parts.push(head);
    rest = rest.slice(head.length);
  }
  return [...parts, rest];
}

/** As many of a word's characters as fit, at least one. */
function longestHead(word: string, maxWidth: number, measure: MeasureText): string {
  let head = "";
  for (const character of word) {
    if (head.trim() && measure((head + character).trimStart()) > maxWidth) break;
    head += character;
  }
  return head;
}
