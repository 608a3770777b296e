import { cutIntoSentences, phraseWords } from "#app/contract";
import { type Size, unbrokenParts } from "#draft";
import { captionRoom } from "../speech/caption-room.ts";

const END_OF_QUOTATION = /^(?:[”»)\]」』）]|["'’](?=\s))+/u;

/** What a voice says of a script, one after another. Each line has its own sentences. */
export function spokenSentences(script: string): string[] {
  const sentences: string[] = [];
  for (const piece of script.split(/(?<=\n)/).flatMap(cutIntoSentences)) {
    const isSaid = /[\p{L}\p{N}]/u.test(piece);
    // Marks and emojis alone belong to what was said before, and so does the end of a quotation.
    const [before = ""] = isSaid ? (END_OF_QUOTATION.exec(piece) ?? []) : [piece];
    if (before && sentences.length > 0) sentences.push(sentences.pop() + before);
    if (isSaid) sentences.push(piece.slice(before.length));
  }
  return sentences.map((sentence) => sentence.trim());
}

/** Some letters are twice as wide as others. */
const WIDE_LETTER = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/gu;
const widthOf = (text: string) => text.length + (text.match(WIDE_LETTER)?.length ?? 0);

interface Caption {
  text: string;
  /** Its part of the sentence's time. */
  share: number;
}

/**
 * A sentence is one caption if that fits the frame, else several.
 * @param scale of the captions, in percent of the frame's shorter side
 */
export function captionsOf(sentence: string, frame: Size, scale: number): Caption[] {
  const parts = unbrokenParts(sentence);
  const words = parts.map((part) => ({ text: part.trim(), silence: 0 }));
  const sizes = phraseWords(words, words.length, captionRoom(parts, frame, scale));
  return sizes.map((size) => {
    const text = parts.splice(0, size).join("");
    return { text: text.trim(), share: widthOf(text) / widthOf(sentence) };
  });
}
