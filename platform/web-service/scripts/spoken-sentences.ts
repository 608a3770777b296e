import { cutIntoSentences } from "#app/contract";

/** What a voice says of a script, one after another. Each line has its own sentences. */
export function spokenSentences(script: string): string[] {
  const sentences: string[] = [];
  for (const piece of script.split(/(?<=\n)/).flatMap(cutIntoSentences)) {
    const isSaid = /[\p{L}\p{N}]/u.test(piece);
    // Marks and emojis alone belong to what was said before.
    if (isSaid) sentences.push(piece);
    else if (sentences.length > 0) sentences.push(sentences.pop() + piece);
  }
  return sentences.map((sentence) => sentence.trim());
}

/** Letters that a caption has room for; those of some scripts are twice as wide. */
const mostLetters = 140;
const wideLetter = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/gu;
const widthOf = (text: string) => text.length + (text.match(wideLetter)?.length ?? 0);

interface Caption {
  text: string;
  /** Its part of the sentence's time. */
  share: number;
}

/** A sentence is one caption, unless that would hide the film. */
export function captionsOf(sentence: string): Caption[] {
  const width = widthOf(sentence);
  const count = Math.ceil(width / mostLetters);
  const texts: string[] = [];
  let written = 0;
  // Words stay whole, but for those of scripts without blanks.
  for (const [piece] of sentence.matchAll(/\S{1,20}\s*/gu)) {
    const index = Math.floor((written * count) / width);
    texts[index] = (texts[index] ?? "") + piece;
    written += widthOf(piece);
  }
  return texts.map((text) => ({ text: text.trim(), share: widthOf(text) / width }));
}
